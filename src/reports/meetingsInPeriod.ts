import { meetingTimestamp } from '@/core/leads/leadMeetings'
import { isMeetingWithClient } from '@/core/leads/leadVocabulary'
import type { Lead, LeadMeeting } from '@/core/records/lead'
import { koniecDnia, odczytajCzasMs, parsujDate } from '@/core/time/readTimes'
import { eventsOf } from './leadDigest'

export interface SpotkaniaWOkresie {
  odbyte: boolean
  nieodbyte: boolean
}

/** When it was closed, else its day. */
export function meetingDay({ resolvedAt, date }: Pick<LeadMeeting, 'resolvedAt' | 'date'>): number | null {
  return odczytajCzasMs(resolvedAt) ?? parsujDate(date)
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
  for (const { ms, what } of eventsOf(lead)) {
    if (!(ms >= od && ms <= doMs)) continue
    found.odbyte ||= what.includes('met')
    found.nieodbyte ||= what.includes('failed')
  }
  for (const meeting of lead.meetings ?? []) {
    if (meeting.deleted || !isMeetingWithClient(meeting)) continue
    const ms = meetingDay(meeting)
    if (ms === null || ms < od || ms > doMs) continue
    if (meeting.completed) found.odbyte = true
    else if (latestStart(meeting) < now) found.nieodbyte = true
  }
  return found
}
