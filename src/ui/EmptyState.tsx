import type { ReactNode } from 'react'
import { classes } from './classes'
import type { Icon } from './icon'

interface Props {
  icon?: Icon
  title: ReactNode
  text?: ReactNode
  /** At most one button. */
  action?: ReactNode
  className?: string
}

export function EmptyState({ icon: Picture, title, text, action, className }: Props) {
  return (
    <div className={classes('flex flex-col items-center justify-center gap-1 px-6 py-7 text-center', className)}>
      {Picture && <Picture size={24} className="mb-1.5 stroke-[1.5] text-faint" />}
      <p className="text-base font-semibold text-text">{title}</p>
      {text && <p className="max-w-md text-sm wrap-anywhere text-muted">{text}</p>}
      {action && <div className="mt-3">{action}</div>}
    </div>
  )
}
