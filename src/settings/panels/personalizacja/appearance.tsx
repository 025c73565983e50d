/*
 * Offers the theme, the interface language and the collapsed sidebar in one card. Nothing is kept
 * here: current values come from the settings props and useText, and each control calls its setter
 * at once, with no save button.
 */
import { Moon, Palette, Sun } from 'lucide-react'
import { supportedLanguages } from '@/core/texts/languages'
import { setLanguage } from '@/platform/language'
import { Card } from '@/ui/Card'
import { Segments } from '@/ui/Segments'
import { Select } from '@/ui/Select'
import { SettingRow } from '@/ui/SettingRow'
import { Switch } from '@/ui/Switch'
import { useText } from '@/ui/useText'
import type { SettingsPanel, SettingsProps } from '../../settingsPanel'

function Appearance({ theme, toggleTheme, isSidebarCollapsed, setIsSidebarCollapsed }: SettingsProps) {
  const { t, language } = useText('settings')
  const themes = [
    { value: 'light', label: t('themeLight'), icon: Sun },
    { value: 'dark', label: t('themeDark'), icon: Moon },
  ]
  // The language code is the value handed to setLanguage; the name is just what the user reads.
  const languages = supportedLanguages.map(({ code, name }) => ({ value: code, label: name }))

  // The theme can only be toggled, not set, so choosing the one already active must do nothing.
  // With dark active, a click on dark would otherwise switch to light.
  return (
    <Card icon={Palette} title={t('appearanceTitle')}>
      <SettingRow
        title={t('theme')}
        control={
          <Segments
            label={t('theme')}
            options={themes}
            value={theme}
            onChange={(chosen) => chosen === theme || toggleTheme()}
          />
        }
      />
      <SettingRow
        title={t('language')}
        control={<Select className="w-44" options={languages} value={language} onChange={setLanguage} />}
      />
      <SettingRow
        title={t('sidebarCollapsed')}
        text={t('sidebarCollapsedDesc')}
        control={<Switch checked={isSidebarCollapsed} onChange={setIsSidebarCollapsed} />}
      />
    </Card>
  )
}

export default { order: 10, Panel: Appearance } satisfies SettingsPanel
