// Finding the appointment that a command means.
import type { Stored } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/emails'
import type { Appointment, GlobalEvent } from '@/core/records/calendar'
import { translate } from '@/core/text'
import { formatRecentTerm } from '@/core/time/formatDates'
import { takenBy } from '@/core/time/takenTime'
import { refusedBooking } from '@/leads/meetings/calendarConflicts'
import { takenLabel } from '@/leads/meetings/takenTerms'
import type { Batch, Outcome } from './batch'

/** Whether this is the person himself, or the adviser for whom he is acting. */
export function isOwnCalendar({ user, actingAs }: Batch, owner: string | undefined): boolean {
  return [user.email, actingAs?.bossEmail].some((email) => email && toLowerTrimmed(email) === toLowerTrimmed(owner))
}

export function ownOpenEntries({ globalEvents, user }: Batch): Stored<GlobalEvent>[] {
  return globalEvents.filter((entry) => !entry.completed && toLowerTrimmed(entry.user) === toLowerTrimmed(user.email))
}

export function entryTitle(entry: GlobalEvent): string {
  return entry.title || entry.notes || translate('quickCapture.event')
}

/**
 * Refuses blocked hours to others, and asks before an hour is taken twice; nothing when the person is free. `ownId` is
 * the appointment being moved.
 */
export function obstacleTo(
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
