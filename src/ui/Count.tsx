import { classes } from './classes'
import { solidTones, type Tone } from './tones'

interface Props {
  value: number | null | undefined
  tone?: Tone
  /** Above it the counter reads like "99+". */
  max?: number
  className?: string
}

/** A round counter; nothing while there is nothing to count. */
export function Count({ value, tone = 'neutral', max = Infinity, className }: Props) {
  if (!value) return null
  return (
    <span
      className={classes(
        'num inline-grid h-4.5 min-w-4.5 flex-none place-items-center rounded-full px-1.25 text-2xs leading-none font-semibold',
        solidTones[tone],
        className,
      )}
    >
      {value > max ? `${max}+` : value}
    </span>
  )
}
