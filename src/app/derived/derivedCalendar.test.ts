import { expect, test } from 'vitest'
import { localDateKey } from '@/core/time/today'
import { calendarRange, movedDate } from './derivedCalendar'

test.each([
  ['day', '2026-03-29', 1, '2026-03-29'],
  ['week', '2026-03-29', 7, '2026-03-23'],
  ['month', '2026-06-17', 42, '2026-06-01'],
  ['month', '2026-03-17', 42, '2026-02-23'],
] as const)('the %s of %s has %i days from %s', (mode, day, length, first) => {
  const days = calendarRange(new Date(`${day}T00:30`), mode)
  expect([days.length, localDateKey(days[0])]).toEqual([length, first])
})

test.each([
  ['month', '2026-01-31', 1, '2026-02-28'],
  ['week', '2026-10-26', -1, '2026-10-19'],
  ['day', '2026-12-31', 1, '2027-01-01'],
] as const)('a %s from %s, %i steps: %s', (mode, day, steps, arrival) => {
  expect(localDateKey(movedDate(new Date(`${day}T00:30`), mode, steps))).toBe(arrival)
})
