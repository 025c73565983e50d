// Finding the appointment that a command means.
import type { Stored } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/emails'
import { isNameHeard, nameTokens } from '@/core/leads/leadNames'
import type { Appointment, GlobalEvent } from '@/core/records/calendar'
import { translate } from '@/core/text'
import { formatRecentTerm } from '@/core/time/formatDates'
import { takenBy } from '@/core/time/takenTime'
import { refusedBooking } from '@/leads/meetings/calendarConflicts'
import { takenLabel } from '@/leads/meetings/takenTerms'
import type { Batch, Outcome } from './batch'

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

/** What the words name goes before the rest, and what is still to come before what was left open. */
export function likeliest<Item extends Appointment>(
  { utterance, today }: Batch,
  items: readonly Item[],
  titleOf: (item: Item) => string | undefined,
): Item | undefined {
  const heard = (item: Item) => nameTokens(titleOf(item)).filter((word) => isNameHeard(word, utterance)).length
  const ahead = ({ date = '' }: Item) => Number(date >= today)
  return items.toSorted((a, b) => heard(b) - heard(a) || ahead(b) - ahead(a))[0]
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
