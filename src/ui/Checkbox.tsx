import { type ComponentProps, type ReactNode, useId } from 'react'
import { ChoiceText, choiceTies } from './ChoiceText'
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
        'relative inline-flex gap-2 touch:py-3',
        input.disabled ? 'cursor-not-allowed text-faint' : 'cursor-pointer',
        !label && 'justify-center touch:min-w-11',
        className,
      )}
    >
      <input
        type="checkbox"
        {...(label ? choiceTies({ id, hint }) : {})}
        aria-invalid={invalid || undefined}
        {...input}
        ref={(box) => {
          if (box) box.indeterminate = Boolean(mixed)
        }}
        checked={Boolean(checked)}
        onChange={(event) => onChange(event.target.checked)}
        className="tick not-touch:my-0.5"
      />
      {label && <ChoiceText id={id} label={label} hint={hint} />}
    </label>
  )
}
