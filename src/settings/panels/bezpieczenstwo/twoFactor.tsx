/*
 * Wraps the two-factor panel for the user's own account in a settings card.
 */
import { Smartphone } from 'lucide-react'
import { TwoFactorPanel } from '@/auth/twoFactor/TwoFactorPanel'
import { Card } from '@/ui/Card'
import { useText } from '@/ui/useText'
import type { SettingsPanel, SettingsProps } from '../../settingsPanel'

function TwoFactor({ orgData, setAiToast }: SettingsProps) {
  const { t } = useText('twoFactor')
  // Only a stored true counts as an office requirement; a missing office or an unset field passes
  // false.
  return (
    <Card id="ustawienia-2fa" icon={Smartphone} title={t('title')} text={t('subtitle')}>
      <TwoFactorPanel orgRequires2FA={orgData?.require2FA === true} setAiToast={setAiToast} />
    </Card>
  )
}

export default { order: 50, Panel: TwoFactor } satisfies SettingsPanel
