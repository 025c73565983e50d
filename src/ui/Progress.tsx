import { classes } from './classes'
import { type Tone, toneColor } from './tones'

interface Props {
  /** In percent. Without it the bar runs endlessly. */
  value?: number
  /** For screen readers, to which a bar without it is mere decoration of the figure beside it. */
  label?: string
  tone?: Tone
  /** A CSS colour instead of a tone, such as `kolorRealizacjiCelu` gives. */
  color?: string
  thick?: boolean
  className?: string
}

export function Progress({ value, label, tone = 'accent', color, thick, className }: Props) {
  const percent = value === undefined ? undefined : Math.min(100, Math.max(0, value || 0))
  return (
    <div
      {...(label === undefined
        ? { 'aria-hidden': true }
        : { role: 'progressbar', 'aria-label': label, 'aria-valuenow': percent && Math.round(percent) })}
      className={classes('overflow-hidden rounded-full bg-fill-strong', thick ? 'h-3' : 'h-1.5', className)}
    >
      <div
        className={classes(
          'h-full rounded-full',
          percent === undefined ? 'animate-endless' : 'transition-[width] duration-base ease-out',
        )}
        style={{ width: `${percent ?? 34}%`, backgroundColor: color ?? toneColor(tone) }}
      />
    </div>
  )
}
