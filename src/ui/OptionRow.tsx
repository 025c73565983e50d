import { Check } from 'lucide-react'
import type { Option, OptionValue } from './option'

/** The inside of one row in the list of a Select or a Combobox. */
export function OptionRow({ option, chosen }: { option: Option<OptionValue>; chosen: boolean }) {
  return (
    <>
      {option.icon && <option.icon size={16} className="text-muted" />}
      <span className="min-w-0 flex-1 wrap-break-word">
        {option.label}
        {option.hint && <span className="caption block">{option.hint}</span>}
      </span>
      <Check className={chosen ? 'text-accent-text' : 'invisible'} />
    </>
  )
}
