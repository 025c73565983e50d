import { type ComponentProps, type ReactNode, useId } from 'react'
import { classes } from './classes'

interface Props extends Omit<ComponentProps<'input'>, 'checked' | 'onChange' | 'ref'> {
  /** A box that stands alone, as in the rows of a list, is given an `aria-label` instead. */
  label?: ReactNode
  hint?: ReactNode
  checked: boolean | undefined
  /** Some of a group are ticked, not all. */
  mixed?: boolean
  invalid?: boolean
  onChange: (checked: boolean) => void
}

/** A yes or no that waits for saving. */
export function Checkbox({ label, hint, checked, mixed, invalid, className, onChange, ...input }: Props) {
  const id = useId()
  return (
    <label
      className={classes(
        'relative inline-flex gap-2 max-md:py-3',
        input.disabled ? 'cursor-not-allowed text-faint' : 'cursor-pointer',
        !label && 'justify-center max-md:min-w-11',
        className,
      )}
    >
      <input
        type="checkbox"
        aria-labelledby={label ? `${id}-label` : undefined}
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
      {label && (
        <span className="min-w-0">
          <span id={`${id}-label`}>{label}</span>
          {hint && (
            <span id={`${id}-hint`} className="caption block">
              {hint}
            </span>
          )}
        </span>
      )}
    </label>
  )
}
