import { sameValue } from '@/core/database/storedValues'
import type { LeadFields, LeadMeeting } from '@/core/records/lead'
import { standsAs } from '@/core/time/term'
import { onlyFields, recordsIn, withoutFields } from '../fields'

/** Nobody is invited by a call, nor gets an appointment by it. */
const changedByCalls = [
  ...['completed', 'resolvedAt', 'outcome', 'date', 'time', 'endTime', 'notes', 'editedAt'],
  ...['confirmed', 'confirmedAt', 'confirmedBy'],
]

/** Without a connection nobody can write the list of appointments, since others change it too: the server does. */
export function withAppointmentsAfterCall<T extends LeadFields>(after: T): T {
  if (after.afterCall === undefined) return after
  const called = recordsIn(after.afterCall)
  const changed = (meeting: LeadMeeting) => {
    const call = called.find(({ id, seen }) => id === meeting.id && standsAs(meeting, seen))
    return call && !meeting.completed ? { ...meeting, ...onlyFields(call.changes ?? {}, changedByCalls) } : meeting
  }
  const meetings = after.meetings?.map((meeting) => (meeting ? changed(meeting) : meeting))
  const lead = withoutFields(after, ['afterCall']) as T
  return sameValue(meetings, after.meetings) ? lead : { ...lead, meetings }
}
