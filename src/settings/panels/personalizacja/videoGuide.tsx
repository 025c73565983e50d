/*
 * Switches the video guide on or off for the user, saving at once to the profile.
 */
import { Clapperboard } from 'lucide-react'
import { Card } from '@/ui/Card'
import { Switch } from '@/ui/Switch'
import { useText } from '@/ui/useText'
import { saveOwnProfile } from '../../saveOwnProfile'
import type { SettingsPanel, SettingsProps } from '../../settingsPanel'

function VideoGuide(settings: SettingsProps) {
  const { t } = useText('settings')
  // The profile stores the refusal, not the consent, so the value is inverted both ways. A user
  // who has never chosen has no field and sees the switch on; turning it off stores true.
  return (
    <Card icon={Clapperboard} title={t('hologramGuideTitle')} text={t('hologramGuideDesc')}>
      <Switch
        label={t('hologramGuideEnable')}
        checked={settings.user.hologramGuideOptOut !== true}
        onChange={(isOn) => saveOwnProfile(settings, { hologramGuideOptOut: !isOn })}
      />
    </Card>
  )
}

export default { order: 60, Panel: VideoGuide } satisfies SettingsPanel
