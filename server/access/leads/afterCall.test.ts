/*
 * Runs one stored appointment and the changes of one call through `withAppointmentsAfterCall` for
 * each row, and compares the whole lead, so `afterCall` itself must not remain in it.
 */
import { expect, test } from 'vitest'
import type { LeadMeeting } from '@/core/records/lead'
import { withAppointmentsAfterCall } from './afterCall'

const task: LeadMeeting = { id: 'task', date: '2026-03-04', time: '10:00', topic: 'Telefon', user: 'ewa@biuro.pl' }
const ended = { completed: true, outcome: 'Odebrał' }
/**
 * Also what the last row comes to: of its changes only the time gets through.
 */
const moved = { ...task, time: '12:00' }

test.each<[what: string, stored: LeadMeeting, changes: object, then: LeadMeeting]>([
  ['ends the task that its caller saw', task, ended, { ...task, ...ended }],
  ['leaves one that somebody has moved since', moved, ended, moved],
  ['opens none that somebody has ended', { ...task, ...ended }, { completed: false }, { ...task, ...ended }],
  ['gives it to nobody', task, { time: '12:00', user: 'jan@biuro.pl', participants: ['jan@biuro.pl'] }, moved],
])('a call that waited for the connection %s', (_, stored, changes, then) => {
  // Has the same day and time, so only the id tells the two apart.
  const other = { ...task, id: 'other' }
  const afterCall = [{ id: 'task', seen: { date: '2026-03-04', time: '10:00', notes: '' }, changes }]
  expect(withAppointmentsAfterCall({ meetings: [other, stored], afterCall })).toEqual({ meetings: [other, then] })
})
