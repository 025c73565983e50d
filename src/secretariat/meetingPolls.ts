// Several times are proposed, everybody says which suit him, and one becomes the meeting.
import type { Stored, Writer } from '@/core/database/documents'
import { newMailQueueItem, plainMailTemplate } from '@/core/email/mailQueueItem'
import { poprawnyEmail, toLowerTrimmed } from '@/core/contact/emails'
import { escapeHtml } from '@/core/texts/escapeHtml'
import { randomHexToken } from '@/core/database/ids'
import { DEFAULT_LANGUAGE } from '@/core/texts/languages'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { isAhead, meetingReminderMinutes } from '@/core/leads/leadMeetings'
import { kindOfTyped } from '@/core/leads/leadVocabulary'
import { dataPath, globalCalendarCollection, mailQueueCollection, officePollsCollection } from '@/core/database/paths'
import type { MailQueueItem } from '@/core/records/messages'
import type { MeetingPoll, PollAnswer, PollParticipant } from '@/core/records/office'
import { functionsBaseUrl, publicUrl } from '@/core/settings'
import { translate, translateInto, type Translate } from '@/core/texts/text'
import { termInWords } from '@/core/time/formatDates'
import { addMinutesToTime } from '@/core/time/timeOfDay'
import { nowIso } from '@/core/time/today'
import { UserError } from '@/core/texts/userError'
import { warsawTermIn } from '@/leads/contact/callRules'
import { changeMeetingsIn } from '@/leads/meetings/updateLeadMeetings'
import { addDocument, type Database, newDocumentId, runTransaction } from '@/platform/database'
import { loadTranslation } from '@/platform/language'
import type { Tone } from '@/ui/tones'
import { typedHtml } from './quickMail'
import { refuseWhatIsOver } from './requests'

const mostOptions = 4

/** Of the appointment that a poll makes with its client. */
export const pollMeetingId = (pollId: string) => `poll_${pollId}`

const pollPath = (id: string) => [officePollsCollection, id]

export const pollAnswerLabels: Record<PollAnswer, { label: () => string; tone: Tone }> = {
  yes: { label: () => translate('sek.secretariatService.pasuje'), tone: 'success' },
  maybe: { label: () => translate('sek.secretariatService.wOstatecznosci'), tone: 'warning' },
  no: { label: () => translate('sek.secretariatService.nieMoge'), tone: 'danger' },
}

export function pollAnswerLink(pollId: string, token: string): string {
  const address = `${functionsBaseUrl}/uzgodnijTermin?${new URLSearchParams({ p: pollId, u: token })}`
  return new URL(address, publicUrl).href
}

type Said = Pick<MeetingPoll, 'orgId' | 'ownerUid' | 'ownerEmail' | 'title'> & Required<Pick<MeetingPoll, 'language'>>
type MayBeSaid = Pick<MeetingPoll, 'ownerName' | 'place' | 'durationMin' | 'note' | 'leadId' | 'leadName'>
export interface NewMeetingPoll extends Said, Partial<MayBeSaid> {
  options: readonly { date: string; time: string }[]
  participants: readonly { name: string; email: string }[]
  actorEmail: string
  actorName?: string | null
}

function newParticipant({ name, email }: { name: string; email: string }): PollParticipant {
  const address = toLowerTrimmed(email)
  return {
    token: randomHexToken(),
    name: name.trim() || address.split('@')[0],
    email: address,
    votes: {},
    respondedAt: null,
  }
}

/** Nothing is sent yet. Gives the poll's id. */
export async function createMeetingPoll(db: Database, said: NewMeetingPoll): Promise<string> {
  const options = said.options
    .filter(({ date, time }) => date && time)
    .map(({ date, time }, index) => ({ id: `t${index + 1}`, date, time }))
  if (options.length < 2) throw new UserError(translate('sek.secretariatService.podajPrzynajmniejDwaTerminyDoWyboru'))
  options.forEach(refuseWhatIsOver)
  if (options.length > mostOptions) {
    throw new UserError(translate('sek.secretariatService.najwyzejCzteryTerminyPrzyDluzszejLiscie'))
  }
  const participants = said.participants.filter(({ email }) => email.trim()).map(newParticipant)
  if (participants.length === 0) {
    throw new UserError(translate('sek.secretariatService.dodajPrzynajmniejJednaOsobeDoZapytania'))
  }
  const wrong = participants.find(({ email }) => !poprawnyEmail(email))
  if (wrong) throw new UserError(translate('sek.secretariatService.sprawdzAdres', { adres: wrong.email }))
  const poll: MeetingPoll = {
    orgId: said.orgId,
    ownerUid: said.ownerUid,
    ownerEmail: toLowerTrimmed(said.ownerEmail),
    ownerName: said.ownerName ?? '',
    title: said.title.trim() || 'Spotkanie',
    place: (said.place ?? '').trim(),
    durationMin: said.durationMin || 60,
    language: said.language,
    note: (said.note ?? '').trim(),
    options,
    participants,
    leadId: said.leadId || null,
    leadName: said.leadName ?? '',
    status: 'open',
    chosenOptionId: null,
    confirmedAt: null,
    createdAt: nowIso(),
    createdBy: toLowerTrimmed(said.actorEmail),
    createdByName: said.actorName ?? '',
    invitesSentAt: null,
  }
  return addDocument(db, [officePollsCollection], poll)
}

