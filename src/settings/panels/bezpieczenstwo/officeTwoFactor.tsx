/*
 * Switches the two-step login requirement for the whole office. A change goes from the switch
 * through a check and a confirmation to saveOfficeSetting, which receives the new value together
 * with a journal entry and a success text. When the structure imposes this aspect, the switch is
 * disabled and a notice explains it.
 */
import { Building2 } from 'lucide-react'
import { ImposedByStructure } from '@/auth/security/ImposedByStructure'
import { saveOfficeSetting } from '@/auth/security/saveOfficeSetting'
import { isPolicyAspectImposed } from '@/core/people/structurePolicy'
import { auth } from '@/platform/accounts'
import { Card } from '@/ui/Card'
import { Switch } from '@/ui/Switch'
import { useText } from '@/ui/useText'
import { runsOffice, type SettingsPanel, type SettingsProps } from '../../settingsPanel'

function OfficeTwoFactor(settings: SettingsProps) {
  const { orgData, requestConfirm, setAiToast } = settings
  const { t } = useText()
  const isImposed = isPolicyAspectImposed(orgData, '2fa')

  // Takes the full settings, since saveOfficeSetting gets them as its first argument. Turning the
  // requirement off is journalled as a warning, turning it on as info.
  const save = (require2FA: boolean) =>
    saveOfficeSetting(settings, {
      changes: { require2FA },
      journal: {
        type: require2FA ? 'info' : 'warning',
        action: require2FA ? 'WYMOG_2FA_WLACZONY' : 'WYMOG_2FA_WYLACZONY',
        details: `Administrator ${require2FA ? 'włączył' : 'wyłączył'} wymóg logowania dwuetapowego w organizacji.`,
      },
      successText: require2FA ? t('sek.SettingsView.wymog2faWlaczony') : t('sek.SettingsView.wymog2faWylaczony'),
    })

  // Turning off saves at once. Turning on needs a second factor on the current account and then a
  // confirmation; with no signed-in account the length is undefined, so that case also stops at
  // the warning.
  function change(require2FA: boolean) {
    if (!require2FA) return save(false)
    // He would shut himself out of his data, and out of this very switch.
    if (!auth.currentUser?.secondFactors.length) {
      return setAiToast({ type: 'warning', message: t('sek.SettingsView.najpierwWlacz2faUSiebie') })
    }
    requestConfirm(t('sek.SettingsView.wymagac2faPytanie'), () => save(true))
  }

  return (
    <Card
      icon={Building2}
      title={t('sek.SettingsView.logowanieDwuetapoweWBiurze')}
      text={t('sek.SettingsView.ustawienieDlaWszystkichKontWTwoim')}
    >
      <Switch
        label={t('sek.SettingsView.wymagaj2faOdWszystkich')}
        hint={t('sek.SettingsView.wymagaj2faOpis')}
        checked={orgData?.require2FA}
        disabled={isImposed}
        onChange={change}
      />
      {isImposed && <ImposedByStructure office={orgData} className="mt-3" />}
    </Card>
  )
}

export default { order: 90, when: runsOffice, Panel: OfficeTwoFactor } satisfies SettingsPanel
