import { expect, test } from 'vitest'
import {
  informacjeZgloszeniaZOwu,
  linkDoStronyOwu,
  nowyWpisZPomocnika,
  tekstDlaTowarzystwa,
  terminZgloszeniaZOwu,
} from './reportingRules'

test.each([
  ['2025-12-20', { liczba: 7 }, '2025-12-29'],
  ['2025-12-17', { liczba: 7, jednostka: 'dni' }, '2025-12-29'],
  ['2025-12-17', { liczba: 24, jednostka: 'godziny' }, ''],
  ['2025-12-17', { liczba: 0 }, ''],
  ['', { liczba: 7 }, ''],
])('an event of %s with %j is to be reported by "%s"', (day, entry, date) => {
  expect(terminZgloszeniaZOwu(day, entry)).toBe(date)
})

test('fields that the terms leave open give no entries', () => {
  const wspolne = {
    terminZgloszeniaSzkody: { wpisy: [{ cytat: 'niezwłocznie' }, { liczba: 7 }] },
    sposobZgloszenia: { brak: true, wpisy: [{ wartosc: 'telefon' }] },
  }
  expect(informacjeZgloszeniaZOwu({ wspolne })).toMatchObject({ termin: { liczba: 7 }, sposob: [], kontakt: [] })
  expect(informacjeZgloszeniaZOwu(null)).toBeNull()
  expect(informacjeZgloszeniaZOwu({ wspolne }, '', true), 'of another edition').toMatchObject({ termin: null })
})

test('the text for the insurer has a line for each value', () => {
  expect(tekstDlaTowarzystwa({ data: '2026-01-10', towarzystwo: 'Warta ', miejsce: ' ' })).toBe(
    'Towarzystwo: Warta\nData zdarzenia: 2026-01-10',
  )
})

test('an entry keeps nothing of a description that tells of somebody’s health', () => {
  const said = { dataZdarzenia: '2026-01-10', opis: 'Złamana ręka' }
  expect(nowyWpisZPomocnika({ ...said, osobowa: true })).toMatchObject({ type: '', opis: '', status: 'zgloszona' })
  expect(nowyWpisZPomocnika(said)).toMatchObject({ type: said.opis, opis: said.opis })
})

test('only web addresses become links to a page', () => {
  expect(linkDoStronyOwu('https://tu.example/owu.pdf', 3)).toBe('https://tu.example/owu.pdf#page=3')
  expect(linkDoStronyOwu('javascript:alert(1)', 3)).toBe('')
})
