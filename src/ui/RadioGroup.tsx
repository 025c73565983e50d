import { useId } from 'react'
import { classes } from './classes'
import { useGroupTies, useInputTies } from './fieldTies'
import type { Option, OptionValue } from './option'

interface Props<Value extends OptionValue> {
  /** Stands above the choices. Left out inside a `Field`. */
  label?: string
  options: readonly Option<Value>[]
  value: Value | '' | null | undefined
  onChange: (value: Value) => void
  /** One under the other; choices with hints always are. */
  stacked?: boolean
  disabled?: boolean
  className?: string
}

export function RadioGroup<Value extends OptionValue>(props: Props<Value>) {
  const { label, options, value, onChange, stacked, disabled, className } = props
  const name = useId()
  const ties = useGroupTies(label)
  const invalid = useInputTies()['aria-invalid']
  const inColumn = stacked || options.some((option) => option.hint)

  return (
    <div role="radiogroup" {...ties} className={className}>
      {label && <p className="mb-1.5 text-sm font-medium text-soft">{label}</p>}
      <div className={classes('flex gap-x-6', inColumn ? 'flex-col not-touch:gap-y-2' : 'flex-wrap not-touch:gap-y-1')}>
        {options.map((option) => (
          <label
            key={option.value}
            className="flex cursor-pointer gap-2 has-disabled:cursor-not-allowed has-disabled:text-faint touch:py-3"
          >
            <input
              type="radio"
              name={name}
              aria-invalid={invalid}
              checked={option.value === value}
              disabled={disabled || option.disabled}
              onChange={() => onChange(option.value)}
              className="tick not-touch:my-0.5"
            />
            <span className="min-w-0">
              {option.label}
              {option.hint && <span className="caption block">{option.hint}</span>}
            </span>
          </label>
        ))}
      </div>
    </div>
  )
}
