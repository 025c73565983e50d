/*
 * Shows whether the signed-in account has a second factor and lets the person add or remove one.
 * The account in state decides what appears: enrolment and removal each put a newer account there,
 * and the factor list and status follow from it. While isEnrolling is on, the wizard replaces the
 * whole panel. Both changes leave a log entry and a toast.
 */
import { useEffect, useState } from 'react'
import type { SetToast } from '@/ui/toastMessage'
import { type Account, auth, reloadAccount, removeSecondFactor } from '@/platform/accounts'
import { logSystemEvent } from '@/platform/addAuditEntry'
import { Button } from '@/ui/Button'
import { useBusy } from '@/ui/useBusy'
import { useText } from '@/ui/useText'
import { ProtectionStatus } from '../ProtectionStatus'
import { TwoFactorEnrollment } from './TwoFactorEnrollment'
import { TwoFactorIntro } from './TwoFactorIntro'

const enabledEntry = 'Użytkownik włączył weryfikację dwuetapową (TOTP) na swoim koncie.'
const disabledEntry = 'Użytkownik wyłączył weryfikację dwuetapową (TOTP) na swoim koncie.'

interface Props {
  setAiToast: SetToast
  orgRequires2FA?: boolean
}

export function TwoFactorPanel({ setAiToast, orgRequires2FA = false }: Props) {
  const { t } = useText()
  // The cached user gives a first picture at once; the reload below replaces it.
  const [account, setAccount] = useState(() => auth.currentUser)
  const [isEnrolling, setIsEnrolling] = useState(false)
  const [removing, run] = useBusy()
  const factors = account?.secondFactors ?? []
  const isEnabled = factors.length > 0

  // A failed reload is ignored, and the panel goes on with the cached account.
  useEffect(() => void reloadAccount().then(setAccount, () => {}), [])

  // The account and the flag change in one render, so the panel returns already showing the factor
  // as enabled.
  function finishEnrolling(enrolled: Account) {
    setAccount(enrolled)
    setIsEnrolling(false)
    // Not awaited, so the toast does not wait for the log.
    void logSystemEvent('info', 'KONTO_2FA_WLACZONE', enabledEntry)
    setAiToast({ type: 'success', message: t('twoFactor.enabledToast') })
  }

  // The account is replaced only after the removal succeeds; on failure the factor stays listed
  // and its button can be pressed again.
  async function remove(factorId: string) {
    try {
      setAccount(await removeSecondFactor(factorId))
      void logSystemEvent('warning', 'KONTO_2FA_WYLACZONE', disabledEntry)
      setAiToast({ type: 'success', message: t('twoFactor.disabledToast') })
    } catch (error) {
      console.error('2FA disable error:', error)
      setAiToast({ type: 'error', message: t('twoFactor.disableError') })
    }
  }

  if (isEnrolling) {
    return (
      <div className="flex flex-col gap-4">
        <TwoFactorIntro kompakt />
        <TwoFactorEnrollment onWlaczone={finishEnrolling} onAnuluj={() => setIsEnrolling(false)} />
      </div>
    )
  }

  // When the organisation requires a second factor the removal buttons are left out, and an
  // account that has one gets an explanation instead. One busy flag serves all the buttons.
  return (
    <div className="flex flex-col gap-3">
      <ProtectionStatus isOn={isEnabled}>
        {t(isEnabled ? 'twoFactor.enabledStatus' : 'twoFactor.disabledStatus')}
      </ProtectionStatus>
      {!isEnabled && (
        <>
          <TwoFactorIntro />
          <Button variant="primary" wraps className="self-start" onClick={() => setIsEnrolling(true)}>
            {t('twoFactor.enableBtn')}
          </Button>
        </>
      )}
      {isEnabled && orgRequires2FA && (
        <p className="text-sm text-muted">{t('sek.SettingsView.administratorTwojejOrganizacjiWymaga2faN')}</p>
      )}
      {!orgRequires2FA &&
        factors.map(({ id, displayName }) => (
          <Button key={id} className="max-w-full self-start" busy={removing} onClick={() => void run(() => remove(id))}>
            <span className="truncate">{t('twoFactor.disableBtn', { name: displayName || 'app' })}</span>
          </Button>
        ))}
    </div>
  )
}
