import { type ComponentProps, type ReactNode, useId } from 'react'
import { classes } from './classes'

interface Props extends Omit<ComponentProps<'input'>, 'checked' | 'onChange' | 'ref'> {
  label: ReactNode
  /** The label is for screen readers only, as in the rows of a list. */
  hideLabel?: boolean
  hint?: ReactNode
  checked: boolean | undefined
  /** Some of a group are ticked, not all. */
  mixed?: boolean
  invalid?: boolean
  onChange: (checked: boolean) => void
}

/** A yes or no that waits for saving. */
export function Checkbox({ label, hideLabel, hint, checked, mixed, invalid, className, onChange, ...input }: Props) {
  const id = useId()
  return (
    <label
      className={classes(
        'relative inline-flex gap-2 max-md:py-3',
        input.disabled ? 'cursor-not-allowed text-faint' : 'cursor-pointer',
        hideLabel && 'justify-center max-md:min-w-11',
        className,
      )}
    >
      <input
        type="checkbox"
        aria-labelledby={`${id}-label`}
        aria-describedby={hint ? `${id}-hint` : undefined}
        aria-invalid={invalid || undefined}
        {...input}
        ref={(box) => {
          if (box) box.indeterminate = Boolean(mixed)
        }}
        checked={Boolean(checked)}
        onChange={(event) => onChange(event.target.checked)}
        className="tick md:my-0.5"
      />
      <span className={hideLabel ? 'sr-only' : 'min-w-0'}>
        <span id={`${id}-label`}>{label}</span>
        {hint && (
          <span id={`${id}-hint`} className="caption block">
            {hint}
          </span>
        )}
      </span>
    </label>
  )
}
