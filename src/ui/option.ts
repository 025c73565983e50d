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

/** The list without the value when it held it, else with it. */
export function toggled<Value>(values: readonly Value[], value: Value): Value[] {
  return values.includes(value) ? values.filter((other) => other !== value) : [...values, value]
}
