import type { ReactNode } from 'react'
import { classes } from './classes'

interface Props {
  /** A pair that is `false` is left out. */
  pairs: readonly (readonly [label: ReactNode, value: ReactNode] | false)[]
  className?: string
}

/** Lines of a name at the left and its value at the right. */
export function Pairs({ pairs, className }: Props) {
  return (
    <dl className={classes('grid gap-1 text-sm', className)}>
      {pairs.map(
        (pair, place) =>
          pair && (
            <div key={place} className="flex justify-between gap-3">
              <dt className="text-muted">{pair[0]}</dt>
              <dd className="num text-right text-text">{pair[1]}</dd>
            </div>
          ),
      )}
    </dl>
  )
}
