import { expect, test } from 'vitest'
import { resolveRelativeDates } from './resolveRelativeDates'

const wednesday = new Date(2025, 11, 17, 10)

test.each([
  ['Dziś, nie Jutro', 'Dziś (17.12.2025), nie jutro (18.12.2025)'],
  ['pojutrze', 'pojutrze (19.12.2025)'],
  ['W ŚRODĘ lub we wtorek.', 'W ŚRODĘ (24.12.2025) lub we wtorek (23.12.2025).'],
  ['za 18 dni', 'za 18 dni (04.01.2026)'],
  ['W przyszłym tygodniu', 'w przyszłym tygodniu (ok. 24.12.2025)'],
  ['za tydzień, za miesiąc', 'za tydzień (24.12.2025), za miesiąc (17.01.2026)'],
])('%s', (text, resolved) => {
  expect(resolveRelativeDates(text, wednesday)).toBe(resolved)
})

test.each(['dzisiejszy', 'Kraków środa', 'za 2 dzień', 'za 99999999999 dni'])('"%s" gains no date', (text) => {
  expect(resolveRelativeDates(text, wednesday)).toBe(text)
})
