/*
 * Lets the user choose which extra details portfolio rows show. A table of preferences feeds the
 * switches, and each flip is stored at once in the user's profile.
 */
import { Briefcase } from 'lucide-react'
import type { PortfolioPreferences } from '@/core/records/user'
import { Card } from '@/ui/Card'
import { useText } from '@/ui/useText'
import { type PreferenceRow, PreferenceSwitches } from '../../PreferenceSwitches'
import { saveOwnProfile } from '../../saveOwnProfile'
import type { SettingsPanel, SettingsProps } from '../../settingsPanel'

/**
 * None of these is marked as on by default, unlike many of the lead row switches.
 */
const rows: PreferenceRow<keyof PortfolioPreferences>[] = [
  { name: 'showStatus', labelKey: 'settings.portfolioStatus' },
  { name: 'showSource', labelKey: 'settings.portfolioSource' },
  { name: 'showNotes', labelKey: 'settings.portfolioNotes' },
]

function PortfolioRows(settings: SettingsProps) {
  const { portfolioPreferences: chosen } = settings
  const { t } = useText('settings')

  // The spread keeps the other choices in the object being written: with showStatus on, turning on
  // showNotes sends both.
  return (
    <Card icon={Briefcase} title={t('portfolioTitle')} text={t('portfolioDesc')}>
      <PreferenceSwitches
        rows={rows}
        values={chosen}
        onChange={(name, isOn) => saveOwnProfile(settings, { portfolioPreferences: { ...chosen, [name]: isOn } })}
      />
    </Card>
  )
}

export default {
  order: 40,
  Panel: PortfolioRows,
} satisfies SettingsPanel