interface OptionResult {
  id: string
  date: string
  time: string
  tak: number
  moze: number
  nie: number
  wszyscyMoga: boolean
}

export interface PollSummary {
  osob: number
  odpowiedzialo: number
  /** Everybody has answered. */
  komplet: boolean
  wyniki: OptionResult[]
  najlepszy: OptionResult | null
  /** It can be confirmed: everybody answered, and the best time suits them all. */
  gotowe: boolean
}

/** Only what is still to come can be chosen. */
export function summarizeMeetingPoll({
  options,
  participants,
}: Pick<MeetingPoll, 'options' | 'participants'>): PollSummary {
  const coming = options.filter(isComing)
  const wyniki = coming.map((option) => {
    const count = (answer: PollAnswer) => participants.filter(({ votes }) => votes?.[option.id] === answer).length
    const tak = count('yes')
    return {
      ...option,
      tak,
      moze: count('maybe'),
      nie: count('no'),
      wszyscyMoga: participants.length > 0 && tak === participants.length,
    }
  })
  const najlepszy = wyniki.toSorted((a, b) => b.tak - a.tak || a.nie - b.nie)[0] ?? null
  const odpowiedzialo = participants.filter(({ respondedAt }) => respondedAt).length
  const komplet = participants.length > 0 && odpowiedzialo === participants.length
  return {
    osob: participants.length,
    odpowiedzialo,
    komplet,
    wyniki,
    najlepszy,
    gotowe: komplet && najlepszy?.nie === 0,
  }
}

type Scenario = Extract<MailQueueItem['scenario'], `SECRETARIAT_POLL${string}`>

function queueMails(
  writer: Writer,
  poll: Stored<MeetingPoll>,
  { scenario, subject, actorEmail }: { scenario: Scenario; subject: string; actorEmail: string },
  bodyFor: (participant: PollParticipant) => string,
): void {
  for (const participant of poll.participants) {
    const mail = newMailQueueItem({
      sender: { uid: poll.ownerUid, email: poll.ownerEmail, name: poll.ownerName },
      to: participant.email,
      recipientName: participant.name,
      scenario,
      template: plainMailTemplate(subject, bodyFor(participant)),
      createdBy: actorEmail,
      leadId: poll.leadId,
      pollId: poll.id,
    })
    writer.create([mailQueueCollection, newDocumentId()], mail)
  }
}

type Known = Pick<Stored<MeetingPoll>, 'id' | 'language'>

/** Whoever of the office sends the mails. */
async function wordsOf({ language = DEFAULT_LANGUAGE }: Known): Promise<Translate> {
  await loadTranslation(language)
  return (key, values) => translateInto(language, `sek.ankieta.${key}`, values)
}

function placeAndLength({ place, durationMin }: MeetingPoll, t: Translate): string {
  const where = place && `<br/>${t('miejsce', { miejsce: escapeHtml(place) })}`
  return `${where}<br/>${t('czasTrwania', { min: Number(durationMin) })}`
}

const isComing = (option: { date: string; time: string }) => isAhead(option, warsawTermIn(0))

function invitationFor(poll: Stored<MeetingPoll>, { token }: PollParticipant, t: Translate): string {
  const times = poll.options
    .filter(isComing)
    .map((option) => `• ${termInWords(option, poll.language ?? DEFAULT_LANGUAGE)}`)
    .join('<br/>')
  const facts = { name: escapeHtml(poll.ownerName || poll.ownerEmail), title: `<b>${escapeHtml(poll.title)}</b>` }
  return [
    `${t('dzienDobry')}<br/><br/>${t('proponuje', facts)}`,
    placeAndLength(poll, t),
    poll.note && `<br/><br/>${typedHtml(poll.note)}`,
    `<br/><br/>${t('proponowaneTerminy')}<br/>${times}<br/><br/>`,
    `<a href="${escapeHtml(pollAnswerLink(poll.id, token))}">${t('kliknijIZaznacz')}</a>`,
    `<br/><br/>${t('bezLogowania')}`,
  ].join('')
}

