import type { ComponentProps } from 'react'
import { classes } from './classes'
import type { Icon } from './icon'
import { softTones, solidTones, type Tone } from './tones'

interface Props extends ComponentProps<'span'> {
  tone?: Tone
  /** White on the full colour, for what must not be overlooked. */
  solid?: boolean
  icon?: Icon
  /** A long text takes several lines instead of being cut. */
  wraps?: boolean
}

export function Badge({ tone = 'neutral', solid, icon: Leading, wraps, className, children, ...badge }: Props) {
  return (
    <span
      {...badge}
      className={classes(
        'inline-flex max-w-full flex-none items-center gap-1 rounded-sm px-1.5 align-middle text-2xs font-semibold',
        wraps ? 'min-h-4.5 py-px' : 'h-4.5',
        solid ? solidTones[tone] : softTones[tone],
        className,
      )}
    >
      {Leading && <Leading size={12} />}
      <span className={classes(!wraps && 'truncate', '[&>svg]:inline')}>{children}</span>
    </span>
  )
}
