import type { ReactNode } from 'react'
import { classes } from './classes'

interface Props {
  title?: ReactNode
  /** A quiet line under the title. */
  text?: ReactNode
  /** Before the title, such as a back button. */
  leading?: ReactNode
  actions?: ReactNode
  /** 800 px, for a single form or a long text. */
  narrow?: boolean
  className?: string
  children: ReactNode
}

/** The frame of a reading screen. Its children stand one under the other, a panel's gap apart. */
export function Page({ title, text, leading, actions, narrow, className, children }: Props) {
  return (
    <div
      className={classes(
        'mx-auto flex w-full flex-col gap-3 px-3 pt-3 pb-8 @2xl/area:px-5 @2xl/area:pt-4 wide:px-8 wide:pt-5 wide:pb-10',
        narrow ? 'max-w-200' : 'max-w-320',
        className,
      )}
    >
      {title && (
        <header className="mb-1 flex flex-wrap items-center gap-x-3 gap-y-2">
          {leading}
          <div className="min-w-0 flex-1 basis-48">
            <h1 className="page-title">{title}</h1>
            {text && <p className="text-muted">{text}</p>}
          </div>
          {actions && <div className="flex max-w-full flex-wrap items-center gap-2">{actions}</div>}
        </header>
      )}
      {children}
    </div>
  )
}
