import type { ReactNode } from 'react'
import { classes } from '@/ui/classes'
import type { Icon } from '@/ui/icon'
import { softTones, type Tone } from '@/ui/tones'

interface Props {
  icon: Icon
  /** Without one the bar is quiet. */
  tone?: Tone
  caption: string
  name: string
  children: ReactNode
}

/** Says above every screen what must not be forgotten there, such as in whose account the work is done. */
export function AccountBar({ icon: Picture, tone, caption, name, children }: Props) {
  return (
    <section
      aria-label={caption}
      className={classes(
        'flex min-h-12.5 flex-none items-center gap-2.5 border-b px-3 py-1.5 transition-colors @2xl/area:px-5',
        tone ? softTones[tone] : 'bg-fill text-muted',
      )}
    >
      <Picture size={18} className="@max-md/area:hidden" />
      <p className="min-w-0 flex-1 *:block *:truncate">
        <span className="text-2xs">{caption}</span>
        <b className={classes('text-sm font-semibold', !tone && 'text-text')}>{name}</b>
      </p>
      {children}
    </section>
  )
}
