import { expect, test } from 'vitest'
import { getPublicHolidays } from './holidays'

test.each([
  ['pl', 'Wielkanoc', '2024-03-31'],
  ['pl', 'Wielkanoc', '2025-04-20'],
  ['pl', 'Boże Ciało', '2026-06-04'],
  ['pl', 'Wigilia Bożego Narodzenia', '2025-12-24'],
  ['ro', 'Paştele (Ziua 1)', '2026-04-12'],
  ['bg', 'Великден', '2024-05-05'],
  ['el', 'Καθαρά Δευτέρα', '2026-02-23'],
  ['nl', 'Koningsdag', '2025-04-26'],
  ['en', "New Year's Day", '2022-01-03'],
  ['en', 'Early May Bank Holiday', '2026-05-04'],
  ['en', 'Summer Bank Holiday', '2026-08-31'],
  ['en', 'Christmas Day', '2022-12-26'],
  ['en', 'Boxing Day', '2021-12-28'],
  ['en', 'Boxing Day', '2026-12-26'],
  ['tr', 'Ramazan Bayramı (2. Gün)', '2028-03-01'],
])('%s: %s falls on %s', (country, name, date) => {
  expect(getPublicHolidays(country, Number(date.slice(0, 4)))).toContainEqual({ date, name })
})

test.each([
  ['pl', 2024, 13],
  ['pl', 2025, 14],
  ['tr', 2026, 14],
  ['tr', 2024, 7],
  ['cs', 2026, 0],
])('%s has in %i %i holidays', (country, year, count) => {
  expect(getPublicHolidays(country, year)).toHaveLength(count)
})
