import { expect, test } from 'vitest'
import { dropEmptyItems, emptyNote, noteHasContent, sortChecklistItems } from './noteTools'

test('open items come first, each group in its order', () => {
  const items = [1, 2, 3, 4].map((id) => ({ id, completed: id % 2 === 1 }))
  expect(sortChecklistItems(items).map(({ id }) => id)).toEqual([2, 4, 1, 3])
})

test('blank texts are no content', () => {
  const items = [{ id: 1, text: '  ' }, { id: 2 }]
  expect(dropEmptyItems(items)).toEqual([{ id: 2 }])
  expect(noteHasContent({ ...emptyNote, title: ' ', items })).toBe(false)
  expect(noteHasContent({ ...emptyNote, items: [{ text: 'OWU' }] })).toBe(true)
})