/** All mails or none, and once. */
export async function sendPollInvitations(
  db: Database,
  known: Known,
  { actorEmail }: { actorEmail: string },
): Promise<void> {
  const { id } = known
  const t = await wordsOf(known)
  await runTransaction(db, async (tx) => {
    const poll = await tx.read<MeetingPoll>(pollPath(id))
    if (poll.status !== 'open' || poll.invitesSentAt) return
    if (!poll.options.some(isComing)) refuseWhatIsOver(poll.options[0])
    const subject = t('tematZaproszenia', { title: poll.title })
    queueMails(tx, poll, { scenario: 'SECRETARIAT_POLL', subject, actorEmail }, (one) => invitationFor(poll, one, t))
    tx.update(pollPath(id), { invitesSentAt: nowIso() })
  })
}

/** The meeting, the poll's end and everybody's mail come together. */
export async function confirmPollOption(
  db: Database,
  known: Known,
  optionId: string,
  { actorEmail }: { actorEmail: string },
): Promise<void> {
  const { id } = known
  const t = await wordsOf(known)
  await runTransaction(db, async (tx) => {
    const poll = await tx.read<MeetingPoll>(pollPath(id))
    const option = poll.options.find((one) => one.id === optionId)
    if (!option) throw new UserError(translate('sek.secretariatService.nieMaTakiegoTerminu'))
    if (poll.status === 'confirmed')
      throw new UserError(translate('sek.secretariatService.tenTerminJestJuzPotwierdzony'))
    if (poll.status !== 'open') throw new UserError(translate('sek.secretariatService.zapytanieOdwolano'))

    refuseWhatIsOver(option)
    const { date, time } = option
    const { title, place, leadId, ownerEmail: user } = poll
    const names = poll.participants.map(({ name }) => name).join(', ')
    const notes = `Uzgodnione z: ${names}${place && `\nMiejsce: ${place}`}`
    const endTime = addMinutesToTime(time, poll.durationMin)
    const meeting = { date, time, endTime, topic: title, user, notes, completed: false, createdAt: nowIso() }
    if (leadId) {
      const text = `📅 TERMIN UZGODNIONY z uczestnikami: ${date} ${time} — ${title}${names && `\nUczestnicy: ${names}`}`
      await changeMeetingsIn(tx, leadId, (meetings) => ({
        meetings: [
          ...meetings,
          {
            ...meeting,
            id: pollMeetingId(id),
            kind: kindOfTyped(title),
            reminderMinutes: meetingReminderMinutes,
            confirmed: true,
            confirmedBy: actorEmail,
          },
        ],
        historyEntry: makeHistoryEntry('system', text, actorEmail),
      }))
    } else {
      tx.create(dataPath(globalCalendarCollection, newDocumentId()), {
        ...meeting,
        orgId: poll.orgId || 'individual',
        createdBy: actorEmail,
        isGlobalEvent: true,
        seriesId: null,
        reminderMinutes: 0,
        reminderMinutes2: 0,
        reminderNote2: '',
        color: null,
      })
    }
    tx.update(pollPath(id), {
      status: 'confirmed',
      chosenOptionId: optionId,
      confirmedAt: nowIso(),
      confirmedBy: actorEmail,
    })

    const when = termInWords(option, poll.language ?? DEFAULT_LANGUAGE)
    const body = [
      `${t('dzienDobry')}<br/><br/>${t('ustalony', { title: `<b>${escapeHtml(title)}</b>` })}<br/><br/><b>${when}</b>`,
      placeAndLength(poll, t),
      `<br/><br/>${t('uczestnicy', { osoby: escapeHtml(names) })}<br/><br/>${t('doZobaczenia')}`,
    ].join('')
    const subject = t('tematPotwierdzenia', { title, termin: when })
    queueMails(tx, poll, { scenario: 'SECRETARIAT_POLL_DONE', subject, actorEmail }, () => body)
  })
}

export async function cancelMeetingPoll(db: Database, pollId: string, actorEmail: string): Promise<void> {
  await runTransaction(db, async (tx) => {
    await tx.read(pollPath(pollId))
    tx.update(pollPath(pollId), { status: 'cancelled', cancelledAt: nowIso(), cancelledBy: actorEmail })
  })
}

export async function deleteMeetingPoll(db: Database, { id }: Pick<Stored<MeetingPoll>, 'id'>): Promise<void> {
  await runTransaction(db, async (tx) => {
    const poll = await tx.find<MeetingPoll>(pollPath(id))
    if (poll?.invitesSentAt) throw new UserError(translate('sek.secretariatService.zapytanieJuzPoszloDoLudziMozesz'))
    if (poll) tx.delete(pollPath(id))
  })
}
