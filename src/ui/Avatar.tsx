/*
 * Draws a round mark with a building for a company or initials for a person, coloured by the
 * active state first, then by the person's own colour, then in grey. It is hidden from screen
 * readers, so the name has to be given as text beside it.
 */
import { Building2 } from 'lucide-react'
import { inicjaly } from '@/core/people/people'
import { classes } from './classes'

const sizes = { sm: 'size-6 text-2xs', md: 'size-7.5 text-xs', lg: 'size-10 text-base' }

interface Props {
  name: string | null | undefined
  /** A building instead of initials. */
  company?: boolean
  active?: boolean
  /** The person's own colour, as a CSS colour. */
  color?: string
  size?: keyof typeof sizes
  className?: string
}

export function Avatar({ name, company, active, color, size = 'md', className }: Props) {
  // The background is a faint 18% of the colour, while the letters mix half of it with the theme's
  // text colour, so they follow the theme.
  const ownColors = color && {
    backgroundColor: `color-mix(in srgb, ${color} 18%, transparent)`,
    color: `color-mix(in srgb, ${color} 50%, var(--color-text))`,
  }
  // Inline styles win over classes, so the own colours are left out while active; otherwise the
  // accent look would not show.
  return (
    <span
      aria-hidden
      style={active ? undefined : ownColors || undefined}
      className={classes(
        'grid flex-none place-items-center rounded-full font-semibold select-none',
        active ? 'bg-accent text-on-accent' : 'bg-fill-strong text-soft',
        sizes[size],
        className,
      )}
    >
      {company ? <Building2 size={size === 'lg' ? 18 : 14} /> : inicjaly(name)}
    </span>
  )
}
