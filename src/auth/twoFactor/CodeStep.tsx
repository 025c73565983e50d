import { ClipboardPaste } from 'lucide-react'
import { type ReactNode, useRef } from 'react'
import type { TotpSecret } from '@/platform/accounts'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Field } from '@/ui/Field'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'
import { normalizeCodeDigits, otpCodeLength, secondsUntil } from '../authCodes'
import { CodeInput } from '../CodeInput'
import type { Enrollment, EnrollmentState } from './Enrollment'
import { MessageBanner } from './MessageBanner'
import { isOnPhone, SecretToScan } from './SecretToScan'

const refreshMs = 15_000
const warnBelowSeconds = 180

export interface StepProps {
  enrollment: Enrollment
  state: EnrollmentState
  cancelButton: ReactNode
}

export function CodeStep({ enrollment, state, secret, cancelButton }: StepProps & { secret: TotpSecret }) {
  const { t } = useText('twoFactor')
  const { code, message, busy } = state
  const field = useRef<HTMLInputElement>(null)
  const now = useNow(refreshMs)
  const secondsLeft = secondsUntil(secret.enrollmentCompletionDeadline, now.getTime()) ?? Infinity
  const hasExpired = secondsLeft === 0

  async function paste() {
    const copied = await navigator.clipboard.readText().catch(() => null)
    field.current?.focus()
    if (copied !== null) await enrollment.typeCode(normalizeCodeDigits(copied))
  }

  return (
    <>
      <SecretToScan secret={secret} email={enrollment.account.email} />
      {!hasExpired && secondsLeft < warnBelowSeconds && (
        <p className="text-sm text-warning-text">{t('qrWaznosc', { min: Math.ceil(secondsLeft / 60) })}</p>
      )}
      <Field id="kod2fa" label={<b className="text-text">{t('step2Label')}</b>} hint={t('kodOpis')}>
        <div className="flex max-w-sm gap-2">
          <CodeInput
            ref={field}
            autoFocus={!isOnPhone()}
            // Not disabled while busy: after a wrong code the focus must still be here.
            readOnly={busy}
            disabled={hasExpired}
            value={code}
            onChange={(digits) => void enrollment.typeCode(digits)}
          />
          {Boolean(navigator.clipboard?.readText) && (
            <Button size="touch" icon={ClipboardPaste} disabled={busy || hasExpired} onClick={() => void paste()}>
              {t('wklejKod')}
            </Button>
          )}
        </div>
      </Field>
      {hasExpired ? <Banner tone="warning">{t('bladWygaslo')}</Banner> : <MessageBanner message={message} />}
      <div className="flex flex-wrap gap-2">
        {hasExpired || message?.kind === 'wygaslo' ? (
          <Button variant="primary" busy={busy} onClick={() => enrollment.startAfresh()}>
            {t('nowyQr')}
          </Button>
        ) : (
          <Button
            variant="primary"
            busy={busy}
            disabled={code.length !== otpCodeLength}
            onClick={() => enrollment.submitCode()}
          >
            {t('confirmEnableBtn')}
          </Button>
        )}
        {cancelButton}
      </div>
    </>
  )
}
