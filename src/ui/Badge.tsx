import type { ComponentProps } from 'react'
import { classes } from './classes'
import type { Icon } from './icon'
import { softTones, solidTones, type Tone } from './tones'

interface Props extends ComponentProps<'span'> {
  tone?: Tone
  /** White on the full colour, for what must not be overlooked. */
  solid?: boolean
  icon?: Icon
}

export function Badge({ tone = 'neutral', solid, icon: Leading, className, children, ...badge }: Props) {
  return (
    <span
      {...badge}
      className={classes(
        'inline-flex h-4.5 max-w-full flex-none items-center gap-1 rounded-sm px-1.5 align-middle text-2xs font-semibold',
        solid ? solidTones[tone] : softTones[tone],
        className,
      )}
    >
      {Leading && <Leading size={12} />}
      <span className="truncate [&>svg]:inline">{children}</span>
    </span>
  )
}
