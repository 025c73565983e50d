/*
 * Shows on a client's card whether he agreed to be contacted, and what became of a request for a
 * review. The standing answer picks one of three views: consent with its date and the request's
 * state, refusal with its date, or the question to put to him. The buttons save a new answer
 * through saveContactConsent, and the view follows when the lead comes back changed. Asking for
 * the review itself is left to the parent.
 */
import { Star } from 'lucide-react'
import { hasContactConsent, hasRefusedContact, mayWriteTo, standingAnswer } from '@/core/leads/consents'
import { reviewAskedRecently } from '@/core/leads/reviews'
import type { Lead } from '@/core/records/lead'
import type { OfficeAuthor } from '@/core/records/user'
import { dataPl } from '@/core/time/formatDates'
import type { SetToast } from '@/ui/toastMessage'
import { saveContactConsent } from '@/leads/gdpr/contactConsent'
import { opensUnfolded } from '@/leads/card/opensUnfolded'
import { db } from '@/platform/database'
import { Button } from '@/ui/Button'
import { Section } from '@/ui/Section'
import { useQuotes, useText } from '@/ui/useText'
import { reviewChannelLabel } from './sendReviewRequest'

interface Props {
  lead: Lead
  user: OfficeAuthor
  onPoprosOOpinie: (lead: Lead) => void
  setAiToast: SetToast
}

/** On the client's card: whether he may be written to, and what became of the request for a review. */
export function ReviewCardSection({ lead, user, onPoprosOOpinie, setAiToast }: Props) {
  const { t } = useText('sek.OpinieGoogle')
  const { t: text } = useText()
  const quoted = useQuotes()
  // One date serves both views, because consent and refusal are the same standing answer with a
  // different outcome.
  const data = dataPl(standingAnswer(lead)?.data)

  // Used for agreeing, refusing and withdrawing alike; withdrawing consent is recorded as a
  // refusal. Nothing is kept in local state, so after a failed save the card goes on showing the
  // earlier answer.
  async function record(zgoda: boolean) {
    try {
      await saveContactConsent({ db, lead, zgoda, user, userOrgId: user.orgId })
      const message = t(zgoda ? 'zapisanoZgodeKlientaNaKontakt' : 'zapisanoKlientNieZgodzilSieNa')
      setAiToast({ type: 'success', message })
    } catch (error) {
      // The details go to the console only; the toast says no more than that the answer was not
      // saved.
      console.warn('[zgoda]', error)
      setAiToast({ type: 'error', message: t('nieUdaloSieZapisacZgody') })
    }
  }

  // Shared by two views: the client who has not been asked yet, and the one who refused and has
  // changed his mind.
  const agree = (
    <Button size="sm" onClick={() => record(true)}>
      {t('zgodzilSie')}
    </Button>
  )
  // Consent is tested first, then refusal, and what is left is a client with no answer. The button
  // for a review needs more than consent: mayWriteTo must allow the "review" purpose and no
  // request may have been made recently.
  return (
    <Section title={t('opiniaGoogle')} icon={Star} defaultOpen={opensUnfolded()}>
      <div className="flex flex-col items-start gap-2 text-sm">
        {hasContactConsent(lead) ? (
          <>
            <p className="flex flex-wrap items-center gap-2">
              {t('zgodaNaKontaktData', { data })}
              <Button size="sm" variant="ghost" onClick={() => record(false)}>
                {t('cofnij')}
              </Button>
            </p>
            <Request lead={lead} />
            {mayWriteTo(lead, 'review') && !reviewAskedRecently(lead) && (
              <Button size="sm" onClick={() => onPoprosOOpinie(lead)}>
                {t('poprosOOpinie')}
              </Button>
            )}
          </>
        ) : hasRefusedContact(lead) ? (
          <p className="flex flex-wrap items-center gap-2">
            {t('brakZgodyNaKontaktData', { data })} {agree}
          </p>
        ) : (
          <>
            <p className="text-muted">
              {t('zapytajKlientaPrzyNajblizszejRozmowie')} {quoted(text('sek.opinieGoogle.zgodaPytanie'))}
            </p>
            <div className="flex flex-wrap gap-2">
              {agree}
              <Button size="sm" onClick={() => record(false)}>
                {t('nieZgodzilSie')}
              </Button>
            </div>
          </>
        )}
      </div>
    </Section>
  )
}

/**
 * The state of the request for a client who has given consent: sent, skipped or nothing yet. A
 * lead without any request gives an empty object and draws nothing.
 */
function Request({ lead }: { lead: Lead }) {
  const { t } = useText('sek.OpinieGoogle')
  const { wyslano, pominieto, klik, kanal } = lead.prosbaOpinia ?? {}
  // A sent request takes precedence over a skipped one. The note on skipping shows only while
  // reviewAskedRecently holds, which is also what hides the button in the section above; once it
  // no longer holds, the note goes.
  if (!wyslano) {
    return pominieto && reviewAskedRecently(lead) ? (
      <p className="text-muted">
        {t('prosbePominieto')} {dataPl(pominieto)}.
      </p>
    ) : null
  }
  // The click is the last thing known here. Whether a review was really written is not, which is
  // why the caption sends the agent elsewhere to look.
  return (
    <div>
      <p>
        {t('prosbaWyslanaKiedyJak', { data: dataPl(wyslano), kanal: reviewChannelLabel(kanal) })}
        {klik ? (
          <strong className="text-success-text"> {t('klientKliknalLinkData', { data: dataPl(klik) })}</strong>
        ) : (
          t('klientJeszczeNieKliknal')
        )}
      </p>
      <p className="caption">{t('czyWystawilOpinieZobaczyszWSwojej')}</p>
    </div>
  )
}
