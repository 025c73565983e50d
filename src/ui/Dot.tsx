import { classes } from './classes'
import { type Tone, toneColor } from './tones'

interface Props {
  /** A colour from data, such as a label's or a person's. */
  color?: string
  tone?: Tone
  /** Or a class that sets the ground, such as `statusColorClass` gives. */
  className?: string
}

export function Dot({ color, tone, className }: Props) {
  return (
    <span
      aria-hidden
      className={classes('inline-block size-2 flex-none rounded-full', className)}
      style={{ backgroundColor: color ?? (tone && toneColor(tone)) }}
    />
  )
}
