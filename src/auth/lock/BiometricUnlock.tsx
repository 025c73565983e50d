import { Fingerprint } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import { Button } from '@/ui/Button'
import { useBusy } from '@/ui/useBusy'
import { useText } from '@/ui/useText'
import { enrollBiometric, isBiometricEnrolled, type NamedUser } from '../biometrics'
import type { UnlockResult } from './AutoLock'

interface Props {
  user: NamedUser
  onUnlock: () => Promise<UnlockResult>
  onMessage: (message: string) => void
}

/** The lock screen's button for the sensor, which also asks once by itself. */
export function BiometricUnlock({ user, onUnlock, onMessage }: Props) {
  const { t } = useText('lock')
  const [isEnrolled, setIsEnrolled] = useState(isBiometricEnrolled)
  const [busy, run] = useBusy()

  async function unlock() {
    onMessage('')
    if ((await onUnlock()) === false) onMessage(t('biometricFailed'))
  }

  async function enrollAndUnlock() {
    onMessage('')
    if (!(await enrollBiometric(user).catch(() => false))) return onMessage(t('biometricEnrollFailed'))
    setIsEnrolled(true)
    await unlock()
  }

  const askUnprompted = useEffectEvent(() => isEnrolled && run(unlock))
  useEffect(() => void askUnprompted(), [])

  return (
    <Button
      size="touch"
      icon={Fingerprint}
      busy={busy}
      className="h-auto min-h-11 max-w-full py-2 whitespace-normal"
      onClick={() => void run(isEnrolled ? unlock : enrollAndUnlock)}
    >
      {t(isEnrolled ? 'useBiometric' : 'enableBiometric')}
    </Button>
  )
}
