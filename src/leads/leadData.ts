import { toHistoryArray } from '@/core/leadHistory'
import { leadPath } from '@/core/paths'
import { type HistoryEntry, type LeadFields, type LoadedLead, withLeadDefaults } from '@/core/records/lead'
import { nowIso } from '@/core/today'
import { arrayUnion, type Database, readDocument, updateDocument } from '@/platform/database'
import { updateLeadMeetings } from './updateLeadMeetings'

/** The lead with its history and documents, which the list's copies lack. Null when there is none. */
export async function fetchFullLead(db: Database, leadId: string): Promise<LoadedLead | null> {
  const lead = await readDocument<LeadFields>(db, leadPath(leadId))
  return lead && withLeadDefaults({ ...lead, history: toHistoryArray(lead.history) })
}

export async function appendLeadHistory(
  db: Database,
  leadId: string | null | undefined,
  entry: HistoryEntry,
): Promise<void> {
  if (leadId) await updateDocument(db, leadPath(leadId), { history: arrayUnion(entry) })
}

export async function setMeetingConfirmed(
  db: Database,
  leadId: string,
  meetingId: string,
  confirmed: boolean,
  actorEmail?: string | null,
  onDone?: (leadId: string) => unknown,
): Promise<void> {
  const mark = confirmed
    ? { confirmed, confirmedAt: nowIso(), confirmedBy: actorEmail || null }
    : { confirmed, confirmedAt: null, confirmedBy: null }
  await updateLeadMeetings(db, leadId, (meetings) => ({
    meetings: meetings.map((meeting) =>
      meeting.id === meetingId || meeting.meetingId === meetingId ? { ...meeting, ...mark } : meeting,
    ),
  }))
  onDone?.(leadId)
}
