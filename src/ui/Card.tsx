import type { ComponentProps, ReactNode } from 'react'
import { classes } from './classes'
import { Count } from './Count'
import type { Icon } from './icon'

interface Props extends Omit<ComponentProps<'section'>, 'title'> {
  title?: ReactNode
  /** A quiet line under the title. */
  text?: ReactNode
  icon?: Icon
  count?: number
  badge?: ReactNode
  actions?: ReactNode
  /** The content reaches the edges: tables, rows, tabs. */
  flush?: boolean
}

/** A panel. Never one inside another: use a divider, a `bg-fill` block or space. */
export function Card({
  title,
  text,
  icon: Leading,
  count,
  badge,
  actions,
  flush,
  className,
  children,
  ...section
}: Props) {
  return (
    <section {...section} className={classes('panel', flush ? 'overflow-clip' : 'p-4', className)}>
      {(title || actions) && (
        <header
          className={classes('flex flex-wrap items-start gap-3 narrow:gap-y-4', flush ? 'px-4 py-3' : 'not-last:mb-3')}
        >
          <div className="min-w-0 flex-1 basis-40">
            <div className="flex items-center gap-2">
              {Leading && <Leading size={16} className="text-muted" />}
              <h2 className="font-semibold">{title}</h2>
              <Count value={count} />
              {badge}
            </div>
            {text && <p className="mt-0.5 text-sm text-muted">{text}</p>}
          </div>
          {actions && (
            <div className="flex max-w-full flex-wrap items-center gap-2 -my-1 narrow:-mb-1 narrow:-mt-2">
              {actions}
            </div>
          )}
        </header>
      )}
      {children}
    </section>
  )
}
