import { expect, test } from 'vitest'
import { startingPasswordFault } from './startingPassword'

test.each([
  ['Haslo12!', 'Haslo12!', null],
  ['Haslo_12', 'Haslo_12', null],
  ['Hasło123', 'Hasło123', null],
  ['Haslo1!', 'Haslo1!', 'weak'],
  ['Haslooo!', 'Haslooo!', 'weak'],
  ['haslo12!', 'haslo12!', 'weak'],
  ['Haslo123', 'Haslo123', 'weak'],
  ['a', 'b', 'mismatch'],
])('%s repeated as %s: %s', (password, repeated, fault) => {
  expect(startingPasswordFault(password, repeated)).toBe(fault)
})
