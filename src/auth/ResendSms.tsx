/*
 * Offers two ways to get another activation code: a plain resend, held back by a countdown after a
 * success, and an editor for correcting the number. Both end in send, which checks a new number,
 * calls the server function and reports by toast. The editedPhone state chooses between the two
 * views.
 */
import { useState } from 'react'
import { cleanPhone, phoneDigits, shortestPhone } from '@/core/contact/phoneNumbers'
import type { SetToast } from '@/ui/toastMessage'
import { callFunction } from '@/platform/callFunction'
import { Button } from '@/ui/Button'
import { TextInput } from '@/ui/TextInput'
import { useBusy } from '@/ui/useBusy'
import { useCountdown } from '@/ui/useCountdown'
import { useText } from '@/ui/useText'
import { unsentCodeKey } from './unsentNotice'

const pauseSeconds = 45

/** Sends the activation code again, to the same number or a corrected one. */
export function ResendSms({ phone, setAiToast }: { phone: string; setAiToast: SetToast }) {
  const { t } = useText()
  // Null shows the two buttons; a string, even an empty one, opens the editor. Cancelling
  // therefore sets null and not an empty text.
  const [editedPhone, setEditedPhone] = useState<string | null>(null)
  const [secondsLeft, startCountdown] = useCountdown()
  const [sending, run] = useBusy()

  async function send(newPhone?: string) {
    // Compared with undefined rather than tested for truth, so an emptied field goes through the
    // length check instead of passing for a resend to the old number.
    if (newPhone !== undefined && phoneDigits(newPhone).length < shortestPhone) {
      return setAiToast({ type: 'error', message: t('app.smsResendInvalidPhone') })
    }
    // A call that rejects becomes null and joins the refused answers in the next line, where the
    // server's own text is preferred to the general one. Either way the editor stays open and no
    // countdown starts.
    const result = await callFunction('resendActivationSms', { newPhone }).catch(() => null)
    if (!result?.ok) return setAiToast({ type: 'error', message: result?.answer.error || t('app.smsResendError') })

    // Asked after the call has succeeded. A key makes the toast a warning, yet the rest still
    // runs: the editor closes and the pause begins.
    const unsent = unsentCodeKey()
    setAiToast({ type: unsent ? 'warning' : 'success', message: t(unsent ?? 'app.smsResendSuccess') })
    setEditedPhone(null)
    startCountdown(pauseSeconds)
    // Nothing here changes the phone prop, so a corrected number makes the page start anew, while
    // a plain resend leaves it in place.
    if (newPhone) location.reload()
  }

  // Shared by the Enter key and the button, so both clean the number in the same way before send
  // checks it.
  const sendToEdited = () => void run(() => send(cleanPhone(editedPhone ?? '')))

  return (
    <section className="mt-2 flex flex-col gap-2 border-t pt-4">
      <h2 className="text-sm font-medium text-soft">{t('sek.SmsVerificationScreen.nieDostalesSms')}</h2>
      {editedPhone === null ? (
        <div className="flex flex-wrap gap-2 *:grow">
          <Button size="lg" className="num" busy={sending} disabled={secondsLeft > 0} onClick={() => void run(send)}>
            {t('app.smsResendBtn')}
            {secondsLeft > 0 && ` (${secondsLeft}s)`}
          </Button>
          <Button size="lg" onClick={() => setEditedPhone(phone)}>
            {t('app.smsFixPhoneBtn')}
          </Button>
        </div>
      ) : (
        <>
          <TextInput
            type="tel"
            autoComplete="tel"
            autoFocus
            aria-label={t('sek.SmsVerificationScreen.numerTelefonu')}
            placeholder="600 000 000"
            value={editedPhone}
            onChange={setEditedPhone}
            onEnter={sendToEdited}
          />
          <div className="flex justify-end gap-2">
            <Button size="lg" variant="ghost" disabled={sending} onClick={() => setEditedPhone(null)}>
              {t('common.cancel')}
            </Button>
            <Button size="lg" busy={sending} onClick={sendToEdited}>
              {t('app.smsSendToNewPhoneBtn')}
            </Button>
          </div>
        </>
      )}
    </section>
  )
}
