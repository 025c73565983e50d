import type { ReactNode } from 'react'
import { LOGO_URL } from '@/core/settings'
import { classes } from './classes'

const builtInLogo = '/logo.svg'

interface Props {
  /** The side of the tile in pixels. */
  size?: number
  className?: string
  /** A small sign for its lower right corner. */
  children?: ReactNode
}

/** The installation's logo on a white tile. The built-in one is drawn in place, so it also shows offline. */
export function LogoMark({ size = 32, className, children }: Props) {
  return (
    <span
      aria-hidden
      style={{ width: size, height: size }}
      className={classes(
        'relative flex flex-none items-center justify-center rounded-[25%] bg-white ring ring-black/10',
        className,
      )}
    >
      {LOGO_URL && LOGO_URL !== builtInLogo ? (
        <img src={LOGO_URL} alt="" className="size-4/5 object-contain" />
      ) : (
        <svg viewBox="0 0 24 24" className="size-[56%]" fill="#161a22">
          <path d="M4 3h5v18H4zM11 12l6-9h5.5l-6.2 9 6.2 9H17z" />
        </svg>
      )}
      {children}
    </span>
  )
}
