import { chartColor, paleColor } from './chartColors'
import { classes } from '../classes'
import { useText } from '../useText'

/** One column for each week of a month; the best one stands out. */
export function WykresTygodni({ data }: { data: readonly number[] }) {
  const { t } = useText('kit')
  const highest = Math.max(1, ...data)

  return (
    <div className="flex gap-2">
      {data.map((value, place) => {
        const week = t('weekShort', { n: place + 1 })
        const best = value > 0 && value === Math.max(...data)
        return (
          <div key={place} role="img" aria-label={`${week}: ${value}`} className="min-w-0 flex-1 text-center">
            <div className="mt-5 flex h-14 items-end">
              <div
                className="relative w-full rounded-t-sm"
                style={{
                  height: `${value > 0 ? Math.max(10, (value / highest) * 100) : 3}%`,
                  backgroundColor: best ? chartColor(0) : paleColor(chartColor(0)),
                }}
              >
                <span
                  className={classes(
                    'num absolute inset-x-0 -top-4.5 text-xs',
                    best ? 'font-semibold text-accent-text' : 'text-muted',
                  )}
                >
                  {value > 0 && value}
                </span>
              </div>
            </div>
            <p className="caption mt-1">{week}</p>
          </div>
        )
      })}
    </div>
  )
}
