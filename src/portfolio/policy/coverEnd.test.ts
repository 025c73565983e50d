import { expect, test } from 'vitest'
import { endAfter, endAtAge } from './coverEnd'

test.each([
  ['2024-02-29', { years: 10 }, '2034-02-28'],
  ['2024-01-01', { days: 30 }, '2024-01-30'],
  ['2024-03-10', { days: 30 }, '2024-04-08'],
  ['wiosną', { days: 30 }, ''],
  ['', { years: 1 }, ''],
])('from "%s" %j lead to "%s"', (start, period, end) => {
  expect(endAfter(start, { ...period, labelKey: '' })).toBe(end)
})

test.each([
  ['1970-05-10', 65, '2035-05-10'],
  ['1980-02-29', 65, '2045-03-01'],
  ['10.05.70', 65, '2035-05-10'],
  ['1970', 65, ''],
])('who was born on "%s" turns %i on "%s"', (birthdate, age, birthday) => {
  expect(endAtAge(birthdate, age)).toBe(birthday)
})
