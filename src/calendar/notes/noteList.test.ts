import { expect, test } from 'vitest'
import { noteDateLabel, noteExcerpt, visibleNotes } from './noteList'
import { emptyNote } from './noteTools'

const notes = [
  { id: 'undated' },
  { id: 'edited', content: 'Zakup auta', createdAt: '2026-01-01T10:00:00Z', lastEdit: '2026-03-01T10:00:00Z' },
  { id: 'list', isChecklist: true, items: [{ text: 'KUP toner' }], createdAt: '2026-04-01T10:00:00Z' },
  { id: 'pinned', title: 'Stawki', isPinned: true, createdAt: '2020-01-01T10:00:00Z' },
].map((note) => ({ ...emptyNote, ...note }))

test.each([
  ['', 'all', ['pinned', 'list', 'edited', 'undated']],
  ['Kup', 'all', ['list', 'edited']],
  ['kup', 'notes', ['edited']],
  ['', 'checklists', ['list']],
  ['staw', 'pinned', ['pinned']],
] as const)('the search "%s" in %s shows %j', (search, filter, ids) => {
  expect(visibleNotes(notes, search, filter).map(({ id }) => id)).toEqual(ids)
})

test('a small card shows the day of the last edit and at most 160 characters', () => {
  expect([notes[1], notes[0], { ...emptyNote, lastEdit: 'kiedyś' }].map(noteDateLabel)).toEqual(['1 mar', '', ''])
  const longest = 'a'.repeat(160)
  expect([longest, `${longest}b`].map(noteExcerpt)).toEqual([longest, `${longest}…`])
})
