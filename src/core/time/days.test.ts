import { expect, test } from 'vitest'
import {
  addDaysIso,
  addYearsIso,
  calendarAddMonths,
  currentDeadline,
  daysBetweenIso,
  dniZakresu,
  monthGridDays,
} from './days'

test.each([
  ['2025-01-31', 30, '2025-03-02'],
  ['2025-03-30T23:00:00Z', 1, '2025-03-31'],
  ['31.01.2025', 1, ''],
  ['2025-02-31', 1, ''],
])('%s and %i days is "%s"', (day, days, later) => {
  expect(addDaysIso(day, days)).toBe(later)
})

test('months and years stop at the end of a shorter month', () => {
  expect(addYearsIso('2024-02-29', 3)).toBe('2027-02-28')
  expect(addYearsIso('2024-02-29', 4)).toBe('2028-02-29')
  expect(calendarAddMonths('2026-01-31', -2)).toBe('2025-11-30')
})

test('the difference is the first day minus the second, also across the change to summer time', () => {
  expect(daysBetweenIso('2025-03-31', '2025-03-30')).toBe(1)
  expect(daysBetweenIso('2025-03-31', '')).toBeNull()
})

test('a month that begins on a Sunday is shown from the Monday before', () => {
  const grid = monthGridDays('2026-03-18')
  expect([grid.length, grid[0], grid[41]]).toEqual([42, '2026-02-23', '2026-04-05'])
})

test.each([
  ['2026-10-24', '2026-10-26', 3],
  ['2026-10-24', '2026-10-01', 1],
  ['2026-10-24', undefined, 1],
  ['2026-10-24', '2030-01-01', 400],
  ['jutro', '2026-10-26', 0],
])('the range from %s to %s has %i days', (first, last, length) => {
  expect(dniZakresu(first, last)).toHaveLength(length)
})

test.each([
  ['2026-03-20', '2026-03-20'],
  ['2026-03-21', '2026-04-30'],
  ['2026-05-02', '2026-04-30'],
])('on %s the current deadline is %s', (today, data) => {
  const deadlines = ['2026-03-01', '2026-03-20', '2026-04-30', ''].map((day) => ({ data: day }))
  expect(currentDeadline(deadlines, today)).toEqual({ data })
})
