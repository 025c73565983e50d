// What the AI has read in a note, and what that changes on the stored lead.
import { newId } from '@/core/ids'
import { makeHistoryEntry, statusChangeText, toHistoryArray } from '@/core/leads/leadHistory'
import { type AiTask, calendarEntryFromAiTask } from '@/core/leads/leadMeetings'
import type { LeadPermissions } from '@/core/leads/leadPermissions'
import { leadStatuses, statusSprzedana } from '@/core/leads/leadVocabulary'
import { isListedLead } from '@/core/leads/marketLeads'
import type { HistoryEntry, LeadFields, LeadMeeting } from '@/core/records/lead'
import type { SavedNote } from '@/core/leads/savedNote'
import { collide, takenBy } from '@/core/time/takenTime'
import { shiftEndTime } from '@/core/time/timeOfDay'
import type { TakenTerm } from '@/leads/meetings/takenTerms'
import { dayOf, fieldsOf, listOf, minutesOf, textOf, timeOf } from '../answerValues'

export const usualTime = '10:00'

const statusesFromAi = [...leadStatuses.filter((status) => status !== 'NIESTANDARDOWY'), 'Brak kontaktu']

interface NoteEvent extends AiTask {
  /** The meeting that the note moves. */
  targetId: string
}

export type NoteAnalysis = ReturnType<typeof readNoteAnalysis>

export function readNoteAnalysis(answer: unknown) {
  const { leadStatus, shouldCreateNote, crmNote, profileUpdates, events, missingMeetings } = fieldsOf(answer)
  const { amount, policyType, job, address, extraInfo } = fieldsOf(profileUpdates)
  return {
    status: statusesFromAi.find((status) => status === leadStatus),
    wantsNote: shouldCreateNote !== false,
    note: textOf(crmNote),
    amount: wholeAmount(textOf(amount)),
    policyType: textOf(policyType),
    job: textOf(job),
    address: textOf(address),
    extraInfo: textOf(extraInfo),
    events: listOf(events).map(readEvent),
    missedIds: listOf(missingMeetings).map(textOf),
  }
}

/** The first figure, without its grosze: "1.234,56 zł" is 1234. */
function wholeAmount(text: string): string {
  const [figure = ''] = /\d(?:[\d\s.,]*\d)?/.exec(text) ?? []
  return figure.replace(/[.,]\d{1,2}$/, '').replace(/\D/g, '')
}

function readEvent(raw: unknown): NoteEvent {
  const event = fieldsOf(raw)
  return {
    targetId: event.action === 'update' ? textOf(event.targetMeetingId) : '',
    date: dayOf(event.date),
    time: timeOf(event.time),
    endTime: timeOf(event.endTime),
    topic: textOf(event.topic),
    summary: textOf(event.summary),
    reminderMinutes: minutesOf(event.reminderMinutes),
    reminderMinutes2: minutesOf(event.reminderMinutes2),
    reminderNote2: textOf(event.reminderNote2),
  }
}

// The card

/** A sale is neither undone nor repriced by a note, since its status and amount feed the reports, and no listing ends. */
export function cardChanges(
  analysis: NoteAnalysis,
  lead: LeadFields,
  note: SavedNote,
  may: LeadPermissions,
): LeadFields {
  const { status, amount, policyType, job, address, extraInfo } = analysis
  const isSold = lead.status === statusSprzedana
  const keepsStatus = note.keepsStatus || isSold || isListedLead(lead)
  const setsStatus = status && status !== lead.status && !keepsStatus && may.status(status)
  const history = note.entry && may.history && editedHistory(analysis, lead, note, setsStatus ? status : undefined)
  return {
    ...(setsStatus && { status }),
    ...(history && { history }),
    ...(amount && may.money && !isSold && { amount }),
    ...(policyType && may.card && !isSold && { policyType, needs: policyType }),
    ...(job && may.card && { job }),
    ...(address && may.card && { address }),
    ...(extraInfo && may.history && !lead.stickyNote && { stickyNote: extraInfo }),
  }
}

function editedHistory(analysis: NoteAnalysis, lead: LeadFields, note: SavedNote, status?: string): HistoryEntry[] {
  return toHistoryArray(lead.history).flatMap((entry) => {
    // Whoever has edited or deleted the entry meanwhile has the last word.
    const isUntouched = entry.id === note.entry?.id && entry.content === note.entry.content && !entry.deleted
    return isUntouched ? editedEntry(entry, note.text, analysis, status) : entry
  })
}

function editedEntry(entry: HistoryEntry, typed: string, analysis: NoteAnalysis, status?: string): HistoryEntry[] {
  const text = (analysis.wantsNote && analysis.note) || typed
  const heading = entry.content.slice(0, -typed.length)
  if (heading) {
    const statusEntry = status && makeHistoryEntry('status', statusChangeText(status), entry.user ?? '')
    return [{ ...entry, content: heading + text }, ...(statusEntry ? [statusEntry] : [])]
  }
  if (!analysis.wantsNote) return []
  return [
    { ...entry, content: text, ...(status && { type: 'status', content: `Zmieniono status na: ${status}. ${text}` }) },
  ]
}

// The calendar

export interface Clash {
  meeting: LeadMeeting
  event: NoteEvent
}

/** An event for which the owner has no time, since he has something else then. */
export interface Overlap {
  taken: TakenTerm
  event: NoteEvent
}

/** New terms go straight into the calendar; whatever touches an existing one is for the agent to decide. */
export function planEvents(
  events: readonly NoteEvent[],
  stored: readonly LeadMeeting[],
  owner: string,
  { closesTask }: Pick<SavedNote, 'closesTask'>,
  elsewhere: readonly TakenTerm[] = [],
): { added: LeadMeeting[]; clashes: Clash[]; overlaps: Overlap[] } {
  const added: LeadMeeting[] = []
  const clashes: Clash[] = []
  const overlaps: Overlap[] = []
  for (const event of events) {
    const known = [...stored, ...added]
    const meeting =
      known.find(({ id }) => event.targetId && id === event.targetId) ??
      known.find((other) => !closesTask && collide(other, termOf(event)))
    if (meeting) clashes.push({ meeting, event: { ...event, date: event.date || (meeting.date ?? '') } })
    else if (event.date) {
      const taken = takenBy(elsewhere, owner, termOf(event))
      if (taken) overlaps.push({ taken, event })
      else added.push(calendarEntryFromAiTask(event, owner, newId()))
    }
  }
  return { added, clashes, overlaps }
}

export function termOf({ date, time, endTime }: NoteEvent) {
  return { date, time: time || usualTime, endTime: endTime ?? '' }
}

export function movedMeeting(meeting: LeadMeeting, event: NoteEvent, now = new Date()): LeadMeeting {
  const notes = (meeting.notes || 'Zadanie').replace(/ ?\(Przełożono z: [^)]*\)/g, '')
  const time = event.time || meeting.time || ''
  return {
    ...meeting,
    date: event.date,
    time,
    endTime: event.endTime || shiftEndTime(meeting.time, time, meeting.endTime),
    reminderMinutes: event.reminderMinutes ?? meeting.reminderMinutes,
    reminderMinutes2: event.reminderMinutes2 ?? meeting.reminderMinutes2,
    notes: `${notes} (Przełożono z: ${meeting.date} @ ${meeting.time || 'brak'})`.trim(),
    editedAt: now.toISOString(),
  }
}
