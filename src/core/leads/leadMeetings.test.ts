import { expect, test } from 'vitest'
import {
  ageInRange,
  calendarEntryFromAiTask,
  hasNextStep,
  hasPassed,
  hasUpcomingMeeting,
  meetingTimestamp,
  nextOpenMeeting,
} from './leadMeetings'

test.each([
  ['2026-03-05', '9', '2026-03-05T09:00'],
  ['05.03.2026', '9.30', '2026-03-05T09:30'],
  ['2026/3/5', '25:70', '2026-03-05T23:59'],
  ['2026-03-05', 'rano', '2026-03-05T00:00'],
])('%s at %s is %s', (date, time, local) => {
  expect(meetingTimestamp({ date, time })).toBe(Date.parse(local))
})

test('the next meeting is the earliest open one; undated ones come last', () => {
  const meetings = [
    { id: 'undated', date: 'jutro' },
    { id: 'done', date: '2026-01-01', completed: true },
    { id: 'later', date: '2026-03-05', time: '10:00' },
    { id: 'first', date: '05.03.2026', time: '9.30' },
  ]
  expect(nextOpenMeeting({ meetings })?.id).toBe('first')
  expect(meetings[0].id).toBe('undated')
})

test.each([
  ['Europe/Warsaw', '2026-03-05T08:59Z', false],
  ['America/New_York', '2026-03-05T09:01Z', true],
  ['Asia/Tokyo', '2026-03-05T08:59Z', false],
  // There it is the next day already.
  ['Pacific/Auckland', '2026-03-05T11:30Z', true],
])('in %s at %s an appointment at ten in Warsaw has passed: %s', (zone, now, isOver) => {
  const home = process.env.TZ
  process.env.TZ = zone
  try {
    expect(hasPassed({ date: '2026-03-05', time: '10:00' }, new Date(now))).toBe(isOver)
  } finally {
    process.env.TZ = home
  }
})

test('just after local midnight, yesterday is still today in UTC', () => {
  const now = new Date('2026-03-06T00:30')
  const lead = { meetings: [{ id: 'a', date: '2026-03-05' }] }
  expect([hasUpcomingMeeting(lead, now), hasNextStep(lead, now)]).toEqual([true, false])
  expect(hasNextStep({ nextMeeting: { date: '2026-03-06' } }, now)).toBe(true)
})

test.each([
  ['30 lat', '30', '40', true],
  ['40', 30, 40, true],
  ['41', 30, 40, false],
  ['18', '', 25, true],
  ['', 30, 40, false],
])('age %s between %s and %s: %s', (birthdate, min, max, passes) => {
  expect(ageInRange(birthdate, min, max, false)).toBe(passes)
})

test('a task from the AI gets defaults, but keeps a reminder of 0', () => {
  const entry = calendarEntryFromAiTask({ date: '2026-03-05', summary: 'Oferta', reminderMinutes: 0 }, 'a@b.pl', 'id')
  expect(entry).toMatchObject({ time: '10:00', topic: 'Zadanie', notes: '🤖 Oferta', reminderMinutes: 0 })
})
