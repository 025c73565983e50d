import { expect, test } from 'vitest'
import { ServerTime } from '../database/documents'
import { isSupportAccessOpen } from './sessions'

const minute = (n: number) => new ServerTime(n * 60_000)

test.each([
  ['within five minutes', 5, 4, true],
  ['after five minutes, on a device whose clock is an hour fast', 65, 5, false],
  ['after its own end, on a device whose clock is slow', 2, 3, false],
])('a consent to a support visit, %s', (_when, expires, now, isOpen) => {
  expect(isSupportAccessOpen({ grantedAt: minute(0), expiresAt: minute(expires) }, minute(now).toMillis())).toBe(isOpen)
})
