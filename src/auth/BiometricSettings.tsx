import { Fingerprint } from 'lucide-react'
import { useState } from 'react'
import type { SetToast } from '@/ui/toastMessage'
import { auth } from '@/platform/accounts'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'
import {
  biometricDiagnostics,
  clearBiometricEnrollment,
  enrollBiometric,
  isBiometricEnrolled,
  isBiometricSupported,
} from './biometrics'
import { ProtectionStatus } from './ProtectionStatus'

export function BiometricSettings({ setAiToast }: { setAiToast: SetToast }) {
  const { t } = useText()
  const [isEnrolled, setIsEnrolled] = useState(isBiometricEnrolled)

  async function switchOn() {
    const hasWorked = await enrollBiometric(auth.currentUser).catch(() => false)
    setIsEnrolled(hasWorked)
    if (hasWorked) setAiToast({ type: 'success', message: t('settings.biometricEnabled') })
    else setAiToast({ type: 'error', message: t('lock.biometricEnrollFailed') })
  }

  function switchOff() {
    clearBiometricEnrollment()
    setIsEnrolled(false)
  }

  if (!isBiometricSupported()) {
    return (
      <div className="flex flex-col items-start gap-2">
        <ProtectionStatus isOn={false}>{t('settings.biometricNotSupported')}</ProtectionStatus>
        <code className="rounded-md bg-fill px-2 py-1 text-2xs wrap-anywhere text-muted">{biometricDiagnostics()}</code>
      </div>
    )
  }

  return (
    <div className="flex flex-col items-start gap-3">
      {isEnrolled && <ProtectionStatus isOn>{t('settings.biometricEnabled')}</ProtectionStatus>}
      <Button icon={Fingerprint} wraps onClick={isEnrolled ? switchOff : switchOn}>
        {t(isEnrolled ? 'settings.biometricDisable' : 'settings.biometricEnable')}
      </Button>
    </div>
  )
}
