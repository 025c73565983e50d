import type { ReactNode } from 'react'
import { classes } from '@/ui/classes'
import { type Tone, toneColor } from '@/ui/tones'
import { useQuotes } from '@/ui/useText'

interface Props {
  /** What is asked or ordered. */
  title: string
  badges: ReactNode
  text?: string
  /** The other side's answer or closing note. */
  quote?: string | null
  /** Who, when and about whom. */
  meta: ReactNode
  isCancelled?: boolean
  /** Marks a row that waits for somebody. */
  tone?: Tone
  actions?: ReactNode
  /** Forms and the thread, under the row. */
  children?: ReactNode
}

/** A request or a task in a list of them. */
export function MatterRow({ title, badges, text, quote, meta, isCancelled, tone, actions, children }: Props) {
  const quoted = useQuotes()
  return (
    <li
      aria-label={title}
      style={tone && { boxShadow: `inset 3px 0 ${toneColor(tone)}` }}
      className="flex flex-col gap-2 border-t px-4 py-3 narrow:px-3"
    >
      <div className="flex flex-wrap items-start gap-x-4 gap-y-2">
        <div className="min-w-0 flex-1 basis-64">
          <p className="mb-1 flex flex-wrap gap-1.5 empty:hidden">{badges}</p>
          <h3
            className={classes(
              'font-medium wrap-anywhere whitespace-pre-wrap',
              isCancelled && 'text-muted line-through',
            )}
          >
            {title}
          </h3>
          {text && <p className="text-sm wrap-anywhere whitespace-pre-wrap text-soft">{text}</p>}
          {quote && <p className="text-sm wrap-anywhere whitespace-pre-wrap text-soft italic">{quoted(quote)}</p>}
          <p className="caption mt-0.5">{meta}</p>
        </div>
        {actions && <div className="flex flex-wrap items-center gap-2">{actions}</div>}
      </div>
      {children}
    </li>
  )
}
