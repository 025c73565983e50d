/*
 * Checks which typed words confirm the erasing of a client when the screen is in Greek or Turkish,
 * with the language set back to Polish after each case.
 */
import { afterEach, expect, test } from 'vitest'
import { addCatalogue, switchLanguage } from '@/core/texts/text'
import { confirmsForgetting } from './forgetClient'

addCatalogue('pl', { './sek/OknoZapomnienia.json': { usuwam: 'USUWAM' } })
addCatalogue('el', { './sek/OknoZapomnienia.json': { usuwam: 'ΔΙΑΓΡΑΦΗ' } })
addCatalogue('tr', { './sek/OknoZapomnienia.json': { usuwam: 'SİL' } })
afterEach(() => switchLanguage('pl'))

// By Turkish rules 'sil' becomes 'SİL', where plain capitals would give 'SIL' and fail.
test.each([
  ['el', ' διαγραφή ', true],
  ['el', 'διαγραφη', true],
  ['el', 'usuwam', true],
  ['el', 'διαγραφ', false],
  ['tr', 'sil', true],
  ['tr', '', false],
] as const)('in %s the typed "%s" confirms: %s', (language, typed, confirms) => {
  switchLanguage(language)
  expect(confirmsForgetting(typed)).toBe(confirms)
})
