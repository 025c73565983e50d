/*
 * Checks the line merge on short texts where each word stands for one line: separate changes are
 * combined, and overlapping ones keep both versions, theirs first.
 */
import { expect, test } from 'vitest'
import { mergeLines } from './mergeLines'

test.each([
  ['different lines', 'a b c', 'a b C', 'A b c', 'A b C'],
  ['lines at the end', 'a', 'a mine', 'a theirs', 'a theirs mine'],
  ['the same line', 'a b c', 'a mine c', 'a theirs c', 'a theirs mine c'],
  ['one takes out what the other changes', 'a b c', 'a', 'a B c', 'a B c'],
  ['an empty text', '', 'mine', 'theirs', 'theirs mine'],
])('%s', (_what, before, mine, theirs, merged) => {
  const inLines = (words: string) => words.replaceAll(' ', '\n')
  expect(mergeLines(inLines(before), inLines(mine), inLines(theirs))).toBe(inLines(merged))
})
