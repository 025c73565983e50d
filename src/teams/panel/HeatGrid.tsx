import { classes } from '@/ui/classes'

interface Props {
  columns: readonly string[]
  rows: readonly { label: string; counts: readonly number[] }[]
  /** From which share of the highest count on the next darker shade begins. */
  steps: readonly number[]
  titleOf?: (row: string, column: string, count: number) => string
  /** Writes the counts into the cells. */
  withCounts?: boolean
}

const strengths = [22, 45, 70, 100]

/** When how much was done: the darker, the more. */
export function HeatGrid({ columns, rows, steps, titleOf, withCounts }: Props) {
  const highest = Math.max(1, ...rows.flatMap(({ counts }) => counts))
  // The last shade is always the darkest, however many there are.
  const shades = strengths.slice(strengths.length - steps.length - 1)

  return (
    <table className="w-full table-fixed border-separate border-spacing-0.5 text-center text-xs">
      <thead>
        <tr>
          <td className={withCounts ? 'w-24' : 'w-10'} />
          {columns.map((column) => (
            <th key={column} scope="col" className="font-medium text-muted">
              {column}
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {rows.map(({ label, counts }, place) => (
          <tr key={place}>
            <th scope="row" className="truncate text-left font-medium text-soft">
              {label}
            </th>
            {counts.map((count, column) => {
              const shade = shades[steps.filter((step) => count / highest >= step).length]
              return (
                <td
                  key={column}
                  title={titleOf?.(label, columns[column], count)}
                  className={classes('num h-6 rounded-sm', shade >= 70 && count > 0 ? 'text-on-accent' : 'text-soft')}
                  style={{
                    backgroundColor:
                      count === 0
                        ? 'var(--color-fill)'
                        : `color-mix(in srgb, var(--color-accent) ${shade}%, var(--color-surface))`,
                  }}
                >
                  {withCounts ? count : <span className="sr-only">{count}</span>}
                </td>
              )
            })}
          </tr>
        ))}
      </tbody>
    </table>
  )
}
