import type { Stored } from '@/core/database/documents'
import { dataPL } from '@/core/time/formatDates'
import { openMeetings } from '@/core/leads/leadMeetings'
import { leadDisplayName, matchLeadsByName } from '@/core/leads/leadNames'
import { leadPermissions } from '@/core/leads/leadPermissions'
import type { Appointment, GlobalEvent } from '@/core/records/calendar'
import type { Lead, LeadMeeting } from '@/core/records/lead'
import { translate } from '@/core/text'
import { shiftEndTime } from '@/core/time/timeOfDay'
import type { VoicePayload } from '@/core/ai/voiceCommands'
import { moveAppointment } from '@/leads/meetings/calendarEntries'
import { movedToDay } from '@/leads/meetings/calendarSeries'
import { db } from '@/platform/database'
import { appointmentNotFound, entryTitle, isOwnCalendar, obstacleTo, ownOpenEntries } from './appointments'
import type { Batch, Intent, Outcome } from './batch'
import { beyondAccess } from './refusals'
import { clientNotFound, ustalKlientaAkcji } from './ustalKlientaAkcji'

export const rescheduleEvent: Intent = async (batch, payload, { __confirmed: isConfirmed }) => {
  const { clientName, date, time = '', newDate, newTime } = payload
  if ((!newDate && !newTime) || (newDate && newDate < batch.today))
    return { line: translate('quickCapture.rescheduleNoDate') }
  const hour = time.slice(0, 2)
  const isMeant = (term: Appointment) => term.date === (date || batch.today) && (term.time ?? '').startsWith(hour)
  const entry = ownOpenEntries(batch).find(isMeant)

  if (!clientName) {
    const own = ownMeetings(batch).find(({ meeting }) => isMeant(meeting))
    if (own) return moveMeeting(batch, own.lead, own.meeting, payload, isConfirmed)
    return entry ? moveEntry(batch, entry, payload, isConfirmed) : { ...appointmentNotFound(), view: 'calendar' }
  }
  // "Move the dentist" arrives with a name that is no client's.
  if (entry && matchLeadsByName(batch.leads, clientName).length === 0)
    return moveEntry(batch, entry, payload, isConfirmed)

  const lead = await ustalKlientaAkcji(batch, payload, { tytul: translate('sek.wykonajAkcjeGlosowe.przesunacTermin') })
  if (!lead) return clientNotFound(payload)
  const meeting = openMeetings(lead).find(isMeant)
  return meeting
    ? moveMeeting(batch, lead, meeting, payload, isConfirmed)
    : { ...appointmentNotFound(), leadId: lead.id }
}

function ownMeetings(batch: Batch) {
  return batch.leads
    .flatMap((lead) => openMeetings(lead).map((meeting) => ({ lead, meeting })))
    .filter(({ lead, meeting }) => isOwnCalendar(batch, meeting.user || lead.agentEmail))
}

/** The appointment keeps its length. */
function newTerm(old: Appointment, { newDate, newTime }: VoicePayload) {
  const time = newTime || old.time || ''
  return {
    date: newDate || old.date || '',
    time,
    ...(old.endTime && { endTime: shiftEndTime(old.time, time, old.endTime) }),
  }
}

async function moveMeeting(
  batch: Batch,
  lead: Lead,
  meeting: LeadMeeting,
  payload: VoicePayload,
  isConfirmed = false,
): Promise<Outcome> {
  if (!leadPermissions(batch, lead).meetings) return beyondAccess(lead)
  const term = newTerm(meeting, payload)
  const owner = meeting.user || lead.agentEmail || batch.user.email
  const obstacle = obstacleTo(batch, owner, term, leadDisplayName(lead), { ownId: meeting.id, isConfirmed })
  if (obstacle) return obstacle
  await moveAppointment(db, { ...meeting, leadId: lead.id }, term)
  const values = { name: leadDisplayName(lead), date: dataPL(term.date), time: term.time }
  return { isDone: true, line: `📅 ${translate('quickCapture.toastRescheduled', values)}`, leadId: lead.id }
}

async function moveEntry(
  batch: Batch,
  entry: Stored<GlobalEvent>,
  payload: VoicePayload,
  isConfirmed = false,
): Promise<Outcome> {
  const term = { ...newTerm(entry, payload), ...movedToDay(entry, payload.newDate || entry.date) }
  const planned = { ...term, participants: entry.participants }
  const obstacle = obstacleTo(batch, entry.user, planned, entryTitle(entry), { ownId: entry.id, isConfirmed })
  if (obstacle) return obstacle
  await moveAppointment(db, entry, term)
  const values = { title: entryTitle(entry), date: dataPL(term.date), time: term.time }
  return {
    isDone: true,
    line: `📅 ${translate('quickCapture.toastRescheduledEvent', values)}`,
    view: 'calendar',
    day: term.date,
  }
}
