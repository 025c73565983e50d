import { type ComponentProps, type ReactNode, useId } from 'react'
import { ChoiceText, choiceTies } from './ChoiceText'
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

  return (
    <label
      className={classes(
        'flex items-center justify-between gap-4 touch:min-h-11',
        input.disabled ? 'cursor-not-allowed text-faint' : 'cursor-pointer',
        className,
      )}
    >
      {label && <ChoiceText id={id} label={label} hint={hint} />}
      <input
        type="checkbox"
        role="switch"
        {...(label ? choiceTies({ id, hint }) : ties)}
        {...input}
        checked={Boolean(checked)}
        onChange={(event) => onChange(event.target.checked)}
        className="switch"
      />
    </label>
  )
}
