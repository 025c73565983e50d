import type { ReactNode } from 'react'
import { classes } from './classes'

interface Props {
  title: ReactNode
  text?: ReactNode
  badge?: ReactNode
  actions?: ReactNode
  id?: string
  className?: string
  children: ReactNode
}

/** A titled part of a `Page`, without a frame of its own. */
export function PageSection({ title, text, badge, actions, id, className, children }: Props) {
  return (
    <section id={id} className={classes('flex min-w-0 flex-col gap-3 not-first:mt-4', className)}>
      <header className="flex flex-wrap items-center gap-x-2.5 gap-y-0.5">
        <h2 className="font-semibold">{title}</h2>
        {badge}
        {actions && <div className="ml-auto flex flex-wrap items-center gap-2">{actions}</div>}
        {text && <p className="w-full text-sm text-muted">{text}</p>}
      </header>
      {children}
    </section>
  )
}
