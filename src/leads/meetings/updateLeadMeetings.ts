import type { Transaction } from '@/core/database/documents'
import { toHistoryArray } from '@/core/leads/leadHistory'
import { isPutAhead } from '@/core/leads/leadMeetings'
import { leadPath } from '@/core/database/paths'
import type { HistoryEntry, Lead, LeadFields, LeadMeeting } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import { UserError } from '@/core/texts/userError'
import { arrayUnion, type Database, runTransaction } from '@/platform/database'

export interface MeetingsChange {
  /** The whole new list. */
  meetings: LeadMeeting[]
  historyEntry?: HistoryEntry | null
  /** Further fields to set in the same write. */
  extra?: LeadFields
}

/** The client has agreed to a day and an hour: at another one the meeting has to be confirmed again. */
function confirmedAnew(meeting: LeadMeeting, before: LeadMeeting): LeadMeeting {
  const isMoved = before.date !== meeting.date || (before.time ?? '') !== (meeting.time ?? '')
  const isSettled = meeting.confirmed || meeting.confirmedAt
  return isSettled && isMoved ? { ...meeting, confirmed: false, confirmedAt: null, confirmedBy: null } : meeting
}

/** What was finished and gets a coming term is to be done again. */
function openAgain(meeting: LeadMeeting, before: LeadMeeting): LeadMeeting {
  if (!before.completed || !meeting.completed || !isPutAhead(meeting, before)) return meeting
  const { resolvedAt: _, ...open } = meeting
  return { ...open, completed: false }
}

/** What it was planned as says nothing about a new topic. */
function ofItsTopic(meeting: LeadMeeting, before: LeadMeeting): LeadMeeting {
  return before.topic === meeting.topic ? meeting : { ...meeting, kind: '' }
}

/** As a part of a larger transaction. */
export async function changeMeetingsIn<Change extends MeetingsChange>(
  tx: Transaction,
  leadId: string,
  change: (meetings: LeadMeeting[], lead: Lead) => Change,
): Promise<Change> {
  const lead = await tx.find<LeadFields>(leadPath(leadId))
  if (!lead) throw new UserError(translate('sek.updateLeadMeetings.nieZnalezionoKlienta'))
  const result = change(lead.meetings ?? [], lead)
  const stored = new Map(lead.meetings?.map((meeting) => [meeting.id, meeting]))
  tx.update(leadPath(leadId), {
    meetings: result.meetings.map((meeting) => {
      const before = stored.get(meeting.id)
      return before ? openAgain(ofItsTopic(confirmedAnew(meeting, before), before), before) : meeting
    }),
    ...(result.historyEntry && { history: withEntry(lead.history, result.historyEntry) }),
    ...result.extra,
  })
  return result
}

/** Only added, since whoever just plans appointments reads the history without its texts. Old records hold no list. */
function withEntry(history: unknown, entry: HistoryEntry): unknown {
  return Array.isArray(history ?? []) ? arrayUnion(entry) : [...toHistoryArray(history), entry]
}

/**
 * The only way to change a lead's stored meetings: the copy on screen may be stale, or masked for a manager.
 * `change` runs again when somebody else wrote first, so it must only build its result.
 */
export function updateLeadMeetings<Change extends MeetingsChange>(
  db: Database,
  leadId: string,
  change: (meetings: LeadMeeting[], lead: Lead) => Change,
): Promise<Change> {
  return runTransaction(db, (tx) => changeMeetingsIn(tx, leadId, change))
}
