import { expect, test } from 'vitest'
import { poprawnyEmail, readAddress, toLowerTrimmed } from './emails'

test.each([
  ['anna.nowak+polisy@biuro.com.pl', true],
  ['anna@biuro', false],
  ['anna@biuro.p', false],
  ['anna@nowak@biuro.pl', false],
  ['anna@biuro.pl\nBcc: x', false],
  [`${'a'.repeat(112)}@biuro.pl`, false],
])('%j is an address: %s', (email, isValid) => {
  expect(poprawnyEmail(email)).toBe(isValid)
})

test('an address that a Turkish keyboard has begun with a capital is the same one', () => {
  expect([readAddress('İpek@biuro.pl'), toLowerTrimmed(' İpek@biuro.pl')]).toEqual(['ipek@biuro.pl', 'ipek@biuro.pl'])
})
