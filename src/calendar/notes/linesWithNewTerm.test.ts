import { expect, test } from 'vitest'
import { linesWithNewTerm } from './linesWithNewTerm'

const dentist = 'jutro 15:00 dentysta'

test.each([
  ['nothing changes', dentist, dentist, ''],
  ['the note is new', '', `${dentist}\nzabrać kartę`, dentist],
  ['a word without a day is added', dentist, `${dentist}, zabrać kartę`, ''],
  ['another line is added', dentist, `${dentist}\npiątek 9:00 urząd`, 'piątek 9:00 urząd'],
  ['another line names the same day', dentist, `${dentist}\njutro odebrać paczkę`, 'jutro odebrać paczkę'],
  ['the hour changes', dentist, 'jutro 16:00 dentysta', 'jutro 16:00 dentysta'],
])('when %s', (_case, before, after, unread) => {
  expect(linesWithNewTerm(before, after)).toBe(unread)
})
