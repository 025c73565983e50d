import type { ComponentProps } from 'react'
import type { ButtonLook } from './Button'
import { classes } from './classes'

interface Props extends ButtonLook, ComponentProps<'a'> {
  /** Opens in a new tab. */
  external?: boolean
}

/** A link that looks like a button. A stored address passes `httpLink` first. */
export function LinkButton({
  variant = 'secondary',
  size = 'md',
  icon: Leading,
  block,
  external,
  className,
  children,
  ...link
}: Props) {
  return (
    <a
      {...(external && { target: '_blank', rel: 'noopener noreferrer' })}
      {...link}
      data-variant={variant}
      data-size={size}
      data-block={block || undefined}
      className={classes('button', className)}
    >
      {Leading && <Leading size={size === 'sm' ? 14 : 16} />}
      {children}
    </a>
  )
}
