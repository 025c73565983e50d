import { expect, test } from 'vitest'
import { goalPeriodRange, monthEnd, monthStart, poczatekTygodnia, tydzienPodsumowania, zakresMiesiaca } from './periods'

const sunday = new Date(2026, 2, 29, 15)

test('a Sunday belongs to the week that began six days earlier', () => {
  expect(poczatekTygodnia(sunday)).toBe(new Date(2026, 2, 23).getTime())
  expect(goalPeriodRange('week', sunday)).toEqual({ from: '2026-03-23', to: '2026-03-29' })
})

test('months run to their last day', () => {
  expect(goalPeriodRange('month', sunday)).toEqual({ from: '2026-03-01', to: '2026-03-31' })
  expect(zakresMiesiaca(sunday, -1).do).toBe(new Date(2026, 1, 28, 23, 59, 59, 999).getTime())
  expect(monthEnd('2024-02')).toEqual(new Date(2024, 1, 29, 23, 59, 59))
  expect(monthStart('luty').getTime()).toBeNaN()
})

test.each([
  ['2026-02-12', '2026-W06'],
  ['2026-02-13', '2026-W07'],
  ['2026-02-15', '2026-W07'],
  ['2026-02-16', '2026-W07'],
  ['2027-01-01', '2026-W53'],
  ['2026-01-02', '2026-W01'],
])('on %s the summary of %s is due', (day, week) => {
  expect(tydzienPodsumowania(new Date(`${day}T12:00`))).toBe(week)
})
