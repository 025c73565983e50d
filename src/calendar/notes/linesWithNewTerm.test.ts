/*
 * Pins down which lines of an edited note linesWithNewTerm gives back: those in which a day or an
 * hour is new. Each case holds the note before, the note after and the expected lines, empty for
 * none.
 */
import { expect, test } from 'vitest'
import { linesWithNewTerm } from './linesWithNewTerm'

const dentist = 'jutro 15:00 dentysta'

// "o 16" is new as a whole and marks an hour, while in "16 teczek" only a bare 16 is new, which
// marks no time.
test.each([
  ['nothing changes', dentist, dentist, ''],
  ['the note is new', '', `${dentist}\nzabrać kartę`, dentist],
  ['a word without a day is added', dentist, `${dentist}, zabrać kartę`, ''],
  ['another line is added', dentist, `${dentist}\npiątek 9:00 urząd`, 'piątek 9:00 urząd'],
  ['another line names the same day', dentist, `${dentist}\njutro odebrać paczkę`, 'jutro odebrać paczkę'],
  ['the hour changes', dentist, 'jutro 16:00 dentysta', 'jutro 16:00 dentysta'],
  ['an hour without minutes changes', 'jutro o 15 dentysta', 'jutro o 16 dentysta', 'jutro o 16 dentysta'],
  ['the day of the month changes', '8 stycznia dentysta', '9 stycznia dentysta', '9 stycznia dentysta'],
  ['a comma is added behind the hour', 'jutro o 15 dentysta', 'jutro o 15, dentysta', ''],
  ['a phone number is added before the day', 'Ewa jutro o 15', 'Ewa 600100200 jutro o 15', ''],
  ['another number changes', 'jutro kupić 15 teczek', 'jutro kupić 16 teczek', ''],
])('when %s', (_case, before, after, unread) => {
  expect(linesWithNewTerm(before, after)).toBe(unread)
})
