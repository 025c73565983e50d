import { meetingTimestamp } from '@/core/leads/leadMeetings'
import { mentions, toHistoryArray } from '@/core/leads/leadHistory'
import type { HistoryEntry, Lead, LeadMeeting } from '@/core/records/lead'
import { koniecDnia, odczytajCzasMs, parsujDate } from '@/core/time/readTimes'

export interface SpotkaniaWOkresie {
  odbyte: boolean
  nieodbyte: boolean
}

export const slowaSpotkaniaNieodbytego: readonly string[] = [
  'anulowano',
  'nieudaną próbę',
  'odwołał',
  'nie przyszedł',
  'usunięto zadanie z kalendarza',
]
const heldPhrases: readonly string[] = ['odbyto spotkanie', 'po spotkaniu']
const doneMeeting: readonly string[] = ['zrealizowano']

function tellsOfHeld(entry: HistoryEntry): boolean {
  return mentions(entry, heldPhrases) || (entry.type === 'meeting' && mentions(entry, doneMeeting))
}

/** Calls and tasks share the lead's calendar with its meetings. */
export function isFaceToFace({ topic }: Pick<LeadMeeting, 'topic'>): boolean {
  return /spotkanie/i.test(topic ?? '')
}

/** Until when one can still hold it: a meeting without a time of day may take place all day. */
function latestStart(meeting: LeadMeeting): number {
  return meeting.time?.trim() ? meetingTimestamp(meeting) : (koniecDnia(meeting.date) ?? Infinity)
}

/** Whether the client was met, and whether a meeting fell through. In one period both can be true. */
export function spotkaniaWOkresie(
  lead: Pick<Lead, 'history' | 'meetings'>,
  od: number,
  doMs: number,
  now = Date.now(),
): SpotkaniaWOkresie {
  const found = { odbyte: false, nieodbyte: false }
  const isInside = (ms: number | null) => ms !== null && ms >= od && ms <= doMs

  for (const entry of toHistoryArray(lead.history)) {
    if (entry.deleted || !isInside(Date.parse(entry.date))) continue
    found.odbyte ||= tellsOfHeld(entry)
    found.nieodbyte ||= mentions(entry, slowaSpotkaniaNieodbytego)
  }
  for (const meeting of lead.meetings ?? []) {
    if (meeting.deleted || !isFaceToFace(meeting)) continue
    if (!isInside(odczytajCzasMs(meeting.resolvedAt) ?? parsujDate(meeting.date))) continue
    if (meeting.completed) found.odbyte = true
    else if (latestStart(meeting) < now) found.nieodbyte = true
  }
  return found
}
