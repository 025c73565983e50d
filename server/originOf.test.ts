import { expect, test } from 'vitest'
import { originOf } from './originOf'

test.each([
  ['203.0.113.7', '203.0.113.7'],
  ['::ffff:203.0.113.7', '203.0.113.7'],
  ['2001:db8:1:2:aaaa:bbbb:cccc:dddd', '2001:db8:1:2::'],
  ['2001:db8:1:3::1', '2001:db8:1:3::'],
  ['unknown', 'unknown'],
])('%s counts as %s', (ip, origin) => {
  expect(originOf(ip)).toBe(origin)
})
