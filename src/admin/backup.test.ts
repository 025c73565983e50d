/*
 * Checks how backup files are read and how records are split, on small made-up data and without
 * calling the server.
 */
import { expect, test } from 'vitest'
import { inParts, readBackup } from './backup'

// In the last row `leads` is sound, so `users` alone must get the whole file refused.
test.each([
  ['no JSON', 'x'],
  ['another program', '{"leads":[]}'],
  ['a later version', '{"exportVersion":4,"leads":[]}'],
  ['nothing worth restoring', '{"exportVersion":2}'],
  ['a record without an id', '{"exportVersion":2,"leads":[{"name":"Anna"}]}'],
  ['a list that is none', '{"exportVersion":2,"leads":[],"users":{}}'],
])('a file of %s is refused whole', (_what, text) => {
  expect(() => readBackup(text, ['organizations', 'leads', 'users'])).toThrow('kopi')
})

test('an older backup names the offices differently', () => {
  // `companies` becomes `organizations`, `theme` is dropped, and the missing `users` stays absent.
  const text = '{"exportVersion":1,"leads":[{"id":"a"}],"companies":[{"id":"b"}],"theme":"dark"}'
  expect(readBackup(text, ['organizations', 'leads', 'users'])).toEqual({
    leads: [{ id: 'a' }],
    organizations: [{ id: 'b' }],
  })
})

test('a backup is restored in parts that the server takes, however large its records are', () => {
  const record = (id: number, size: number) => ({ id: String(id), notes: 'x'.repeat(size) })
  const small = Array.from({ length: 401 }, (_, id) => record(id, 10))
  const large = Array.from({ length: 5 }, (_, id) => record(id, 2_000_000))
  // Small records meet the limit of 200 in a part. Large ones meet the limit of letters: two make
  // about 4 million, a third would exceed 5 million.
  expect(inParts(small).map(({ length }) => length)).toEqual([200, 200, 1])
  expect(inParts(large).map(({ length }) => length)).toEqual([2, 2, 1])
  expect(inParts(large).flat()).toEqual(large)
  expect(inParts([])).toEqual([])
})
