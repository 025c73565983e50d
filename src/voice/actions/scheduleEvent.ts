import { dataPath, globalCalendarCollection } from '@/core/database/paths'
import type { VoicePayload } from '@/core/ai/voiceCommands'
import { hasPassed, meetingReminderMinutes } from '@/core/leads/leadMeetings'
import { leadDisplayName, matchLeadsByName } from '@/core/leads/leadNames'
import { namesCall } from '@/core/leads/leadVocabulary'
import { leadPermissions } from '@/core/leads/leadPermissions'
import type { Appointment, GlobalEvent } from '@/core/records/calendar'
import type { Lead } from '@/core/records/lead'
import { officeIdOf } from '@/core/people/roles'
import { translate } from '@/core/texts/text'
import { termText } from '@/core/time/formatDates'
import { daysNamedIn } from '@/core/time/resolveRelativeDates'
import { nowIso } from '@/core/time/today'
import { UserError } from '@/core/texts/userError'
import { emptyMeeting } from '@/leads/emptyForms'
import { defaultStartTime } from '@/leads/meetings/calendarEntries'
import { othersCalendar, planForLead, withUsualEnd } from '@/leads/meetings/saveMeeting'
import { timeOf } from '../answerValues'
import { titleFor } from '../notes/noteText'
import { objectionTo } from './appointments'
import { addUndoable, type Batch, type Intent } from './batch'
import { beyondAccess } from './refusals'
import { ustalKlientaAkcji } from './ustalKlientaAkcji'

const usualColor = '#f97316'
const variedColors = ['#14b8a6', '#ec4899', '#10b981', '#06b6d4', '#f43f5e']
const varietyStems = /różn|rozn|inn[ey]|ka[żz]d|t[ęe]cz|osobn|kolorow/i

const spokenTimes = [
  /\b(\d{1,2})(?:[:.](\d\d))?\s*(?:rano|matin|morning|am|uhr|час|h\b)/i,
  /(?<!\p{L})(?:o|at|um|à|alle|om)\s+(\d{1,2})(?:[:.](\d\d))?/iu,
  /\b(\d{1,2})[:.](\d\d)\b/,
]

/** With day and hour. Without a day, or with a term that has passed, the person is asked to say it. */
export function withTerm(payload: VoicePayload = {}, utterance: string): VoicePayload {
  const date = payload.date || daysNamedIn(utterance)[0]
  const time = payload.time || timeIn(utterance) || defaultStartTime
  if (!date || hasPassed({ date, time })) {
    throw new UserError(translate('quickCapture.askTerm', { title: payload.title || utterance }))
  }
  return { ...payload, date, time }
}

export const scheduleEvent: Intent = async (batch, payload, { __confirmed: isConfirmed }) => {
  const { utterance } = batch
  const title = titleFor(utterance, payload.title)
  const notes = payload.content || title
  const term = { date: payload.date ?? '', time: payload.time ?? '' }
  // "A visit at the hairdresser's" may arrive with a name that is no client's.
  const isClient = matchLeadsByName(batch.leads, payload.clientName).length > 0
  const question = { tytul: title, przyciskNie: translate('sek.wykonajAkcjeGlosowe.bezKlienta') }
  const lead = isClient ? await ustalKlientaAkcji(batch, payload, question) : null
  if (lead && !leadPermissions(batch, lead).meetings) return beyondAccess(lead)

  const owner = lead ? batch.meetingOwnerForLead(lead) : batch.ownerEmailForNewRecords('calendar')
  const obstacle = objectionTo(batch, owner, term, title, { isConfirmed })
  if (obstacle) {
    // The utterance is gone when the answer comes.
    payload.title = title
    return obstacle
  }
  const told = `📅 ${translate('quickCapture.toastCalendar')} — ${title}, ${termText(term)}`
  const line = withCalendar(batch, owner, told, lead)
  if (lead) {
    const topic = namesCall(title) || /rozmow/i.test(title) ? 'Telefon' : 'Spotkanie'
    const form = { ...emptyMeeting, ...term, topic, notes, reminderMinutes: meetingReminderMinutes }
    const planned = await planForLead(batch, lead.id, withUsualEnd(form))
    batch.stored.push({ name: `${leadDisplayName(lead)}, ${termText(term)}`, planned })
    return { isDone: true, line, leadId: lead.id }
  }
  await addEntry(batch, title, { ...term, notes, color: nextColor(batch) })
  return { isDone: true, line, view: 'calendar', day: term.date }
}

/** The answer names the client, and the adviser in whose calendar it stands. */
export function withCalendar(batch: Batch, owner: string, line: string, lead: Lead | null): string {
  return [lead ? `${line} (${leadDisplayName(lead)})` : line, othersCalendar(batch, owner)].filter(Boolean).join('. ')
}

/** An entry without a client, in the calendar of whoever speaks or is served. */
export async function addEntry(batch: Batch, title: string, fields: Appointment & { date: string }): Promise<void> {
  const { user } = batch
  const entry: GlobalEvent = {
    title,
    notes: title,
    ...fields,
    completed: false,
    isGlobalEvent: true,
    user: batch.ownerEmailForNewRecords('calendar'),
    orgId: officeIdOf(user),
    createdBy: user.email,
    createdAt: nowIso(),
  }
  await addUndoable(batch, dataPath(globalCalendarCollection), entry, title)
}

/** A number that is no time of day ("do 30 czerwca") is passed over. */
export function timeIn(utterance: string): string | undefined {
  return spokenTimes
    .map((pattern) => pattern.exec(utterance))
    .map((found) => (found ? timeOf(`${found[1]}:${found[2] ?? '00'}`) : ''))
    .find(Boolean)
}

function nextColor({ utterance, stored }: Batch): string {
  if (!/kolor/i.test(utterance) || !varietyStems.test(utterance)) return usualColor
  const entriesSoFar = stored.filter((one) => 'path' in one && one.path.includes(globalCalendarCollection)).length
  return variedColors[entriesSoFar % variedColors.length]
}
