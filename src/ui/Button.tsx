import { type ComponentProps, type MouseEvent, use } from 'react'
import { classes } from './classes'
import { focusUnreadable } from './fieldTies'
import type { Icon } from './icon'
import { Spinner } from './Spinner'
import { StoringContext } from './StoredFields'
import { useBusy } from './useBusy'
import { useSaidFirst } from './useSaidFirst'

export interface ButtonLook {
  variant?: 'primary' | 'secondary' | 'ghost' | 'danger' | 'danger-quiet'
  size?: 'sm' | 'md' | 'lg' | 'touch'
  icon?: Icon
  block?: boolean
}

export interface ButtonProps extends ButtonLook, Omit<ComponentProps<'button'>, 'onClick'> {
  /** When it returns a promise, the button is busy until that is settled. */
  onClick?: (event: MouseEvent<HTMLButtonElement>) => unknown
  iconEnd?: Icon
  busy?: boolean
  pressed?: boolean
  /**
   * It saves what was typed, and first leads to a day that cannot be read or a text too long, and waits for what is being
   * dictated. Main buttons always do.
   */
  saves?: boolean
  /** On phones only the icon shows: for buttons in bars. */
  compact?: boolean
  /** A long text takes several lines instead of running out of a phone's screen. */
  wraps?: boolean
}

export function Button({
  variant = 'secondary',
  size = 'md',
  icon: Leading,
  iconEnd: Trailing,
  busy: busyOutside,
  pressed,
  type = 'button',
  saves = variant === 'primary' || type === 'submit',
  block,
  compact,
  wraps,
  className,
  children,
  onClick,
  ...button
}: ButtonProps) {
  const [running, run] = useBusy()
  const tellFields = use(StoringContext)
  const { isWaiting, holdBack } = useSaidFirst()
  const busy = busyOutside || running || isWaiting
  const iconSize = size === 'sm' ? 14 : 16

  function press(event: MouseEvent<HTMLButtonElement>) {
    const outcome = onClick?.(event)
    if (saves) tellFields(outcome)
    return outcome
  }

  return (
    <button
      type={type}
      aria-pressed={pressed}
      {...button}
      // Not `disabled`: that would take the focus away in the middle of the action.
      aria-busy={busy || undefined}
      aria-disabled={busy || button['aria-disabled']}
      data-saves={saves || undefined}
      data-variant={variant}
      data-size={size}
      data-block={block || undefined}
      className={classes(
        'button',
        compact && 'tight:w-8 tight:px-0 tight:touch:w-11',
        wraps && 'h-auto max-w-full py-1.5 whitespace-normal touch:min-h-11',
        wraps && (size === 'sm' ? 'min-h-7' : 'min-h-8'),
        className,
      )}
      onClick={(event) => {
        if (busy || (saves && focusUnreadable(event.currentTarget))) event.preventDefault()
        else if (!holdBack(event)) void run(() => press(event))
      }}
    >
      {busy ? (
        <Spinner size={iconSize} className={Leading ? '' : 'absolute'} />
      ) : (
        Leading && <Leading size={iconSize} />
      )}
      {children != null && (
        <span
          className={classes(
            'inline-flex min-w-0 items-center gap-1.5',
            compact && 'tight:sr-only',
            busy && !Leading && 'opacity-0',
          )}
        >
          {children}
        </span>
      )}
      {Trailing && <Trailing size={14} className={classes('opacity-70', compact && 'tight:hidden')} />}
    </button>
  )
}
