import type { ReactNode } from 'react'
import { classes } from './classes'

interface Props {
  title: ReactNode
  /** Segments after the title; on phones they get a line of their own. */
  views?: ReactNode
  /** At the right, the main action last. */
  actions?: ReactNode
  /** It has more than fits: its words give way to icons earlier, and its views scroll before the actions wrap on a tablet. */
  crowded?: boolean
  className?: string
  /** The second band: search and filters. */
  children?: ReactNode
}

/** The bar of a work screen, which stays at the top while the screen scrolls, unless it would leave little room for it. */
export function WorkBar({ title, views, actions, crowded, className, children }: Props) {
  const whole = crowded && '@4xl/area:flex-none'
  return (
    <header
      className={classes(
        'z-sticky flex-none border-b bg-surface px-3 not-low:@2xl/area:sticky @2xl/area:top-0 @2xl/area:px-5',
        crowded && 'crowded',
        className,
      )}
    >
      <div
        className={classes(
          'flex min-h-14 flex-wrap items-center gap-2 py-2 wide:gap-x-4',
          crowded && '@4xl/area:flex-nowrap wide:flex-wrap',
        )}
      >
        <h1 className={classes('page-title min-w-0 truncate narrow:flex-1 narrow:basis-24', whole)}>{title}</h1>
        {views && <div className="flex min-w-0 items-center gap-2 narrow:order-1 narrow:w-full">{views}</div>}
        {actions && (
          <div className={classes('ml-auto flex flex-wrap items-center justify-end gap-2 tight:gap-1.5', whole)}>
            {actions}
          </div>
        )}
      </div>
      {children && <div className="flex min-h-11 flex-wrap items-center gap-2 pb-2.5 narrow:gap-1.5">{children}</div>}
    </header>
  )
}
