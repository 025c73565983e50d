import { expect, test } from 'vitest'
import { canBeAnalysed, noteAnalysisText } from './noteAnalysis'
import { duplicateOf, editableNote, switchNoteKind, withDictatedText } from './noteEdits'
import { emptyNote } from './noteTools'

const items = [
  { id: 1, text: ' OWU', completed: true },
  { id: 2, text: ' ' },
  { id: 3, text: 'Wniosek' },
]
const checklist = { ...emptyNote, isChecklist: true, items }

test.each([
  ['OWU\n\n  Wniosek ', ['OWU', 'Wniosek']],
  [' \n', ['']],
])('the text %j becomes the open items %j', (content, texts) => {
  const open = texts.map((text) => ({ text, completed: false }))
  expect(switchNoteKind({ ...emptyNote, content })).toMatchObject({ isChecklist: true, content: '', items: open })
})

test('a checklist becomes the lines of its filled items', () => {
  expect(switchNoteKind(checklist)).toEqual({ ...emptyNote, content: ' OWU\nWniosek' })
})

test('dictated words extend a text, and are a new item of a checklist', () => {
  expect(withDictatedText({ ...emptyNote, content: 'Kawa' }, ' o piątej ').content).toBe('Kawa o piątej')
  expect(withDictatedText(checklist, ' Podpis ').items).toMatchObject([...items, { text: 'Podpis', completed: false }])
  expect(withDictatedText(checklist, ' ')).toBe(checklist)
})

test.each([
  ['Oferta', 'Oferta (kopia)'],
  ['', 'Kopia notatki'],
])('the copy of "%s" is called "%s", is not pinned and has no id', (title, copyTitle) => {
  const stored = { ...checklist, id: 'n1', title, isPinned: true }
  const copy = duplicateOf(stored)
  expect(copy).toMatchObject({ title: copyTitle, isPinned: false, items })
  expect(copy).not.toHaveProperty('id')
})

test('a stored note with gaps is filled in, each item with an id of its own', () => {
  const note = editableNote({ items: [{}, {}, { id: 7 }] })
  expect(note).toMatchObject({ title: '', content: '', color: 'white', items: [{ text: '' }, {}, { id: 7 }] })
  expect(new Set(note.items.map(({ id }) => id)).size).toBe(3)
})

test('the AI reads a note after the present moment, and is offered no blank one', () => {
  const now = new Date(2026, 2, 4, 9, 5, 7)
  expect(noteAnalysisText({ ...emptyNote, title: 'Kawa', content: 'jutro' }, now)).toBe(
    '(Dziś jest: środa, 4 marca 2026, godzina 09:05:07). Kawa. jutro',
  )
  expect(noteAnalysisText({ ...checklist, title: 'Pominięty' }, now)).toMatch(/\)\.  OWU\.  \. Wniosek$/)
  expect(canBeAnalysed({ ...emptyNote, title: ' ', content: '\n' })).toBe(false)
  expect(canBeAnalysed({ ...checklist, items: [{ text: '' }] })).toBe(true)
})
