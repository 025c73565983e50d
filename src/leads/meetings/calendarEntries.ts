// General calendar entries, and what they share with a lead's meetings.
import type { Path } from '@/core/database/documents'
import { dataPath, globalCalendarCollection } from '@/core/paths'
import type { GlobalEvent } from '@/core/records/calendar'
import type { LeadMeeting } from '@/core/records/lead'
import { officeIdOf } from '@/core/people/roles'
import { translate } from '@/core/text'
import { nowIso } from '@/core/time/today'
import { UserError } from '@/core/userError'
import { type Database, newDocumentId, runBatch } from '@/platform/database'
import { updateLeadMeetings } from './updateLeadMeetings'

export const ownTaskTopic = 'Zadanie własne'
export const defaultStartTime = '10:00'

export function calendarEntryPath(entryId: string): Path {
  return dataPath(globalCalendarCollection, entryId)
}

/** All of them are stored, or none: sending a failed series again doubles nothing. */
export function addCalendarEntries(
  db: Database,
  author: { email: string; orgId: string },
  entries: readonly GlobalEvent[],
): Promise<void> {
  const origin = { createdBy: author.email, createdAt: nowIso(), orgId: officeIdOf(author) }
  return runBatch(db, (batch) => {
    for (const entry of entries) {
      batch.create(calendarEntryPath(newDocumentId()), { ...entry, ...origin, completed: false, isGlobalEvent: true })
    }
  })
}

export async function changeLeadMeeting(
  db: Database,
  leadId: string,
  meetingId: string,
  changes: Partial<LeadMeeting>,
): Promise<void> {
  const isMeant = (meeting: LeadMeeting) => meeting.id === meetingId || meeting.meetingId === meetingId
  await updateLeadMeetings(db, leadId, (meetings) => {
    if (!meetings.some(isMeant)) throw new UserError(translate('sek.akcjeNotatekISpotkan.terminUsuniety'))
    return { meetings: meetings.map((meeting) => (isMeant(meeting) ? { ...meeting, ...changes } : meeting)) }
  })
}
