import { minutaMs } from '@/core/time/days'
import { hasPassed, meetingTimestamp } from '@/core/leads/leadMeetings'
import type { GlobalEvent } from '@/core/records/calendar'
import { dayAsSaid, isUnsureDay, namesHour } from './saidTerm'
import { dayOf, type Fields, fieldsOf, listOf, minutesOf, textOf, timeOf } from '../answerValues'

export interface NoteTask extends Pick<GlobalEvent, 'date' | 'reminderMinutes' | 'reminderMinutes2' | 'reminderNote2'> {
  time: string
  summary: string
}

/** The notes' screens put it before a note that is to be read. None of its words is about a task. */
const presentMoment = /^\(Dziś jest: [^)]*\)\. /

const wordsOf = (note: string) => note.replace(presentMoment, '')

/** The dated tasks in the AI's answer about a personal note that are still ahead, on a day that the note names. */
export function readNoteTasks(answer: unknown, note = '', now = new Date()): NoteTask[] {
  const { status, events } = fieldsOf(answer)
  if (status === 'ignore') return []
  const words = wordsOf(note)
  return listOf(events)
    .map(fieldsOf)
    .filter((event) => dayOf(event.date))
    .map((event) => ({
      date: dayAsSaid(dayOf(event.date), words),
      time: timeOf(event.time),
      summary: textOf(event.summary),
      reminderMinutes: reminderMinutes(event, ''),
      reminderMinutes2: reminderMinutes(event, '2'),
      reminderNote2: textOf(event.reminderNote2),
    }))
    .filter((task) => !hasPassed(task, now) && !isUnsureDay(task.date, words))
}

function reminderMinutes(event: Fields, which: '' | '2'): number {
  const exact = { date: textOf(event[`exactReminderDate${which}`]), time: textOf(event[`exactReminderTime${which}`]) }
  if (!exact.date || !exact.time) return minutesOf(event[`reminderMinutes${which}`]) ?? 0
  const start = meetingTimestamp({ date: dayOf(event.date), time: timeOf(event.time) || '10:00' })
  return minutesOf((start - meetingTimestamp(exact)) / minutaMs) ?? 0
}

/** Another hour is a correction where the note names it. Else the model has only guessed otherwise than before. */
export function isInCalendar(task: NoteTask, entries: readonly GlobalEvent[], note: string): boolean {
  const { date, time, summary } = task
  const isExact = namesHour(time, wordsOf(note))
  return entries.some((one) => one.date === date && (!isExact || one.time === time) && one.notes?.includes(summary))
}
