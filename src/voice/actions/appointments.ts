// Finding the appointment that a command means.
import type { Stored } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { openMeetings } from '@/core/leads/leadMeetings'
import { isNameHeard, leadDisplayName, matchLeadsByName, nameTokens } from '@/core/leads/leadNames'
import type { Appointment, GlobalEvent } from '@/core/records/calendar'
import type { Lead, LeadMeeting } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import { formatRecentTerm } from '@/core/time/formatDates'
import { takenBy } from '@/core/time/takenTime'
import type { VoicePayload } from '@/core/ai/voiceCommands'
import { refusedBooking } from '@/leads/meetings/calendarConflicts'
import { takenLabel } from '@/leads/meetings/takenTerms'
import type { Batch, Outcome } from './batch'
import { ustalKlientaAkcji } from './ustalKlientaAkcji'

/** That of the adviser for whom an assistant is acting, and the person's own. */
export function ownCalendars({ user, ownerEmailForNewRecords }: Batch): string[] {
  return [ownerEmailForNewRecords('calendar'), user.email].map(toLowerTrimmed)
}

export function isOwnCalendar(batch: Batch, owner: string | undefined): boolean {
  return ownCalendars(batch).includes(toLowerTrimmed(owner))
}

/** The adviser's first, but for what he keeps to himself. */
export function ownOpenEntries(batch: Batch): Stored<GlobalEvent>[] {
  const [adviser, self] = ownCalendars(batch)
  const open = batch.globalEvents.filter(({ completed }) => !completed)
  const of = (person: string) => open.filter(({ user }) => toLowerTrimmed(user) === person)
  return adviser === self
    ? of(self)
    : [...of(adviser).filter(({ hideFromSecretariat }) => !hideFromSecretariat), ...of(self)]
}

/** An entry of the calendar, or a meeting on a client's card. */
export type Found = { lead: Lead; term: LeadMeeting } | { lead: null; term: Stored<GlobalEvent> }

export function foundTitle({ lead, term }: Found): string {
  return lead ? `${leadDisplayName(lead)} ${term.topic ?? ''}` : entryTitle(term)
}

export function meetingsOf(lead: Lead): Found[] {
  return openMeetings(lead).map((term) => ({ lead, term }))
}

export function ownAppointments(batch: Batch): Found[] {
  const meetings = batch.leads
    .flatMap(meetingsOf)
    .filter(({ lead, term }) => isOwnCalendar(batch, term.user || lead!.agentEmail))
  return [...meetings, ...ownOpenEntries(batch).map((term) => ({ lead: null, term }))]
}

/**
 * What a command may mean on the day that it names: the appointments of its client, or those with its title, since
 * "the dentist" arrives as a name too. Null when he was asked for the client and chose nobody.
 */
export async function appointmentsMeant(
  batch: Batch,
  payload: VoicePayload,
  tytul: string,
): Promise<{ candidates: Found[]; lead?: Lead } | null> {
  const { clientName = '', date } = payload
  const isOnDay = ({ term }: Found) => !date || term.date === date
  const own = ownAppointments(batch).filter(isOnDay)
  if (!clientName && !payload.__leadId) return { candidates: own }
  const isTitled = (found: Found) => !found.lead && !!clientName && isNameHeard(clientName, foundTitle(found))
  const titled = own.filter(isTitled)
  const isClient = !!payload.__leadId || matchLeadsByName(batch.leads, clientName).length > 0
  if (!isClient && titled.length > 0) return { candidates: titled }
  const lead = await ustalKlientaAkcji(batch, payload, { tytul })
  if (!lead) return null
  const meetings = meetingsOf(lead).filter(isOnDay)
  return { candidates: meetings.length > 0 ? meetings : titled, lead }
}

/**
 * What the words name goes before the rest, then the hour, and what is still to come before what was left open.
 * `isOnly`: nothing else was meant as much.
 */
export function likeliest(
  { utterance, today }: Batch,
  candidates: readonly Found[],
  { time = '' }: VoicePayload,
): { found?: Found; isOnly: boolean } {
  const ranked = candidates
    .map((found) => ({
      found,
      named: nameTokens(foundTitle(found)).filter((word) => isNameHeard(word, utterance)).length,
      onHour: Number(time !== '' && !!found.term.time?.startsWith(time.slice(0, 2))),
      date: found.term.date ?? '',
    }))
    .toSorted(
      (a, b) =>
        b.named - a.named ||
        b.onHour - a.onHour ||
        Number(b.date >= today) - Number(a.date >= today) ||
        a.date.localeCompare(b.date),
    )
  const [first, second] = ranked
  return { found: first?.found, isOnly: first?.named !== second?.named || first?.onHour !== second?.onHour }
}

export function entryTitle(entry: GlobalEvent): string {
  return entry.title || entry.notes || translate('quickCapture.event')
}

/**
 * Refuses blocked hours to others, and asks before an hour is taken twice; nothing when the person is free. `ownId` is
 * the appointment being moved.
 */
export function objectionTo(
  { takenTime, crmUsers, user }: Batch,
  owner: string,
  planned: Appointment & { date: string; time: string },
  tytul: string,
  { ownId, isConfirmed }: { ownId?: string; isConfirmed?: boolean } = {},
): Outcome | undefined {
  const line = refusedBooking(crmUsers, user.email, owner, planned)
  if (line) return { line }
  if (isConfirmed) return undefined
  const others = takenTime.filter(({ id }) => !ownId || id !== ownId)
  const taken = takenBy(others, owner, planned)
  const values = { termin: formatRecentTerm(planned), tytul }
  return taken && { question: translate('quickCapture.confirmOverlap', { ...values, co: takenLabel(taken) }) }
}

export function appointmentNotFound(): Outcome {
  return { line: translate('quickCapture.rescheduleNotFound') }
}
