import { expect, test } from 'vitest'
import { poprawnyEmail } from './emails'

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
