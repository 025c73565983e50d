/*
 * Puts the shared BiometricSettings control into a settings card with its own title and
 * description, and hands it setAiToast so it can report through the settings screen's messages.
 */
import { Fingerprint } from 'lucide-react'
import { BiometricSettings } from '@/auth/BiometricSettings'
import { Card } from '@/ui/Card'
import { useText } from '@/ui/useText'
import type { SettingsPanel, SettingsProps } from '../../settingsPanel'

function Biometrics({ setAiToast }: SettingsProps) {
  const { t } = useText('settings')
  return (
    <Card icon={Fingerprint} title={t('biometricTitle')} text={t('biometricDesc')}>
      <BiometricSettings setAiToast={setAiToast} />
    </Card>
  )
}

export default { order: 40, Panel: Biometrics } satisfies SettingsPanel
