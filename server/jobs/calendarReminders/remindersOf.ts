// The reminders that a lead or a general entry asks for.
import { isIsoDay, minutaMs } from '@/core/time/days'
import { toLowerTrimmed } from '@/core/contact/emails'
import { isLentTo, isOwnLead } from '@/core/leads/leadAccess'
import { isCountedClient } from '@/core/leads/leadVocabulary'
import type { Appointment, GlobalEvent } from '@/core/records/calendar'
import type { LeadFields } from '@/core/records/lead'
import type { Reminded } from '@/core/time/reminderTexts'
import { parseTimeToMinutes } from '@/core/time/timeOfDay'
import { warsawMoment } from '@/core/time/warsawMoment'
import { recordsIn } from '../../access/fields'

/** Worded when it is sent, in the reader's language. */
export interface ReminderContent {
  item: Reminded & Pick<GlobalEvent, 'leadIds'>
  minutes: number
  note: string
  data: Record<string, string>
}

export interface Reminder {
  at: number
  startsAt: number
  /** Which appointment at which time. */
  term: string
  /** E-mails. */
  recipients: string[]
  contentFor(email: string): ReminderContent
  /** A client's agent counts by his address only within the client's office: the address may have changed hands. */
  officeFor?(email: string): string | undefined
}

function startOf({ date, time }: Appointment): number | null {
  const minutes = typeof time === 'string' ? parseTimeToMinutes(time) : null
  if (minutes === null || !isIsoDay(date)) return null
  return warsawMoment(Date.parse(date) + minutes * minutaMs)
}

/** Who is reminded at the start, since he learned of that term after the time of its reminders. */
export type LateComers = ReadonlySet<string>

const lateComer = (term: string, email: string) => `${term} ${email}`

export const startOfLateComer = (lateComer: string) => parseInt(lateComer)

export function concerned({ term, recipients }: Reminder): string[] {
  return recipients.map((email) => lateComer(term, email))
}

function remindersOf(
  item: Appointment & { id?: string },
  data: Record<string, string>,
  itemFor: (email: string) => ReminderContent['item'],
  late: LateComers,
) {
  const startsAt = item.completed ? null : startOf(item)
  if (startsAt === null) return []
  const people = [item.user, ...(Array.isArray(item.participants) ? item.participants : [])]
  const recipients = [...new Set(people.map(toLowerTrimmed).filter(Boolean))]
  const second = Number(item.reminderMinutes2)
  const leadTimes = new Set([Number(item.reminderMinutes) || 0, ...(second > 0 ? [second] : [])])
  const term = `${startsAt} ${item.id ?? ''}`
  const reminder = (minutes: number, people: string[]): Reminder => ({
    at: startsAt - minutes * minutaMs,
    ...{ startsAt, term, recipients: people },
    contentFor: (email) => ({
      ...{ item: itemFor(email), minutes, data },
      note: (minutes === second && item.reminderNote2) || '',
    }),
  })
  const atStart = recipients.filter((email) => !leadTimes.has(0) && late.has(lateComer(term, email)))
  return [
    ...[...leadTimes].map((minutes) => reminder(minutes, recipients)),
    ...(atStart.length > 0 ? [reminder(0, atStart)] : []),
  ]
}

const nobody: LateComers = new Set()
const meetingsInPiece = 500

/** In pieces, since a client may have thousands of meetings. */
export function* remindersOfLead(lead: LeadFields | null, leadId: string, late = nobody): Generator<Reminder[]> {
  if (!lead || !isCountedClient(lead)) return
  // A meeting may stand in the calendar of somebody who may not know the client's name.
  const nameFor = (email: string) => (isOwnLead(lead, { email }) || isLentTo(lead, { email }) ? lead.name : undefined)
  const officeFor = (email: string) => (isOwnLead(lead, { email }) ? lead.orgId : undefined)
  const meetings = recordsIn(lead.meetings)
  for (let start = 0; start < meetings.length; start += meetingsInPiece) {
    const reminders = meetings
      .slice(start, start + meetingsInPiece)
      .flatMap((meeting) =>
        remindersOf(
          { ...meeting, user: meeting.user || lead.agentEmail },
          { leadId },
          (email) => ({ topic: meeting.topic, leadName: nameFor(email) }),
          late,
        ),
      )
    yield reminders.map((reminder) => ({ ...reminder, officeFor }))
  }
}

export function* remindersOfEntry(entry: GlobalEvent | null, eventId: string, late = nobody): Generator<Reminder[]> {
  if (!entry) return
  const subject = { isGlobalEvent: true, topic: entry.topic, notes: entry.notes, leadIds: entry.leadIds }
  yield remindersOf({ ...entry, id: eventId }, { eventId, eventDate: entry.date }, () => subject, late)
}
