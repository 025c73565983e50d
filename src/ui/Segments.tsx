import { classes } from './classes'
import { useGroupTies } from './fieldTies'
import type { Option, OptionValue } from './option'
import { scrollStrip } from './scrollStrip'

interface Props<Value extends OptionValue> {
  /** For screen readers. Left out inside a `Field`. */
  label?: string
  options: readonly (Option<Value> & { id?: string })[]
  value: Value | null | undefined
  onChange: (value: Value) => void
  /** Fills the width, in equal parts. */
  block?: boolean
  disabled?: boolean
  className?: string
}

/** Two to five views of the same data. */
export function Segments<Value extends OptionValue>(props: Props<Value>) {
  const { label, options, value, onChange, block, disabled, className } = props
  const ties = useGroupTies(label)

  return (
    <div
      ref={scrollStrip}
      role="group"
      {...ties}
      className={classes(
        'strip max-w-full min-w-0 gap-0.5 rounded-[0.5rem] bg-fill-strong p-0.5',
        block ? 'w-full *:flex-1' : 'w-fit',
        className,
      )}
    >
      {options.map((option) => (
        <button
          key={option.value}
          id={option.id}
          type="button"
          title={option.hint}
          aria-pressed={option.value === value}
          disabled={disabled || option.disabled}
          onClick={() => onChange(option.value)}
          className={classes(
            'inline-flex h-sm items-center justify-center gap-1.5 rounded-md px-2.75 text-sm font-medium whitespace-nowrap text-soft',
            '-outline-offset-2 transition-colors enabled:hover:text-text disabled:text-faint touch:h-10',
            'aria-pressed:bg-surface aria-pressed:text-text aria-pressed:shadow-xs aria-pressed:ring aria-pressed:ring-black/6 dark:aria-pressed:bg-line-strong',
          )}
        >
          {option.icon && <option.icon size={14} />}
          {option.label}
          {option.count ? <span className="num text-xs text-muted">{option.count}</span> : null}
        </button>
      ))}
    </div>
  )
}
