// A lead's meetings as the card shows them: the agent's tasks with this client.
import { hasPassed, openMeetings, porownajTerminy } from '@/core/leads/leadMeetings'
import { isMeetingWithClient } from '@/core/leads/leadVocabulary'
import { translateMask } from '@/core/leads/maskLead'
import type { Lead, LeadMeeting, LoadedLead } from '@/core/records/lead'
import { timeSpanMinutes } from '@/core/time/timeOfDay'
import { localDateKey } from '@/core/time/today'
import { meetingStanding } from '../../list/meetingStanding'

type Planned = Pick<Lead, 'meetings'>

/** Earliest first. */
export function openTasks(lead: Planned): LeadMeeting[] {
  return openMeetings(lead).sort(porownajTerminy)
}

/** The one finished last comes first. */
export function completedTasks(lead: Planned): LeadMeeting[] {
  const finishedAt = ({ resolvedAt, date }: LeadMeeting) => resolvedAt || date || ''
  return (lead.meetings ?? [])
    .filter(({ completed }) => completed)
    .sort((a, b) => finishedAt(b).localeCompare(finishedAt(a)))
}

/** Still open from an earlier day, by the device's day. Newest first. */
export function missedTasks(lead: Planned, now = new Date()): LeadMeeting[] {
  return openTasks(lead)
    .filter(({ date }) => date && date < localDateKey(now))
    .reverse()
}

/** The task that matters now, by the same rule as the lead's row, and those beside it. */
export function nextStepOf(lead: LoadedLead, viewer: Parameters<typeof meetingStanding>[1], now = new Date()) {
  const { nextMeeting, overdueMeeting, isLeadOverdue } = meetingStanding(lead, viewer, now)
  const tasks = openTasks(lead)
  const next = tasks.find((task) => task === (isLeadOverdue ? overdueMeeting : nextMeeting))
  // The rows of a whole office mark nobody as overdue, but here a day that has passed is not "planned".
  const isOverdue = isLeadOverdue || (!lead.deleted && !!next && hasPassed(next, now))
  return next && { next, isOverdue, further: tasks.filter((task) => task !== next) }
}

/** Without the mark that the AI sets before its own. */
export function taskNotes({ notes }: LeadMeeting): string {
  return translateMask(notes?.replace('🤖 ', '') ?? '')
}

export type TaskKind = 'call' | 'online' | 'visit' | 'mail' | 'other'

export function taskKind(task: Partial<LeadMeeting>): TaskKind {
  const { topic, notes } = task
  const isMeeting = isMeetingWithClient(task)
  const isAbout = (words: RegExp) => words.test(topic ?? '')
  if (!isMeeting && (isAbout(/tel|rozmowa/i) || /zadzwonić/i.test(notes ?? ''))) return 'call'
  if (isAbout(/online|zdalnie/i)) return 'online'
  if (isMeeting) return 'visit'
  return isAbout(/mail|oferta/i) ? 'mail' : 'other'
}

/** "10:00 - 11:30 (1h 30m)" */
export function taskHours({ time, endTime }: Pick<LeadMeeting, 'time' | 'endTime'>, noTime: string): string {
  const hours = (time || noTime) + (endTime ? ` - ${endTime}` : '')
  const minutes = timeSpanMinutes(time, endTime)
  if (!minutes) return hours
  return minutes < 60 ? `${hours} (${minutes} min)` : `${hours} (${Math.floor(minutes / 60)}h ${minutes % 60}m)`
}
