// Finding the appointment that a command means.
import type { Stored } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/emails'
import type { GlobalEvent } from '@/core/records/calendar'
import { translate } from '@/core/text'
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

export function appointmentNotFound(): Outcome {
  return { line: translate('quickCapture.rescheduleNotFound') }
}
