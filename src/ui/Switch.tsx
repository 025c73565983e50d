import { type ComponentProps, type ReactNode, useId } from 'react'
import { classes } from './classes'
import { useInputTies } from './fieldTies'

interface Props extends Omit<ComponentProps<'input'>, 'checked' | 'onChange'> {
  /** Left out inside a `SettingRow`, whose title names the switch. */
  label?: ReactNode
  hint?: ReactNode
  checked: boolean | undefined
  onChange: (checked: boolean) => void
}

/** A yes or no that acts at once. */
export function Switch({ label, hint, checked, className, onChange, ...input }: Props) {
  const ties = useInputTies()
  const id = useId()
  const ownTies = { 'aria-labelledby': `${id}-label`, 'aria-describedby': hint ? `${id}-hint` : undefined }

  return (
    <label
      className={classes(
        'flex items-center justify-between gap-4 max-md:min-h-11',
        input.disabled ? 'cursor-not-allowed text-faint' : 'cursor-pointer',
        className,
      )}
    >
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
      <input
        type="checkbox"
        role="switch"
        {...(label ? ownTies : ties)}
        {...input}
        checked={Boolean(checked)}
        onChange={(event) => onChange(event.target.checked)}
        className="switch"
      />
    </label>
  )
}
