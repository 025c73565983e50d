/*
 * Lets the user choose what a lead row shows. The switches are built from a table of preferences,
 * and each flip goes straight to the user's profile through saveOwnProfile.
 */
import { Rows3 } from 'lucide-react'
import type { RowPreferences } from '@/core/records/user'
import { Card } from '@/ui/Card'
import { useText } from '@/ui/useText'
import { type PreferenceRow, PreferenceSwitches } from '../../PreferenceSwitches'
import { saveOwnProfile } from '../../saveOwnProfile'
import type { SettingsPanel, SettingsProps } from '../../settingsPanel'

/**
 * The type leaves out soldCategories, which sits in the same preferences object but holds a list,
 * not an on/off value. Rows without isOnByDefault are the ones not marked as on before the user
 * has chosen.
 */
const rows: PreferenceRow<Exclude<keyof RowPreferences, 'soldCategories'>>[] = [
  { name: 'showStatusBadge', labelKey: 'settings.rowStatus', isOnByDefault: true },
  { name: 'showNextMeeting', labelKey: 'settings.rowNextMeeting', isOnByDefault: true },
  { name: 'showLastNote', labelKey: 'settings.rowLastNote' },
  { name: 'showSource', labelKey: 'settings.rowSource', isOnByDefault: true },
  { name: 'showPhone', labelKey: 'settings.rowPhone', isOnByDefault: true },
  { name: 'showPreferredTime', labelKey: 'settings.rowPreferredTime', isOnByDefault: true },
  {
    name: 'showRiskAlerts',
    labelKey: 'settings.rowRiskAlerts',
    hintKey: 'settings.rowRiskAlertsDesc',
    isOnByDefault: true,
  },
  { name: 'priorityMode', labelKey: 'settings.rowPriorityMode', hintKey: 'settings.rowPriorityModeDesc' },
]

function LeadRows(settings: SettingsProps) {
  const { rowPreferences } = settings
  const { t } = useText('settings')

  // Each change sends the whole rowPreferences object with one name replaced. Flipping showPhone
  // off must carry the other switches and soldCategories along, or the value written would lack
  // them.
  return (
    <Card icon={Rows3} title={t('rowTitle')} text={t('rowDesc')}>
      <PreferenceSwitches
        rows={rows}
        values={rowPreferences}
        onChange={(name, isOn) => saveOwnProfile(settings, { rowPreferences: { ...rowPreferences, [name]: isOn } })}
      />
    </Card>
  )
}

export default { order: 30, Panel: LeadRows } satisfies SettingsPanel
