import { weekdayName } from '@/core/time/formatDates'
import { Card } from '@/ui/Card'
import { chartColor } from '@/ui/charts/chartColors'
import { textTones } from '@/ui/tones'
import { useText } from '@/ui/useText'
import { callHours, type TimedCall } from '../centre/callStats'
import { bestCallWindows, callHeatmap, type HeatCell, isTelling } from './callFigures'

/** At which hours clients pick up. */
export function TimingTab({ calls }: { calls: readonly TimedCall[] }) {
  const { t } = useText('callTracker')
  const cells = callHeatmap(calls)
  const best = bestCallWindows(cells)

  return (
    <div className="flex flex-col gap-3">
      {best.length > 0 && (
        <Card title={t('bestWindows')}>
          <ol className="divide-y text-sm">
            {best.map(({ day, hour, total, rate }, place) => (
              <li key={`${day} ${hour}`} className="flex items-center gap-3 py-2">
                <span className="num w-5 text-muted">{place + 1}.</span>
                <b className="min-w-0 flex-1 font-medium">{`${weekdayName(day)} ${hour}:00 – ${hour + 1}:00`}</b>
                <span className="caption">{t('attempts', { n: total })}</span>
                <b className={`num ${textTones[rate >= 70 ? 'success' : rate >= 40 ? 'warning' : 'neutral']}`}>
                  {`${rate}%`}
                </b>
              </li>
            ))}
          </ol>
        </Card>
      )}
      <Card title={t('heatmapTitle')}>
        <Heatmap cells={cells} />
      </Card>
    </div>
  )
}

function Heatmap({ cells }: { cells: readonly HeatCell[] }) {
  const { t } = useText('callTracker')
  const highest = Math.max(1, ...cells.map(({ rate }) => rate))
  return (
    <div className="overflow-x-auto">
      <div className="grid min-w-120 grid-cols-[3rem_repeat(13,minmax(0,1fr))] gap-1 text-center">
        <span />
        {callHours.map((hour) => (
          <span key={hour} className="caption num">
            {hour}
          </span>
        ))}
        {Array.from({ length: 7 }, (_, day) => [
          <span key={day} className="caption self-center text-left">
            {weekdayName(day, 'short')}
          </span>,
          ...cells
            .filter((cell) => cell.day === day)
            .map((cell) => {
              const title = t('heatmapCell', {
                dzien: weekdayName(day, 'short'),
                godz: cell.hour,
                p: cell.rate,
                n: cell.total,
              })
              const share = 10 + 90 * (cell.rate / highest)
              return (
                <span
                  key={`${day} ${cell.hour}`}
                  role="img"
                  aria-label={title}
                  title={isTelling(cell) ? title : undefined}
                  className="h-7 rounded-sm bg-fill"
                  style={
                    isTelling(cell)
                      ? { backgroundColor: `color-mix(in srgb, ${chartColor(0)} ${share}%, transparent)` }
                      : undefined
                  }
                />
              )
            }),
        ])}
      </div>
    </div>
  )
}
