/*
 * Plays two people who change the same record at once, and checks both the merged result and the
 * list of what the form would overwrite. A last test runs long lists through the merge of a
 * personal note.
 */
import { expect, test } from 'vitest'
import { mergeForm } from './mergeForm'
import { mergedNote } from './mergeNote'
import type { PersonalNote } from '../records/calendar'

/**
 * The common starting point: each case spreads its changes over this object, so a field that a
 * case leaves out counts as untouched.
 */
const opened = {
  note: 'a',
  until: '2026-01-01',
  tags: ['x', 'y'],
  rates: { life: 10, home: 20 },
  rows: [
    { id: 'pzu', until: '2026-01-01', name: 'PZU' },
    { id: 'warta', until: '2026-02-01', name: 'Warta' },
  ],
}
type Form = typeof opened
const rowsWith = (id: string, changes: object) =>
  opened.rows.map((row) => (row.id === id ? { ...row, ...changes } : row))

test.each<[string, Partial<Form>, Partial<Form>, Partial<Form>, unknown[]]>([
  ['different fields', { note: 'b' }, { until: '2027-01-01' }, { note: 'b', until: '2027-01-01' }, []],
  ['the same text', { note: 'b' }, { note: 'c' }, { note: 'b' }, ['c']],
  ['the same text alike', { note: 'b' }, { note: 'b' }, { note: 'b' }, []],
  ['words of a list', { tags: ['x', 'z'] }, { tags: ['x', 'y', 'w'] }, { tags: ['x', 'w', 'z'] }, []],
  [
    'a map',
    { rates: { life: 11, home: 20 } },
    { rates: { life: 10, home: 22 } },
    { rates: { life: 11, home: 22 } },
    [],
  ],
  [
    'different rows',
    { rows: rowsWith('warta', { until: '2028-01-01' }) },
    { rows: [...rowsWith('pzu', { until: '2027-01-01' }), { id: 'new', until: '', name: 'Uniqa' }] },
    {
      rows: [
        { id: 'pzu', until: '2027-01-01', name: 'PZU' },
        { id: 'warta', until: '2028-01-01', name: 'Warta' },
        { id: 'new', until: '', name: 'Uniqa' },
      ],
    },
    [],
  ],
  [
    'a row that was taken out here and changed there',
    { rows: opened.rows.slice(1) },
    { rows: rowsWith('pzu', { until: '2027-01-01' }) },
    { rows: opened.rows.slice(1) },
    [{ id: 'pzu', until: '2027-01-01', name: 'PZU' }],
  ],
])('two people change %s', (_what, mine, theirs, result, replaced) => {
  const merged = mergeForm({ opened, edited: { ...opened, ...mine } }, { ...opened, ...theirs })
  expect(merged.merged).toEqual({ ...opened, ...result })
  // Only the values are compared here, not the places. For a conflict inside a row the whole
  // stored row is reported, so the reader can tell which one it was.
  expect(merged.replaced.map((one) => one.theirs)).toEqual(replaced)
})

test('endless lists are merged in the time of a short one: whoever writes such a note holds up nobody', () => {
  // These rows have no `id`, so they are compared by content, and within one list they are all
  // equal.
  const rows = (text: string) => Array.from({ length: 8000 }, () => ({ text, done: false }))
  const tags = (letter: string) => Array.from({ length: 8000 }, (_, n) => `${letter}${n}`)
  const note = (text: string) => ({ items: rows(text), tags: tags(text) }) as unknown as PersonalNote
  const merged = mergedNote({ ...note('b'), over: note('a') } as PersonalNote, note('c'))
  // The letters differ between the versions, so nothing of the opened lists survives and 8000
  // entries from each side add up to 16,000. Comparing each entry with each would take 64 million
  // steps per list.
  expect(merged).toMatchObject({ items: { length: 16_000 }, tags: { length: 16_000 } })
})
