/*
 * Checks how questions about one token share their runs: `checkToken` counts its calls and pauses
 * before it answers, so the later questions arrive while the first is still under way.
 */
import { expect, test } from 'vitest'
import type { Session } from '../accounts/session'
import type { Reader } from '../database/contract'
import { createIdentify } from './identify'

const documents: Reader = { find: async () => null, list: async () => [] }
const session = { uid: 'ola', email: 'ola@kelvo.example', isEnded: false, visit: null } as Session

test('a hundred questions at once cost two looks, and none asked after a sign-out is answered from before it', async () => {
  let looks = 0
  let isSignedIn = true
  const identify = createIdentify({
    documents,
    countSearch: async () => true,
    async checkToken() {
      looks++
      // Read before the pause, so the first run still carries the session when the sign-out comes.
      const found = isSignedIn ? session : null
      await new Promise(setImmediate)
      return found
    },
  })
  const first = identify('token')
  isSignedIn = false
  const later = await Promise.all(Array.from({ length: 100 }, () => identify('token')))
  expect((await first)?.uid).toBe('ola')
  expect([...new Set(later)]).toEqual([null])
  expect(looks).toBe(2)

  // An earlier null isn't kept once its run has ended.
  isSignedIn = true
  expect((await identify('token'))?.uid).toBe('ola')
})
