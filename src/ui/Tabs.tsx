import { Tabs as Base } from '@base-ui/react/tabs'
import type { ReactNode } from 'react'
import { classes } from './classes'
import { Count } from './Count'
import type { Option, OptionValue } from './option'
import { scrollStrip } from './scrollStrip'

interface Props<Value extends OptionValue> {
  /** For screen readers. */
  label?: string
  options: readonly Option<Value>[]
  value: Value
  onChange: (value: Value) => void
  /** The content of the chosen tab. It can also be drawn anywhere after the tabs. */
  children?: ReactNode
  /** Goes to the strip of tabs. */
  className?: string
}

/** The parts of one thing. */
export function Tabs<Value extends OptionValue>({
  label,
  options,
  value,
  onChange,
  children,
  className,
}: Props<Value>) {
  return (
    <Base.Root value={value} onValueChange={(chosen) => onChange(chosen)} className="min-w-0">
      <Base.List
        ref={scrollStrip}
        aria-label={label}
        className={classes('strip gap-3 shadow-[inset_0_-1px_var(--color-line)]', className)}
      >
        {options.map((option) => (
          <Base.Tab
            key={option.value}
            id={option.id}
            value={option.value}
            disabled={option.disabled}
            title={option.hint}
            className={classes(
              'flex h-9.5 flex-none items-center gap-1.5 border-y-2 border-transparent px-1 text-sm font-medium whitespace-nowrap text-muted',
              '-outline-offset-2 transition-colors hover:text-text aria-selected:border-b-text aria-selected:text-text data-disabled:text-faint touch:h-11',
            )}
          >
            {option.icon && <option.icon size={16} className="@max-md/area:hidden" />}
            {option.label}
            <Count value={option.count} />
          </Base.Tab>
        ))}
      </Base.List>
      {children && (
        <Base.Panel key={value} value={value} tabIndex={-1} className="pt-4 outline-none">
          {children}
        </Base.Panel>
      )}
    </Base.Root>
  )
}
