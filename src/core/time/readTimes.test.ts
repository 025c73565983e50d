import { expect, test } from 'vitest'
import { ServerTime } from '../database/documents'
import {
  ageFromBirthdate,
  birthDay,
  dataIsoZTekstu,
  koniecDnia,
  memberAge,
  normalizeDateInput,
  odczytajCzasMs,
  parsujDate,
} from './readTimes'

test.each([
  [new ServerTime(1500), 1500],
  [{ seconds: 2 }, 2000],
  [new Date(3000), 3000],
  ['1970-01-01T00:00:04Z', 4000],
  [{ seconds: 0 }, null],
  ['jutro', null],
  [undefined, null],
])('the stored time %j is %j ms', (time, ms) => {
  expect(odczytajCzasMs(time)).toBe(ms)
})

test.each(['5.3.2026', '05/03/2026', '2026-03-05', '2026-03-04T23:00:00Z'])(
  '%s is the local midnight of 5 March',
  (text) => {
    expect(parsujDate(text)).toBe(new Date(2026, 2, 5).getTime())
  },
)

test('a day ends at its own midnight, also when the clocks change', () => {
  expect(koniecDnia('2026-03-29')).toBe(new Date(2026, 2, 30).getTime() - 1)
  expect(koniecDnia('45.13.2026')).toBeNull()
})

test.each([
  ['15 06 1985', '1985-06-15', ''],
  ['5.6.1985', '1985-06-05', '1985-06-05'],
  ['1985-06-15', '1985-06-15', '1985-06-15'],
  ['1.10.2024 r.', '2024-10-01', '2024-10-01'],
  ['5 czerwca 1985', '1985-06-05', ''],
  ['45 lat', '45 lat', ''],
])('%s is entered as %s and found as "%s"', (text, entered, found) => {
  expect([normalizeDateInput(text), dataIsoZTekstu(text)]).toEqual([entered, found])
})

const now = new Date(2026, 5, 29)

test.each([
  ['45 lat', 45],
  ['45L.', 45],
  ['0', null],
  ['120', null],
  ['1985', 40],
  ['1985-06-29', 41],
  ['30/6/1985', 40],
  ['30.06.85', 40],
  ['2.5.26', null],
  ['31.02.1990', 36],
  ['1990-13-01', null],
  ['około 40', null],
])('the birth date "%s" gives the age %j', (text, age) => {
  expect(ageFromBirthdate(text, now)).toBe(age)
})

test('an insured baby is 0 years old', () => {
  expect([memberAge('2026-01-10', now), memberAge('2.5.26', now), memberAge('', now)]).toEqual([0, 0, null])
})

test.each([
  [' 1980-05-12 ', '1980-05-12'],
  ['12.5.1980 r.', '1980-05-12'],
  ['12/05/80', '1980-05-12'],
  ['12.05.27', '1927-05-12'],
  ['29353', '1980-05-12'],
  ['12 maja 1980 r.', '1980-05-12'],
  ['1980', ''],
  ['45 lat', ''],
  [undefined, ''],
])('"%s" on a card is the day of birth "%s"', (text, day) => {
  expect(birthDay(text, now)).toBe(day)
})
