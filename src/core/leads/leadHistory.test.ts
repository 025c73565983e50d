import { expect, test } from 'vitest'
import { arrayUnion } from '../database/documents'
import {
  daysSinceStatusChange,
  lastMeaningfulNote,
  statusChangeText,
  statusFromHistory,
  toHistoryArray,
} from './leadHistory'
import type { HistoryEntry } from '../records/lead'
import { czasSprzedazy, horizonGroup } from './sale'

const now = new Date('2026-03-20T12:00:00Z')
const entry = (content: string, fields: Partial<HistoryEntry> = {}): HistoryEntry => ({
  id: content,
  type: 'status',
  date: '2026-03-10T13:00:00Z',
  content,
  ...fields,
})

test.each([
  [statusChangeText('Umówiony'), 'Umówiony', 9],
  [statusChangeText('Brak kontaktu', ''), 'Brak kontaktu', 9],
  ['Zmieniono status na: Kontakt. Oddzwonić.', 'Kontakt', 9],
  ['Zmieniono status polisy na: Brak Składki. ', null, null],
])('"%s" announces %s', (content, status, days) => {
  expect(statusFromHistory(content)).toBe(status)
  expect(daysSinceStatusChange({ history: [entry(content)] }, now)).toBe(days)
})

test('history is read from a list, a wrapped list or a pending append', () => {
  const note = entry('notatka')
  for (const history of [[note], { vc: [note] }, arrayUnion(note)]) expect(toHistoryArray(history)).toEqual([note])
  for (const history of [null, 'tekst', {}]) expect(toHistoryArray(history)).toEqual([])
})

test('the last note skips deleted and routine entries and loses its status sentence', () => {
  const routine = [entry('usunięta', { deleted: true }), entry('ZAKTUALIZOWANO STAŁĄ NOTATKĘ')]
  expect(lastMeaningfulNote([entry('Zmieniono status na: Kontakt. Pyta o NNW.'), ...routine])).toBe('Pyta o NNW.')
  expect(lastMeaningfulNote(routine)).toBe('—')
})

test('a sale is dated by its newest readable entry, else by soldAt, else by the creation', () => {
  const times = { soldAt: '2026-02-01T00:00:00Z', createdAt: '2026-01-01T00:00:00Z' }
  const unusable = [
    entry('', { type: 'sold', deleted: true, date: '2026-03-15' }),
    entry('', { type: 'sold', date: '?' }),
  ]
  const sale = entry(statusChangeText('Polisa sprzedana'))
  expect(czasSprzedazy({ ...times, history: [sale, ...unusable] })).toBe(Date.parse(sale.date))
  expect(czasSprzedazy({ ...times, history: unusable })).toBe(Date.parse(times.soldAt))
  expect(czasSprzedazy({ createdAt: times.createdAt })).toBe(Date.parse(times.createdAt))
  expect(czasSprzedazy({})).toBeNull()
})

test.each([
  [90, 'g3'],
  [91, 'g6'],
  [181, 'g12'],
])('an opportunity in %i days belongs to %s', (days, group) => {
  expect(horizonGroup({ state: 'upcoming', start: new Date(now.getTime() + days * 86_400_000) }, now)).toBe(group)
})
