import { expect, test } from 'vitest'
import { withoutEntry } from './parameterEdits'
import { dataDecyzjiPl, nazwaPlikuZAdresu, nextVersionNumber } from './termsChanges'

test('removing the only value of a field says that the terms have none', () => {
  const dane = { wspolne: { termin: { wpisy: [{ liczba: 7 }] } }, zakresy: [{ kod: 'a' }, { kod: 'b' }] }
  expect(withoutEntry(dane, ['wspolne', 'termin', 'wpisy', 0]).wspolne).toEqual({ termin: { wpisy: [], brak: true } })
  expect(withoutEntry(dane, ['zakresy', 0]).zakresy).toEqual([{ kod: 'b' }])
  expect(dane.zakresy).toHaveLength(2)
})

test('versions are counted on, and files are called by their names', () => {
  expect([['v1', 'v10', 'v2'], [], ['stara']].map(nextVersionNumber)).toEqual([11, 1, 1])
  expect(dataDecyzjiPl(new Date(2026, 2, 5))).toBe('05.03.2026')
  expect(nazwaPlikuZAdresu('https://a.pl/owu%20dom.pdf')).toBe('owu dom.pdf')
  expect(nazwaPlikuZAdresu('https://a.pl/100%.pdf')).toBe('https://a.pl/100%.pdf')
})
