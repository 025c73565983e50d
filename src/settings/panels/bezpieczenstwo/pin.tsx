/*
 * Wraps the shared PinSettings control in a settings card. It keeps no state: whether a PIN
 * exists, and the ways to save or clear it, come from the settings props and are passed straight
 * through.
 */
import { KeyRound } from 'lucide-react'
import { PinSettings } from '@/auth/PinSettings'
import { Card } from '@/ui/Card'
import { useText } from '@/ui/useText'
import type { SettingsPanel, SettingsProps } from '../../settingsPanel'

function Pin({ hasPin, savePin, clearPin, setAiToast }: SettingsProps) {
  const { t } = useText('settings')
  return (
    <Card icon={KeyRound} title={t('pinTitle')} text={t('pinDesc')}>
      <PinSettings hasPin={hasPin} savePin={savePin} clearPin={clearPin} setAiToast={setAiToast} />
    </Card>
  )
}

export default { order: 30, Panel: Pin } satisfies SettingsPanel
