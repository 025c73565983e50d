/*
 * Draws a stacked bar and a legend from the same list of counts. Each segment of the bar has its
 * count as flex weight, so the browser works out the widths and the percentage is needed for the
 * tooltip alone. A stage with no leads gets no segment but keeps its place in the legend. Pressing
 * either kind of button reports the status of its stage.
 */
import { tekstProcentu } from '@/core/amounts/formatAmounts'
import { statusColorClass, statusLabel } from '@/core/leads/leadVocabulary'
import { Card } from '@/ui/Card'
import { classes } from '@/ui/classes'
import { Dot } from '@/ui/Dot'
import { useText } from '@/ui/useText'

export interface PipelineStage {
  /**
   * Also the React key in both the bar and the legend, so it must not occur twice among the
   * stages.
   */
  status: string
  count: number
}

interface Props {
  stages: readonly PipelineStage[]
  onShowStatus: (status: string) => void
}

/** How the leads are spread over the stages of a sale. The legend offers the keyboard what the bar offers the mouse. */
export function Pipeline({ stages, onShowStatus }: Props) {
  const { t } = useText()
  // Counts of 3, 1 and 0 add up to 4 and give tooltips of 75 and 25 percent. If all counts are 0,
  // the filter leaves no segment, so nothing is divided by 0, and the track gets a fill of its own
  // to stay visible.
  const total = stages.reduce((sum, { count }) => sum + count, 0)

  return (
    <Card title={t('dashboard.portfolio')}>
      <div className={classes('flex h-3 gap-0.5 overflow-clip rounded-full', total === 0 && 'bg-fill-strong')}>
        {stages
          .filter(({ count }) => count > 0)
          .map(({ status, count }) => (
            <button
              key={status}
              type="button"
              tabIndex={-1}
              title={`${statusLabel(status, t)}: ${tekstProcentu((count / total) * 100)}`}
              style={{ flex: count }}
              className={classes('transition-opacity hover:opacity-80', statusColorClass(status))}
              onClick={() => onShowStatus(status)}
            />
          ))}
      </div>
      <div className="mt-2 grid grid-cols-2 gap-x-3 @4xl/area:grid-cols-4 wide:mt-3 wide:flex wide:flex-wrap wide:gap-x-4 wide:gap-y-1">
        {stages.map(({ status, count }) => (
          <button
            key={status}
            type="button"
            className="flex flex-wrap content-center items-center gap-x-2 text-left text-sm text-soft hover:text-text touch:min-h-11"
            onClick={() => onShowStatus(status)}
          >
            <Dot className={statusColorClass(status)} />
            {statusLabel(status, t)}
            <span className="num @max-5xl/area:basis-full @max-5xl/area:pl-4">
              <b className="font-semibold text-text">{count}</b> {t('dashboard.cases')}
            </span>
          </button>
        ))}
      </div>
    </Card>
  )
}
