// Mails to candidates go out in the office's name and always say what becomes of their data.
import { limitTo, orderBy, type Stored, where } from '@/core/database/documents'
import { poprawnyEmail } from '@/core/contact/emails'
import { escapeHtml } from '@/core/texts/escapeHtml'
import { dataPath, jobOffersCollection, usersCollection } from '@/core/database/paths'
import { czyRolaMenadzera } from '@/core/people/roles'
import type { Kandydat, OfertaPracy } from '@/core/records/recruitment'
import type { UserProfile } from '@/core/records/user'
import { translateInto } from '@/core/texts/text'
import { dataPl } from '@/core/time/formatDates'
import type { Reader } from '../database/contract'
import type { RefusalStatus } from '../functions/frame/Refusal'
import { perDay } from '../functions/frame/throttle'
import { sendNow } from '../sendNow'
import type { Services } from '../services'
import { filledTemplate } from './templates'

/** Why a mail did not go out. Screens show it in brackets, unless it has a sentence of its own. */
export type MailFault = 'brak_oferty' | 'brak_emaila' | 'limit' | 'brak poczty' | 'serwer poczty' | 'przerwano'

const faultsByStatus: Partial<Record<RefusalStatus, MailFault>> = { 429: 'limit', 501: 'brak poczty' }

interface Letter {
  subject: string
  text: string
  /** The date and place that the template asks for. */
  termin?: string
  /** A link below the text. */
  link?: { address: string; label: string }
  /** Who gets the answers when the offer's author has left. */
  sender?: string
  offer?: Stored<OfertaPracy> | null
}

/** The offer that he answered, else the newest: it says in whose name the office recruits. */
export async function offerOf(
  documents: Reader,
  { orgId, stronaId }: Pick<Kandydat, 'orgId' | 'stronaId'>,
): Promise<Stored<OfertaPracy> | null> {
  const own = stronaId ? await documents.find<OfertaPracy>([jobOffersCollection, stronaId]) : null
  if (own?.orgId === orgId) return own
  const newest = [where('orgId', '==', orgId), orderBy('utworzono', 'desc'), limitTo(1)]
  return (await documents.list<OfertaPracy>([jobOffersCollection], newest))[0] ?? null
}

/** Null once it is on its way. */
export async function mailCandidate(
  services: Services,
  candidate: Kandydat,
  { subject, text, termin = '', link, sender, offer: given }: Letter,
): Promise<MailFault | null> {
  const { documents } = services
  const { orgId, email, imie, jezyk = 'pl' } = candidate
  if (!poprawnyEmail(email)) return 'brak_emaila'
  const offer = given ?? (await offerOf(documents, candidate))
  if (!offer) return 'brak_oferty'

  const blanks = {
    imie,
    termin,
    stanowisko: offer.stanowisko || offer.tytul,
    biuro: offer.nazwaBiura,
  }
  const paragraphs = filledTemplate(text, blanks).split(/\n{2,}/)
  const html = [
    ...paragraphs.map((paragraph) => `<p>${escapeHtml(paragraph).replaceAll('\n', '<br>')}</p>`),
    link && `<p><a href="${escapeHtml(link.address)}">${escapeHtml(link.label)}</a></p>`,
    `<p style="color:#64748b;font-size:12px">${escapeHtml(dataNotice(candidate, offer, jezyk))}</p>`,
  ]
  return sendNow<MailFault | null>(services, {
    message: {
      channel: 'email',
      from: offer.nazwaBiura || 'KELVO',
      to: email,
      replyTo: await whoGetsAnswers(documents, orgId, [offer.utworzyl, sender]),
      subject: filledTemplate(subject, blanks),
      html: `<div style="font:15px/1.5 sans-serif">\n${html.filter(Boolean).join('\n')}\n</div>`,
    },
    counts: [[['recruitment-mails', orgId], perDay('LIMIT_RECRUITMENT_MAILS_PER_DAY')]],
    left: () => null,
    unsure: () => 'przerwano',
    cannot: (_tx, { status }) => faultsByStatus[status] ?? 'serwer poczty',
  })
}

/** Somebody who works in the office now, whatever address the offer names. */
async function whoGetsAnswers(
  documents: Reader,
  orgId: string,
  wanted: (string | undefined)[],
): Promise<string | undefined> {
  const people = await documents.list<UserProfile>(dataPath(usersCollection), [where('orgId', '==', orgId)])
  const present = people.filter(({ isBlocked }) => !isBlocked)
  const asked = wanted.find((email) => email && present.some((person) => person.email === email))
  return asked ?? present.find(czyRolaMenadzera)?.email
}

function dataNotice({ usunacPo, zrodloWpisu }: Kandydat, offer: OfertaPracy, language: string): string {
  const values = { office: offer.nazwaBiura, contact: offer.kontaktRodo || offer.nazwaBiura, day: dataPl(usunacPo) }
  const source = zrodloWpisu === 'reczne' ? 'server.recruitment.dataFromOthers' : 'server.recruitment.dataFromForm'
  return [
    translateInto(language, 'server.recruitment.dataNotice', values),
    translateInto(language, source),
    translateInto(language, 'server.recruitment.dataRights', values),
  ].join(' ')
}
