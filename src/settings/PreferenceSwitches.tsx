import { SettingRow } from '@/ui/SettingRow'
import { Switch } from '@/ui/Switch'
import { useText } from '@/ui/useText'

export interface PreferenceRow<Name> {
  name: Name
  labelKey: string
  hintKey?: string
  /** What holds while nothing is stored. */
  isOnByDefault?: boolean
}

interface Props<Name extends string> {
  rows: readonly PreferenceRow<Name>[]
  values: Partial<Record<NoInfer<Name>, boolean>>
  onChange: (name: Name, isOn: boolean) => void
}

export function PreferenceSwitches<Name extends string>({ rows, values, onChange }: Props<Name>) {
  const { t } = useText()
  return rows.map(({ name, labelKey, hintKey, isOnByDefault }) => (
    <SettingRow
      key={name}
      title={t(labelKey)}
      text={hintKey && t(hintKey)}
      control={<Switch checked={values[name] ?? isOnByDefault} onChange={(isOn) => onChange(name, isOn)} />}
    />
  ))
}
