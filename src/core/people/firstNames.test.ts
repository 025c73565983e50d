import { expect, test } from 'vitest'
import { findFirstNames } from './firstNames'

test.each([
  ['anna, ANNA i Anna!', ['Anna']],
  ['(ŁUKASZ) oraz pawel', ['Łukasz', 'Pawel']],
  ['Spotkanie z panią Małgorzatą i Piotrem', []],
])('"%s" names %j', (text, names) => {
  expect(findFirstNames(text)).toEqual(names)
})
