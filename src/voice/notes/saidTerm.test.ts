/*
 * Checks the day and hour a model gave against the words it was given. Most tables ask whether the
 * words contradict that answer, so that it has to be asked about; the last one moves a January
 * date into the coming year. Fixed dates and an explicit language keep the relative words
 * predictable.
 */
import { expect, test } from 'vitest'
import { switchLanguage } from '@/core/texts/text'
import { dayAsSaid, inYearAhead, isOtherHour, isOtherThanTomorrow, isUnsureDay } from './saidTerm'

// 2027-03-09 is a Tuesday.
test.each([
  ['urlop 9 marca', '2027-03-09', false],
  ['urlop 9 marca', '2027-05-09', true],
  ['urlop 9 marca', '2027-03-19', true],
  ['urlop 9.03 o 19.30', '2027-03-10', true],
  ['raport na środę, a 9 marca urlop', '2027-03-09', false],
  ['raport na środę, a 9 marca urlop', '2027-01-06', false],
  ['raport na środę', '2027-01-07', true],
  ['ma 3 marki aut, oddzwonić', '2027-03-09', false],
])('for "%s" the day %s is to be asked about: %s', (words, day, isUnsure) => {
  expect(isUnsureDay(day, words)).toBe(isUnsure)
  // Even a doubtful day comes back unchanged here: a date in the words, such as "9 marca", keeps
  // dayAsSaid from replacing it.
  expect(dayAsSaid(day, words)).toBe(day)
})

test.each([
  ['spotkanie o 9', '19:00', true],
  ['spotkanie o 7', '19:00', false],
  ['przesuń z 10 na 13:30', '13:00', true],
  ['za kwadrans 9', '08:45', false],
  ['w południe', '12:00', false],
])('"%s" names another hour than %s: %s', (words, time, isOther) => {
  // Hours are compared modulo 12, so 7 fits 19:00 and 9 does not. For 8:45 the bare 9 fits as the
  // hour about to strike, and words without a figure contradict nothing.
  expect(isOtherHour(time, words)).toBe(isOther)
})

test.each([
  ['Spotkanie jutro o 19:15', '2027-01-16', true],
  ['Spotkanie pojutrze o 9', '2027-01-11', true],
  ['Spotkanie jutro o 19:15', '2027-01-11', false],
  ['Jutro oferta, spotkanie 16 stycznia', '2027-01-16', false],
  ['Jutro oferta, spotkanie w piątek', '2027-01-15', false],
  ['Jutro oferta, za dwa tygodnie telefon', '2027-01-24', false],
  ['Spotkanie o 19:15', '2027-01-16', false],
])('on 10 January "%s" is asked about when the model says %s: %s', (words, day, isOther) => {
  // Noon on the 10th makes "jutro" the 11th and "pojutrze" the 12th. Another day passes only if
  // the words name it or hold a vaguer term, such as "za dwa tygodnie".
  expect(isOtherThanTomorrow(day, words, new Date('2027-01-10T12:00'))).toBe(isOther)
})

test.each([
  ['de', 'Übermorgen um 9 Termin', '2027-01-11', true],
  ['de', 'Übermorgen um 9 Termin', '2027-01-12', false],
  ['de', 'Morgen um 9, zahlt 100 Euro im Monat', '2027-01-12', true],
  ['de', 'War heute Morgen hier, anrufen', '2027-01-18', false],
  ['de', 'Morgen Angebot, in zwei Wochen anrufen', '2027-01-24', false],
  ['de', 'Termin am 12. Jänner', '2027-01-13', true],
  ['de', 'Termin am 12. Jänner', '2027-01-12', false],
  ['en', 'Meet her the day after tomorrow', '2027-01-11', true],
  ['en', 'Meeting on January 12th at 3', '2027-01-13', true],
  ['en', 'Meeting on the 12th of January', '2027-01-12', false],
  ['en', 'In January 2 policies, ring on Friday', '2027-01-15', false],
  ['it', 'Domani alle 9', '2027-01-12', true],
] as const)('on 10 January "%s: %s" is asked about when the model says %s: %s', (language, words, day, isAsked) => {
  // The language has to be set before the checks, which build their words for tomorrow and for
  // months from the current locale on each call.
  switchLanguage(language)
  const now = new Date('2027-01-10T12:00')
  // One doubt is enough: a wrong date is caught by the first check, a missed "morgen" by the
  // second.
  expect(isUnsureDay(day, words, now) || isOtherThanTomorrow(day, words, now)).toBe(isAsked)
})

test.each([
  ['de', 'Termin am 7. Jänner um halb 5'],
  ['en', 'Meeting on January 7th at half past 4'],
  ['en', 'Meeting on the 7th of January'],
] as const)('in December the model’s January is that of the next year: %s, "%s"', (language, words) => {
  switchLanguage(language)
  // Of 2026-01-07 and 2027-01-07 the second is the first not before today. It lies 9 days ahead,
  // under the limit of 183.
  expect(inYearAhead('2026-01-07', words, '2026-12-29')).toBe('2027-01-07')
})
