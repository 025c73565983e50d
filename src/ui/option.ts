import type { Icon } from './icon'

export type OptionValue = string | number

/** One choice of a Select, Combobox, RadioGroup, Segments, Tabs or ChipGroup. */
export interface Option<Value extends OptionValue = string> {
  value: Value
  label: string
  /** A second line, where the control has room for one. */
  hint?: string
  icon?: Icon
  /** Shown by Segments, Tabs and ChipGroup when above zero. */
  count?: number
  disabled?: boolean
  /** The element id of a tab, where something else must find it. */
  id?: string
}

/** Namesakes bear their hint in the label, which stands alone on a chip and in a question. */
export function toldApart<Value extends OptionValue>(options: readonly Option<Value>[]): Option<Value>[] {
  const seen = new Set<string>()
  const shared = new Set(options.map(({ label }) => label).filter((label) => seen.has(label) || !seen.add(label)))
  return options.map(({ hint, ...option }) =>
    hint && shared.has(option.label) ? { ...option, label: `${option.label} (${hint})` } : { ...option, hint },
  )
}

/** The list without the value when it held it, else with it. */
export function toggled<Value>(values: readonly Value[], value: Value): Value[] {
  return values.includes(value) ? values.filter((other) => other !== value) : [...values, value]
}
