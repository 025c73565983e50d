import { expect, test } from 'vitest'
import { isOccasion } from './composeSms'

test.each([
  ['1988-02-29', '2028-02-29', true],
  ['1988-02-29', '2028-03-01', false],
  ['1988-02-29', '2027-02-28', false],
  ['1988-02-29', '2027-03-01', true],
  ['1988-03-01', '2027-03-01', true],
  ['1980-01-01', '2027-01-01', true],
  ['12.05.80', '2027-05-12', true],
  ['1980', '2027-01-01', false],
])('whoever was born on %s has a birthday on %s: %s', (birthdate, day, hasOne) => {
  expect(isOccasion.Birthday({ birthdate }, day)).toBe(hasOne)
})
