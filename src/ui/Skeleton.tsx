import { classes } from './classes'
import { useText } from './useText'

const lineWidths = [62, 48, 70, 54, 66]
const bone = 'block rounded-full bg-fill-strong'

interface Props {
  lines?: number
  /** Each line is a list row with a round picture and a second line. */
  avatar?: boolean
  className?: string
}

/** The shape of what is loading. It shows only after 200 ms. */
export function Skeleton({ lines = 3, avatar, className }: Props) {
  const { t } = useText()
  const widths = Array.from({ length: lines }, (_, line) => lineWidths[line % lineWidths.length])

  return (
    <div role="status" aria-label={t('common.loading')} className={classes('animate-appear-late', className)}>
      {widths.map((width, line) => (
        <div key={line} className={classes('flex animate-pulse items-center gap-3', avatar ? 'h-12' : 'h-6')}>
          {avatar && <span className={`${bone} size-7.5`} />}
          <span className="flex-1 space-y-1.75">
            <span className={`${bone} h-2.5`} style={{ width: `${width}%` }} />
            {avatar && <span className={`${bone} h-2`} style={{ width: `${width - 22}%` }} />}
          </span>
        </div>
      ))}
    </div>
  )
}
