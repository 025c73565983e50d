/*
 * Checks which names are found in running text, and which single word of a client's full name
 * serves for a greeting.
 */
import { expect, test } from 'vitest'
import { findFirstNames, greetedBy } from './firstNames'

test.each([
  ['anna, ANNA i Anna!', ['Anna']],
  ['(ŁUKASZ) oraz pawel', ['Łukasz', 'Pawel']],
  ['Spotkanie z panią Małgorzatą i Piotrem', []],
])('"%s" names %j', (text, names) => {
  expect(findFirstNames(text)).toEqual(names)
})

// The apostrophe comes back as it was typed, though names are compared with a plain one.
test.each([
  ["В'ячеслав Дем’яненко", "В'ячеслав"],
  ['ДЕМ’ЯНЕНКО В’ЯЧЕСЛАВ', 'В’ячеслав'],
  ['Дем`яненко В`ячеслав', 'В`ячеслав'],
  ['Гнатюк Олександр', 'Олександр'],
  ["Sinéad O'Neill", 'Sinéad'],
  ['WERNER ANNA', 'Anna'],
  ["„Lis” Anna 'Ania' Kos", 'Anna'],
])('%s is greeted as "%s"', (name, greeted) => {
  expect(greetedBy(name)).toBe(greeted)
})
