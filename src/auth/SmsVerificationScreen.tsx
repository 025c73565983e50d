/*
 * Holds a person at the code from the text message until the account is activated. The form passes
 * the typed code to activate, which answers with a refusal text or null; confirm turns that into a
 * toast and, on success, reloads the page. Getting another code is left to ResendSms below the
 * form, and the button under the card hands control to onLogout.
 */
import { MessageSquareText } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { callFunction } from '@/platform/callFunction'
import { Button } from '@/ui/Button'
import { GateCard } from '@/ui/GateCard'
import { IconTile } from '@/ui/IconTile'
import { useBusy } from '@/ui/useBusy'
import { useText } from '@/ui/useText'
import { otpCodeLength } from './authCodes'
import { CodeInput } from './CodeInput'
import { ResendSms } from './ResendSms'
import { unsentCodeKey } from './unsentNotice'

/**
 * Answers with a text of their own. Any other refused status, a 500 for example, falls back to the
 * session error in activate.
 */
const refusalKeys: Record<number, string> = {
  400: 'app.toastActivationError',
  429: 'sek.SmsVerificationScreen.zaDuzoProb',
}

/** Gives why the account is not active, or null when it now is. */
async function activate(code: string): Promise<string | null> {
  // A code of the wrong length is refused here without calling the server, so it costs no request.
  if (code.length !== otpCodeLength) return translate('app.toastSmsCodeInvalid')
  // Null stands for a call that rejected and gives the network text; an answer that did arrive is
  // judged by its status instead.
  const result = await callFunction('activateAccount', { code }).catch(() => null)
  if (!result) return translate('errors.network')
  return result.ok ? null : translate(refusalKeys[result.status] ?? 'app.toastSessionError')
}

interface Props {
  user: { phone?: string | null }
  setAiToast: SetToast
  onLogout: () => unknown
}

export function SmsVerificationScreen({ user, setAiToast, onLogout }: Props) {
  const { t } = useText('sek.SmsVerificationScreen')
  // The first translator takes short keys of this screen's section; this one takes full keys, such
  // as the one from unsentCodeKey.
  const { t: text } = useText()
  const unsent = unsentCodeKey()
  const [code, setCode] = useState('')
  const [confirming, run] = useBusy()

  async function confirm() {
    const refusal = await activate(code)
    // A refusal leaves the code in the field, so a single wrong digit can be corrected without
    // typing it all again.
    if (refusal) return setAiToast({ type: 'error', message: refusal })
    setAiToast({ type: 'success', message: translate('app.toastActivated') })
    // No state here says that the account is active; leaving this screen depends on the page
    // loading anew.
    location.reload()
  }

  function handleSubmit(event: FormEvent) {
    event.preventDefault()
    void run(confirm)
  }

  return (
    <GateCard
      mark={<IconTile icon={MessageSquareText} tone="accent" large />}
      title={`${t('weryfikacja')} SMS`}
      text={
        unsent ? (
          text(unsent)
        ) : (
          <>
            {t('wyslalismyKodNaNumer')} <b className="num whitespace-nowrap text-text">{user.phone}</b>
          </>
        )
      }
      below={
        <Button variant="ghost" onClick={() => onLogout()}>
          {t('wrocDoLogowania')}
        </Button>
      }
    >
      <form onSubmit={handleSubmit} className="flex flex-col gap-3">
        <CodeInput autoFocus aria-label={t('kodZSms')} placeholder="000 000" value={code} onChange={setCode} />
        <Button type="submit" variant="primary" size="touch" block busy={confirming}>
          {t('zatwierdzIWejdz')}
        </Button>
      </form>
      <ResendSms phone={user.phone ?? ''} setAiToast={setAiToast} />
    </GateCard>
  )
}
