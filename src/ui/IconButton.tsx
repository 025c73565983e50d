import type { ComponentProps } from 'react'
import { classes } from './classes'
import { Count } from './Count'
import { focusUnreadable } from './fieldTies'
import type { Icon } from './icon'
import { Spinner } from './Spinner'
import { useSaidFirst } from './useSaidFirst'

export interface IconButtonProps extends Omit<ComponentProps<'button'>, 'children'> {
  /** Its name for screen readers and its tooltip. */
  label: string
  icon: Icon
  variant?: 'ghost' | 'secondary' | 'primary' | 'danger-quiet'
  size?: 'sm' | 'md'
  /** Faint until pointed at: for actions repeated in rows. */
  idle?: boolean
  pressed?: boolean
  recording?: boolean
  busy?: boolean
  count?: number
  /** As with `Button`. */
  saves?: boolean
}

export function IconButton({
  label,
  icon: Picture,
  variant = 'ghost',
  size = 'md',
  idle,
  pressed,
  recording,
  busy: busyOutside,
  count,
  saves = variant === 'primary',
  className,
  onClick,
  ...button
}: IconButtonProps) {
  const { isWaiting, holdBack } = useSaidFirst()
  const busy = busyOutside || isWaiting

  return (
    <button
      type="button"
      title={label}
      aria-label={count ? `${label} ${count}` : label}
      aria-pressed={pressed}
      aria-busy={busy || undefined}
      {...button}
      data-saves={saves || undefined}
      data-variant={variant}
      data-size={size}
      data-idle={idle || undefined}
      data-recording={recording || undefined}
      className={classes('icon-button', className)}
      onClick={(event) => {
        if (busy || (saves && focusUnreadable(event.currentTarget))) event.preventDefault()
        else if (!holdBack(event)) onClick?.(event)
      }}
    >
      {busy ? <Spinner /> : <Picture size={16} className="touch:size-4.5" />}
      <Count value={count} tone="danger" max={99} className="absolute -top-px -right-0.75" />
    </button>
  )
}
