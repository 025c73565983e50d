import { Fingerprint } from 'lucide-react'
import { useState } from 'react'
import { isPhoneWidth } from '@/platform/device'
import { readStored, writeStored } from '@/platform/deviceStore'
import { Button } from '@/ui/Button'
import { IconTile } from '@/ui/IconTile'
import { Notice } from '@/ui/Notice'
import { useText } from '@/ui/useText'
import { enrollBiometric, isBiometricEnrolled, isBiometricSupported, type NamedUser } from './biometrics'

const dismissedKey = 'kelvo_biom_prompt_dismissed'

function isOfferDue(): boolean {
  return isPhoneWidth() && isBiometricSupported() && !isBiometricEnrolled() && !readStored(dismissedKey)
}

/** Offers biometric unlock on a phone, once: either answer ends the offer for this device. */
export function BiometricPrompt({ user }: { user: NamedUser | null }) {
  const { t } = useText()
  const [isShown, setIsShown] = useState(isOfferDue)
  if (!isShown || !user) return null

  function dismiss() {
    writeStored(dismissedKey, '1')
    setIsShown(false)
  }

  return (
    <Notice>
      <aside
        aria-label={t('settings.biometricEnable')}
        className="flex w-full animate-appear flex-col gap-2 rounded-lg bg-raised p-4 shadow-pop low:flex-row low:items-center low:p-2 low:*:w-auto low:*:first:flex-1"
      >
        <div className="mb-1 flex gap-3">
          <IconTile icon={Fingerprint} tone="accent" large />
          <div>
            <p className="font-semibold">{t('settings.biometricEnable')}</p>
            <p className="text-sm text-muted">{t('settings.biometricDesc')}</p>
          </div>
        </div>
        <Button variant="primary" block wraps onClick={() => enrollBiometric(user).then(dismiss, dismiss)}>
          {t('settings.biometricEnable')}
        </Button>
        <Button variant="ghost" block onClick={dismiss}>
          {t('common.cancel')}
        </Button>
      </aside>
    </Notice>
  )
}
