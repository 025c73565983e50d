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
  const open = new Map(recordsIn(after.meetings).map((meeting) => [meeting.id, meeting]))
  const changed = new Map<LeadMeeting, LeadMeeting>()
  for (const { id, seen, changes } of recordsIn(after.afterCall)) {
    const meeting = open.get(id)
    // Both lists may be long, so each appointment is looked at once.
    open.delete(id)
    if (!meeting || meeting.completed || !standsAs(meeting, seen)) continue
    changed.set(meeting, { ...meeting, ...onlyFields(changes ?? {}, changedByCalls) })
  }
  const lead = withoutFields(after, ['afterCall']) as T
  if (changed.size === 0) return lead
  return { ...lead, meetings: after.meetings?.map((meeting) => changed.get(meeting) ?? meeting) }
}
