import { Chip } from './Chip'
import { classes } from './classes'
import { useGroupTies } from './fieldTies'
import type { Option, OptionValue } from './option'
import { scrollStrip } from './scrollStrip'

interface Props<Value extends OptionValue> {
  /** For screen readers. Left out inside a `Field`. */
  label?: string
  options: readonly Option<Value>[]
  /** The pressed chip, or all of them where several can be. */
  value: Value | readonly Value[] | null | undefined
  /** Gets the chip that was pressed; `toggled` makes the new list of it. */
  onChange: (value: Value) => void
  disabled?: boolean
  /** One row that scrolls, where the chips would otherwise take several. */
  inOneRow?: boolean
  className?: string
}

export function ChipGroup<Value extends OptionValue>({
  label,
  options,
  value,
  onChange,
  disabled,
  inOneRow,
  className,
}: Props<Value>) {
  const ties = useGroupTies(label)
  const chosen: readonly unknown[] = Array.isArray(value) ? value : [value]

  return (
    <div
      ref={inOneRow ? scrollStrip : undefined}
      role="group"
      {...ties}
      className={classes('gap-1.5 touch:gap-2', inOneRow ? 'strip' : 'flex flex-wrap', className)}
    >
      {options.map((option) => (
        <Chip
          key={option.value}
          icon={option.icon}
          count={option.count}
          title={option.hint}
          pressed={chosen.includes(option.value)}
          disabled={disabled || option.disabled}
          onClick={() => onChange(option.value)}
        >
          {option.label}
        </Chip>
      ))}
    </div>
  )
}
