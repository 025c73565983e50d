/*
 * The window in which an agent asks one client for a Google review. The server sends the request
 * by a channel of its choice, or the agent sends the text from his own phone; both begin with
 * sendReviewRequest. The result decides what is shown: null keeps the offer open, "brak_kanalu"
 * leaves only the agent's phone, and a channel shows the confirmation. For the phone, a second
 * state follows how far the text has got and may still change after the confirmation appears.
 */
import { Send, Smartphone, Star } from 'lucide-react'
import { useState } from 'react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import { fillReviewSms } from '@/core/leads/reviews'
import { isGoogleReviewUrl } from '@/core/texts/links'
import type { Lead } from '@/core/records/lead'
import type { SessionUser } from '@/core/records/user'
import { hasMail, hasSms } from '@/core/settings'
import type { SetToast } from '@/ui/toastMessage'
import { type PhoneAnswer, wyslijSmsPrzezPilota } from '@/leads/contact/phoneRemote'
import { mayReplaceWaitingSms } from '@/leads/contact/sms'
import { db } from '@/platform/database'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Dialog } from '@/ui/Dialog'
import { useQuotes, useText } from '@/ui/useText'
import { type ReviewChannel, reviewChannelLabel, reviewRefusalText, sendReviewRequest } from './sendReviewRequest'

interface Props {
  lead: Lead
  user: SessionUser
  onClose: () => void
  onWyslano: (leadId: string, channel: ReviewChannel) => void
  /**
   * Optional: without it the warning about a missing link has no button.
   */
  onOtworzUstawienia?: () => void
  requestConfirm: RequestConfirm
  setAiToast: SetToast
}

/** What became of a text that the agent sends himself. "asked": his phone was told of it and has not answered. */
type OnPhone = PhoneAnswer | 'asked' | 'opened'

/**
 * Keyed by the whole type, so a new state of the phone does not compile until it has a text.
 */
const onPhoneKeys: Record<OnPhone, string> = {
  opened: 'sek.OpinieGoogle.otworzylismyAplikacjeSmsWTwoimTelefonie',
  asked: 'sek.PilotKontakt.przekazuje',
  taken: 'sek.PilotKontakt.smsPrzekazany',
  waiting: 'sek.PilotKontakt.smsCzeka',
}

/** Topping up helps only where an SMS can leave. */
function noChannelKey(): string {
  // The order matters: a server without SMS is reported first, then one without mail, and only
  // with both in place is a lack of funds given as the reason.
  if (!hasSms) return 'serwerBezSms'
  return hasMail ? 'nieMoglismyWyslacProsbyBrakSrodkow' : 'serwerBezPoczty'
}

