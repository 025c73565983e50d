import type { ReactNode } from 'react'
import { classes } from './classes'
import type { Icon } from './icon'
import { textTones, type Tone } from './tones'

interface Props {
  label: ReactNode
  value: ReactNode
  unit?: string
  note?: ReactNode
  icon?: Icon
  /** Colours the figure where it means something. */
  tone?: Tone
  onClick?: () => void
  /** For a tile that works as a filter. */
  pressed?: boolean
  className?: string
  /** A trend, a bar or `Pairs` under the figure. */
  children?: ReactNode
}

/** One figure. It has no frame of its own: tiles stand in a `StatGroup` or a `Card`. */
export function StatTile({
  label,
  value,
  unit,
  note,
  icon: Picture,
  tone = 'neutral',
  onClick,
  pressed,
  className,
  children,
}: Props) {
  const Tile = onClick ? 'button' : 'div'
  return (
    <Tile
      {...(onClick && { type: 'button', onClick, 'aria-pressed': pressed })}
      className={classes(
        'flex min-w-0 flex-col text-left',
        onClick && '-outline-offset-2 transition-colors hover:bg-fill aria-pressed:bg-accent-soft',
        className,
      )}
    >
      <span className="caption flex items-start justify-between gap-2">
        {label}
        {Picture && <Picture size={16} className="text-faint" />}
      </span>
      <span className={classes('figure narrow:text-xl', textTones[tone])}>
        {value}
        {unit && <small className="ml-0.5 text-base font-medium tracking-normal text-muted"> {unit}</small>}
      </span>
      {note && <span className="caption mt-0.5">{note}</span>}
      {children && <div className="mt-1.5">{children}</div>}
    </Tile>
  )
}
