import type { ReactNode } from 'react'
import { classes } from './classes'

interface Props {
  label: ReactNode
  /** Icon buttons at the right. */
  actions?: ReactNode
  className?: string
  /** The value; a dash when there is none. */
  children?: ReactNode
}

export function Fact({ label, actions, className, children }: Props) {
  return (
    <div className={classes('flex min-h-11.5 items-center gap-0.5', className)}>
      <dl className="min-w-0 flex-1 py-1">
        <dt className="caption">{label}</dt>
        <dd className="font-medium wrap-anywhere">
          {children || children === 0 ? children : <span className="text-faint">—</span>}
        </dd>
      </dl>
      {actions}
    </div>
  )
}
