import { expect, test } from 'vitest'
import type { Appointment } from '@/core/records/calendar'
import { type LeadMeeting, withLeadDefaults } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import { reminderText } from './reminderText'
import { completedTasks, missedTasks, nextStepOf, taskHours, taskKind, taskNotes } from './taskRules'

const now = new Date(2026, 8, 14, 12, 0)
const ids = (tasks: LeadMeeting[] | undefined) => tasks?.map(({ id }) => id)

const lead = withLeadDefaults({
  id: 'lead',
  agentEmail: 'agent@biuro.pl',
  meetings: [
    { id: 'tomorrow', date: '2026-09-15', time: '09:00' },
    { id: 'this morning', date: '2026-09-14', time: '08:00' },
    { id: 'last week', date: '2026-09-07' },
    { id: 'yesterday', date: '2026-09-13' },
    { id: 'done long ago', date: '2026-09-12', completed: true, resolvedAt: '2026-09-02T10:00:00Z' },
    { id: 'done lately', date: '2026-08-01', completed: true, resolvedAt: '2026-09-13T10:00:00Z' },
  ],
})

test.each([
  ['its agent', false, 'this morning', true, ['last week', 'yesterday', 'tomorrow']],
  ['a manager of all agents', true, 'last week', true, ['yesterday', 'this morning', 'tomorrow']],
])('the next step for %s', (_, isActuallyAdminMode, next, isOverdue, further) => {
  const step = nextStepOf(lead, { email: lead.agentEmail, isActuallyAdminMode, selectedAgentFilter: 'all' }, now)
  expect([step?.next.id, step?.isOverdue, ids(step?.further)]).toEqual([next, isOverdue, further])
})

test('only open tasks of earlier days are missed, the newest first', () => {
  expect(ids(missedTasks(lead, now))).toEqual(['yesterday', 'last week'])
})

test('the archive goes by the day of completion, not the planned one', () => {
  expect(ids(completedTasks(lead))).toEqual(['done lately', 'done long ago'])
})

test('only the first mark of the AI is dropped', () => {
  expect(taskNotes({ id: 'a', notes: '🤖 Oddzwonić 🤖 jutro' })).toBe('Oddzwonić 🤖 jutro')
})

test.each([
  ['Rozmowa telefoniczna', '', 'call'],
  ['Inne', 'Zadzwonić po 16', 'call'],
  ['Spotkanie online', '', 'online'],
  ['Spotkanie osobiste', 'Zadzwonić z drogi', 'visit'],
  ['Oferta dla żony', '', 'mail'],
  ['Przygotowanie oferty', '', 'other'],
])('"%s" with the notes "%s" is of the kind %s', (topic, notes, kind) => {
  expect(taskKind({ topic, notes })).toBe(kind)
})

test.each([
  ['10:00', '11:30', '10:00 - 11:30 (1h 30m)'],
  ['10:00', '12:00', '10:00 - 12:00 (2h 0m)'],
  ['10:00', '10:45', '10:00 - 10:45 (45 min)'],
  ['10:00', '09:30', '10:00 - 09:30'],
  ['', '', 'brak'],
])('from "%s" to "%s" reads %s', (time, endTime, hours) => {
  expect(taskHours({ time, endTime }, 'brak')).toBe(hours)
})

test.each<[Appointment, string]>([
  [{}, '🔔 Przypomnienie: 15 min przed'],
  [{ reminderMinutes: 0 }, '🔔 Powiadomienie o czasie'],
  [{ reminderMinutes: 1440 }, '🔔 Przypomnienie: 1 dzień przed'],
  [{ reminderMinutes: 45, date: '2026-09-15', time: '09:00' }, '🔔 Jutro o 08:15'],
  [{ reminderMinutes: 45, date: '2026-09-15', time: '00:30' }, '🔔 Dziś o 23:45'],
  [{ reminderMinutes: 45, date: '2026-10-02', time: '09:00' }, '🔔 02.10 o 08:15'],
  [{ reminderMinutes: 45, date: '2026-09-15' }, '🔔 Przypomnienie niestandardowe'],
  [{ reminderMinutes: 45, date: 'jutro', time: '09:00' }, '🔔 Przypomnienie niestandardowe'],
])('the reminder of %j reads %s', (task, text) => {
  expect(reminderText(task, translate, now)).toBe(text)
})
