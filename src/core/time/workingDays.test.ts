/*
 * Checks the search for the next working day against Polish holidays, and the plain count of
 * weekdays.
 */
import { expect, test } from 'vitest'
import { dniRoboczeMiedzy, nextWorkingDayIso } from './workingDays'

// 4 April 2026 is the Saturday before Easter, so Sunday and Easter Monday are passed over as well.
// Christmas Eve is a holiday in 2025 but not in 2024.
test.each([
  ['2026-04-04', '2026-04-07'],
  ['2025-12-24', '2025-12-29'],
  ['2024-12-24', '2024-12-24'],
  ['2026-06-04', '2026-06-05'],
  ['2028-12-30', '2029-01-02'],
  ['jutro', ''],
])('a deadline on %s ends on "%s"', (day, workingDay) => {
  expect(nextWorkingDayIso(day)).toBe(workingDay)
})

test('forecasts count both ends and no weekends', () => {
  // Four full weeks give 20 days, and Monday the 30th and Tuesday the 31st make 22. The hours play
  // no part.
  expect(dniRoboczeMiedzy(new Date(2026, 2, 2, 18), new Date(2026, 2, 31, 8))).toBe(22)
  expect(dniRoboczeMiedzy(new Date(2026, 2, 3), new Date(2026, 2, 2))).toBe(0)
})
