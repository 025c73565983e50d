import type { Stored } from '@/core/database/documents'
import { dataPL, termText } from '@/core/time/formatDates'
import { openMeetings } from '@/core/leads/leadMeetings'
import { leadDisplayName } from '@/core/leads/leadNames'
import { leadPermissions } from '@/core/leads/leadPermissions'
import type { Appointment, GlobalEvent } from '@/core/records/calendar'
import type { Lead, LeadMeeting } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import { shiftEndTime } from '@/core/time/timeOfDay'
import type { VoicePayload } from '@/core/ai/voiceCommands'
import { moveAppointment } from '@/leads/meetings/calendarEntries'
import { movedToDay } from '@/leads/meetings/calendarSeries'
import { db } from '@/platform/database'
import {
  appointmentNotFound,
  appointmentsMeant,
  entryTitle,
  type Found,
  likeliest,
  objectionTo,
  ownOpenEntries,
} from './appointments'
import type { Batch, Intent, Outcome } from './batch'
import { isOtherHour, isUnsureDay } from '../notes/saidTerm'
import { beyondAccess } from './refusals'
import { clientNotFound } from './ustalKlientaAkcji'

/**
 * What moves at once was named, by its client, its title or its hour, and stands where the words say: today, if they
 * name no day. Else it is asked about, and the yes holds for what the question named.
 */
export const rescheduleEvent: Intent = async (batch, payload, { __confirmed, __target: target }) => {
  const { clientName, date, time = '', newDate, newTime } = payload
  if ((!newDate && !newTime) || (newDate && newDate < batch.today))
    return { line: translate('quickCapture.rescheduleNoDate') }
  if (__confirmed && target) return moveTarget(batch, target, payload)

  const meant = await appointmentsMeant(batch, payload, translate('sek.wykonajAkcjeGlosowe.przesunacTermin'))
  if (!meant) return clientNotFound(payload)
  const { candidates, lead } = meant
  const { found } = likeliest(batch, candidates, payload)
  if (!found) return { ...appointmentNotFound(), ...(lead ? { leadId: lead.id } : { view: 'calendar' }) }

  const hour = time.slice(0, 2)
  const stands = ({ term }: Found) => term.date === (date || batch.today) && (term.time ?? '').startsWith(hour)
  const isOnly = stands(found) && likeliest(batch, candidates.filter(stands), payload).isOnly
  const isNamed = !!clientName || isHourSaid(batch.utterance, hour)
  return move(batch, found, payload, { isNamed: isOnly && isNamed })
}

function move(batch: Batch, { lead, term }: Found, payload: VoicePayload, moving: Moving): Promise<Outcome> {
  return lead ? moveMeeting(batch, lead, term, payload, moving) : moveEntry(batch, term, payload, moving)
}

interface Moving {
  isNamed?: boolean
  isConfirmed?: boolean
}

/** "O 3" may be 15:00. */
function isHourSaid(utterance: string, hour: string): boolean {
  const said = (utterance.match(/\d+/g) ?? []).map(Number)
  return hour !== '' && [Number(hour), Number(hour) - 12].some((number) => said.includes(number))
}

/** Whether it goes where the words say. */
function isTermSaid(utterance: string, { newDate = '', newTime = '' }: VoicePayload): boolean {
  return !isUnsureDay(newDate, utterance) && !isOtherHour(newTime, utterance)
}

function moveTarget(batch: Batch, target: NonNullable<Outcome['target']>, payload: VoicePayload) {
  const isConfirmed = true
  if (!target.leadId) {
    const entry = ownOpenEntries(batch).find(({ id }) => id === target.id)
    return entry ? moveEntry(batch, entry, payload, { isConfirmed }) : appointmentNotFound()
  }
  const lead = batch.leads.find(({ id }) => id === target.leadId)
  const meeting = openMeetings(lead).find(({ id }) => id === target.id)
  return lead && meeting ? moveMeeting(batch, lead, meeting, payload, { isConfirmed }) : appointmentNotFound()
}

/** Why it does not move at once. */
function questionBefore(
  batch: Batch,
  owner: string,
  old: Appointment,
  planned: Appointment & { date: string; time: string },
  title: string,
  { id, leadId }: NonNullable<Outcome['target']>,
  payload: VoicePayload,
  { isNamed, isConfirmed }: Moving,
): Outcome | undefined {
  const obstacle = objectionTo(batch, owner, planned, title, { ownId: id, isConfirmed })
  if (obstacle) return { ...obstacle, target: { id, leadId } }
  if (isConfirmed || (isNamed && isTermSaid(batch.utterance, payload))) return undefined
  const values = { title, old: termText(old), date: termText(planned) }
  return { question: translate('quickCapture.confirmReschedule', values), target: { id, leadId } }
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
  moving: Moving,
): Promise<Outcome> {
  if (!leadPermissions(batch, lead).meetings) return beyondAccess(lead)
  const term = newTerm(meeting, payload)
  const owner = meeting.user || lead.agentEmail || batch.user.email
  const target = { id: meeting.id, leadId: lead.id }
  const question = questionBefore(batch, owner, meeting, term, leadDisplayName(lead), target, payload, moving)
  if (question) return question
  await moveAppointment(db, { ...meeting, leadId: lead.id }, term)
  const values = { name: leadDisplayName(lead), date: dataPL(term.date), time: term.time }
  return {
    isDone: true,
    isFinal: true,
    line: `📅 ${translate('quickCapture.toastRescheduled', values)}`,
    leadId: lead.id,
  }
}

async function moveEntry(
  batch: Batch,
  entry: Stored<GlobalEvent>,
  payload: VoicePayload,
  moving: Moving,
): Promise<Outcome> {
  const term = { ...newTerm(entry, payload), ...movedToDay(entry, payload.newDate || entry.date) }
  const planned = { ...term, participants: entry.participants }
  const question = questionBefore(
    batch,
    entry.user,
    entry,
    planned,
    entryTitle(entry),
    { id: entry.id },
    payload,
    moving,
  )
  if (question) return question
  await moveAppointment(db, entry, term)
  const values = { title: entryTitle(entry), date: dataPL(term.date), time: term.time }
  return {
    isDone: true,
    isFinal: true,
    line: `📅 ${translate('quickCapture.toastRescheduledEvent', values)}`,
    view: 'calendar',
    day: term.date,
  }
}
