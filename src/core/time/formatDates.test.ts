import { afterEach, expect, test } from 'vitest'
import {
  dataGodzinaPl,
  dataPl,
  formatDateDMY,
  formatDateTime,
  formatExportDate,
  formatLongDay,
  formatRecentTime,
  formatShortDateTime,
  formatTimeWarsaw,
  monthName,
  terminKrotki,
  weekdayName,
} from './formatDates'
import { switchLanguage } from '../texts/text'

afterEach(() => switchLanguage('pl'))

test.each([
  [formatDateDMY, '05.01.2026', '', ''],
  [dataPl, '5.01.2026', '', ''],
  [dataGodzinaPl, '05.01, 14:45', '', ''],
  [formatShortDateTime, '5.01.2026, 14:45', '', ''],
  [formatDateTime, '05.01.2026, 14:45', '---', 'jutro'],
  [formatExportDate, '5.01.2026', 'Brak daty', 'Błędny format'],
  [terminKrotki, 'pon., 05.01, 14:45', '—', '—'],
  [formatTimeWarsaw, '14:45', '', ''],
] as const)('%o of a moment, of nothing and of nonsense', (format, ...texts) => {
  expect(['2026-01-05T13:45:00Z', null, 'jutro'].map((time) => format(time))).toEqual(texts)
})

test.each([
  ['2026-03-08T23:10:00Z', 'dziś 00:10'],
  ['2026-03-08T09:15:00Z', 'wczoraj 10:15'],
  ['2025-03-07T13:05:00Z', '07.03 14:05'],
  ['', ''],
])('the recent time %s reads "%s"', (time, text) => {
  expect(formatRecentTime(time, new Date('2026-03-09T12:00:00Z'))).toBe(text)
})

test.each([
  ['pl', ['Niedziela', 'Pn', 'Maj', 'maja', '']],
  ['cz', ['Neděle', 'Po', 'Květen', 'květen', 'Leden']],
] as const)('names of days and months follow the language %s', (language, names) => {
  switchLanguage(language)
  expect([weekdayName(0), weekdayName(1, 'short'), monthName(4), monthName(4, 'gen'), monthName(12)]).toEqual(names)
})

test('English dates are British, like their holidays', () => {
  switchLanguage('en')
  const time = '2026-05-04T12:05:00Z'
  expect([formatTimeWarsaw(time), formatLongDay(Date.parse(time))]).toEqual(['14:05', 'Monday 4 May'])
})
