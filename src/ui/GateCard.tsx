import type { ReactNode } from 'react'
import { classes } from './classes'

interface Props {
  /** A logo or an icon above the title. */
  mark: ReactNode
  title: ReactNode
  text?: ReactNode
  wide?: boolean
  /** Stands under the card: the way out. */
  below?: ReactNode
  children?: ReactNode
}

/** A whole page with one card in its middle: signing in, the steps after it, and short public pages. */
export function GateCard({ mark, title, text, wide, below, children }: Props) {
  return (
    <div className="flex min-h-dvh flex-col items-center justify-center gap-5 bg-canvas px-4 pt-14 pb-8">
      <main
        className={classes(
          'w-full rounded-xl bg-surface p-8 shadow-open ring ring-line max-md:p-6',
          wide ? 'max-w-130' : 'max-w-98',
        )}
      >
        {mark}
        <h1 className="page-title mt-4">{title}</h1>
        {text && <p className="mt-1 wrap-break-word text-muted">{text}</p>}
        {children && <div className="mt-5 flex flex-col gap-3">{children}</div>}
      </main>
      {below}
    </div>
  )
}
