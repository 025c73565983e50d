/*
 * Runs the scan over small JSON texts with a bound of 8 values and 4 levels, so that each row sits
 * near one limit or tests how strings are skipped.
 */
import { expect, test } from 'vitest'
import { isModestJson } from './isModestJson'

// The count starts at 1 and grows with each bracket and comma: the flat list of eight gives 1 + 1
// + 7 = 9 and fails. Commas and brackets inside strings do not count, even when the string never
// closes.
test.each<[string, boolean]>([
  ['{"a":[1,2,{"b":null}]}', true],
  ['[1,2,3,4,5,6,7,8]', false],
  ['[[[[[1]]]]]', false],
  [JSON.stringify({ text: '[[[[[[,,,,,,,,,,"\\' }), true],
  [JSON.stringify({ a: '"'.repeat(9), b: '\\', c: [1, [2]] }), true],
  ['["never closed ,,,,,,,,,,,,', true],
])('%s is within the bounds: %s', (text, isModest) => {
  expect(isModestJson(text, { values: 8, depth: 4 })).toBe(isModest)
})
