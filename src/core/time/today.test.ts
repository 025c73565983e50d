/*
 * Checks the day by Warsaw's clock and by UTC at moments where they differ or where the day is
 * unusually long.
 */
import { expect, test } from 'vitest'
import {
  dayAhead,
  dzisIso,
  isoDateInDays,
  poczatekMiesiacaIso,
  warsawDate,
  warsawDateInDays,
  warsawToday,
} from './today'

// Warsaw is an hour ahead of UTC in winter, so this moment is 00:30 on 1 January there.
test('just after midnight in Warsaw the UTC day is still yesterday', () => {
  const now = new Date('2025-12-31T23:30:00Z')
  expect([warsawToday(now), warsawDateInDays(-1, now)]).toEqual(['2026-01-01', '2025-12-31'])
  expect([dzisIso(now), isoDateInDays(1, now), poczatekMiesiacaIso(now)]).toEqual([
    '2025-12-31',
    '2026-01-01',
    '2025-12-01',
  ])
})

// Month 9 is October. On a device set to Warsaw's time, adding 24 hours would only reach 23:30 on
// the same day.
test('the day of 25 hours counts as one day', () => {
  expect(warsawDateInDays(1, new Date(2026, 9, 25, 0, 30))).toBe('2026-10-26')
})

test.each([0, '', 'jutro', null])('%j has no Warsaw date', (time) => {
  expect(warsawDate(time)).toBe('')
})

// On 1 February the day after the beginning has not passed and is kept; on 2 February it has, so
// tomorrow is offered.
test.each([
  ['2026-01-31T22:00', '2026-02-01T08:00', '2026-02-01'],
  ['2026-01-31T22:00', '2026-02-02T08:00', '2026-02-03'],
])('a form that was begun at %s offers at %s, for what is to come, %s', (begunAt, now, day) => {
  expect(dayAhead(new Date(begunAt), new Date(now))).toBe(day)
})
