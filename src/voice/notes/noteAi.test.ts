import { expect, test } from 'vitest'
import { noteAnalysisText } from '@/calendar/notes/noteAnalysis'
import { emptyNote } from '@/calendar/notes/noteTools'
import { plainNote } from './noteAi'
import { readNoteTasks } from './noteTasks'

test.each([
  ['Wynik: Decyduje żona.', 'Decyduje żona.'],
  ['Oto JSON {"autor": "AI", "notatka": "Decyduje żona."}', 'Decyduje żona.'],
  ['{"tekst": "Decyduje żona."}', 'Decyduje żona.'],
  ['{ Decyduje "żona". }', 'Decyduje żona.'],
])('the cleaned note %s reads %s', (answer, note) => {
  expect(plainNote(answer)).toBe(note)
})

const date = '2026-05-04'

test.each([
  [{ time: '15:00', exactReminderDate: date, exactReminderTime: '14:30', reminderMinutes: 5 }, 30],
  [{ time: '15:00', exactReminderDate: date, exactReminderTime: '16:00' }, 0],
  [{ exactReminderDate: date, exactReminderTime: '09:00' }, 60],
  [{ exactReminderDate: 'jutro', exactReminderTime: '09:00' }, 0],
  [{ reminderMinutes: 45 }, 45],
])('the task %j reminds %i minutes before', (event, reminderMinutes) => {
  const now = new Date('2026-05-04T08:00')
  const events = [
    { date, ...event },
    { date: '2026-05-03', time: '15:00' },
    { date, time: '07:00' },
  ]
  expect(readNoteTasks({ events }, '', now)).toMatchObject([{ reminderMinutes, reminderMinutes2: 0 }])
})

test.each([
  ['kawa z Ewą piątego maja', '2031-05-05'],
  ['kawa z Ewą za dwa tygodnie', '2031-03-18'],
])('on whatever day it is read, "%s" makes a task', (content, day) => {
  for (const today of ['2031-03-03', '2031-03-04']) {
    const note = noteAnalysisText({ ...emptyNote, content }, new Date(`${today}T12:00`))
    expect(readNoteTasks({ events: [{ date: day }] }, note)).toMatchObject([{ date: day }])
  }
})
