import { expect, test } from 'vitest'
import { readBackup } from './backup'

test.each([
  ['no JSON', 'x'],
  ['another program', '{"leads":[]}'],
  ['a later version', '{"exportVersion":4,"leads":[]}'],
  ['nothing worth restoring', '{"exportVersion":2}'],
  ['a record without an id', '{"exportVersion":2,"leads":[{"name":"Anna"}]}'],
  ['a list that is none', '{"exportVersion":2,"leads":[],"users":{}}'],
])('a file of %s is refused whole', (_what, text) => {
  expect(() => readBackup(text)).toThrow('kopi')
})

test('an older backup names the offices differently', () => {
  const text = '{"exportVersion":1,"leads":[{"id":"a"}],"companies":[{"id":"b"}],"theme":"dark"}'
  expect(readBackup(text)).toEqual({ leads: [{ id: 'a' }], organizations: [{ id: 'b' }] })
})