export function ReviewRequestModal({ lead, user, onClose, onWyslano, onOtworzUstawienia, ...deps }: Props) {
  const { requestConfirm, setAiToast } = deps
  const { t } = useText('sek.OpinieGoogle')
  const { t: text } = useText()
  const quoted = useQuotes()
  // The channel that was used doubles as the sign of success; ordinary refusals leave it null, so
  // the agent can try again.
  const [result, setResult] = useState<ReviewChannel | 'brak_kanalu' | null>(null)
  // Starts as "opened", which therefore stands when the text did not go by the remote and no
  // answer from the phone came.
  const [onPhone, setOnPhone] = useState<OnPhone>('opened')
  const [isBusy, setIsBusy] = useState(false)
  // A lead with no agent counts as the user's own.
  const isAnothers = Boolean(lead.agentUid) && lead.agentUid !== user.uid
  // The link can be checked only in the user's own profile. For another agent's client it is taken
  // as present and the decision is left to the server; the preview of the text is hidden for the
  // same reason.
  const hasLink = isAnothers || isGoogleReviewUrl(user.googleReviewUrl)
  // One digit is enough, since this only decides whether the phone button is worth showing.
  const hasPhone = /\d/.test(lead.phone ?? '')

  /** The window may be closed by then. */
  function notePhone(answer: PhoneAnswer) {
    setOnPhone(answer)
    // Only waiting gets a toast, because it is the one answer after which the text has not reached
    // the phone.
    if (answer === 'waiting') setAiToast({ type: 'warning', message: text(onPhoneKeys.waiting) })
  }

  // Both ways share the busy flag, so neither button can start a second request while one is under
  // way. The finally clears it on the early returns too.
  async function ask(tryb: 'wyslij' | 'telefon') {
    setIsBusy(true)
    try {
      // Asked before the server is called, so an agent who would keep the SMS already waiting does
      // not have a new request recorded for this client.
      if (tryb === 'telefon' && !(await mayReplaceWaitingSms({ user, requestConfirm }))) return
      const answer = await sendReviewRequest(lead.id, tryb)
      // An answer that is ok but names no channel is treated as a refusal, since there would be
      // nothing to show or report.
      if (!answer.ok || !answer.kanal) {
        // A missing channel changes the window only when the server was to send, because the phone
        // is then still open as another way. Every other refusal is a toast, and the offer stays.
        if (answer.powod === 'brak_kanalu' && tryb === 'wyslij') setResult('brak_kanalu')
        else setAiToast({ type: 'error', message: reviewRefusalText(answer) })
        return
      }
      if (tryb === 'telefon') {
        // The number from the server's answer comes first, the one on the lead fills in when it is
        // empty; the text is the server's.
        const sms = { numer: answer.telefon || lead.phone, tekst: answer.tekst, leadId: lead.id }
        const way = await wyslijSmsPrzezPilota({ db, user, ...sms, onPhone: notePhone })
        if (way === 'pilot') setOnPhone('asked')
      }
      // Reached only after the phone has been handed its text, so a failure there ends in the
      // catch and the parent is not told that the request was sent.
      setResult(answer.kanal)
      onWyslano(lead.id, answer.kanal)
    } catch {
      setAiToast({ type: 'error', message: t('brakPolaczeniaZSerweremSprobujZa') })
    } finally {
      setIsBusy(false)
    }
  }

  // Gives false for a client without a number, which React draws as nothing. The second use passes
  // no isOff, because the "brak_kanalu" view is reached only through the main button, which is
  // disabled without a link.
  const byPhone = (label: string, isOff = false) =>
    hasPhone && (
      <Button block icon={Smartphone} disabled={isOff || isBusy} onClick={() => ask('telefon')}>
        {label}
      </Button>
    )
  return (
    <Dialog
      size="sm"
      icon={Star}
      title={t('prosbaOOpinieGoogle')}
      subtitle={`${t('klient')} ${lead.name || lead.fullName || t('bezNazwy')}`}
      onClose={onClose}
    >
      {result === null && (
        <>
          {!hasLink && (
            <Banner
              tone="warning"
              action={
                onOtworzUstawienia && (
                  <Button size="sm" onClick={onOtworzUstawienia}>
                    {t('przejdzDoUstawien')}
                  </Button>
                )
              }
            >
              {t('nieMaszJeszczeLinkuDoSwoich')}
            </Banner>
          )}
          {!isAnothers && (
            <div className="rounded-lg bg-fill p-3 text-sm">
              <p className="caption mb-1">{t('trescSmsA')}</p>
              <p className="wrap-anywhere">
                {quoted(fillReviewSms(user.smsTemplateOpinia, user.name || user.smsSenderName))}
              </p>
            </div>
          )}
          {hasSms && <p className="text-sm text-muted">{t('najpierwProbujemySmsEmZTwojego')}</p>}
          <Button block variant="primary" icon={Send} disabled={!hasLink || isBusy} onClick={() => ask('wyslij')}>
            {t('wyslijProsbe')}
          </Button>
          {byPhone(t('woleWyslacZeSwojegoTelefonu'), !hasLink)}
          <p className="caption">{t('prosimyKazdegoKlientaTakSamoI')}</p>
        </>
      )}
      {result === 'brak_kanalu' && (
        <>
          <Banner tone="warning">{t(noChannelKey())}</Banner>
          {byPhone(t('wyslijZeSwojegoTelefonu'))}
        </>
      )}
      {result && result !== 'brak_kanalu' && (
        <Banner tone={result === 'telefon' && onPhone === 'waiting' ? 'warning' : 'success'}>
          {result === 'telefon'
            ? text(onPhoneKeys[onPhone])
            : t('prosbaWyslanaGdyKlientKliknieLink', { p0: reviewChannelLabel(result) })}
          {result === 'email' && hasSms && ` ${t('naSaldzieSmsZabrakloSrodkowAlbo')}`}
        </Banner>
      )}
    </Dialog>
  )
}
