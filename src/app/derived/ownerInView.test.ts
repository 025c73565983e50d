import { expect, test } from 'vitest'
import type { ActingAs } from '@/core/records/secretariat'
import type { Coworker, SessionUser } from '@/core/records/user'
import { ownerInView } from './ownerInView'

const user = { uid: 'ewa', email: 'ewa@x.pl' } as SessionUser
const people = [
  { uid: 'ala', email: 'Ala@x.pl' },
  { uid: 'jan', email: 'jan@x.pl', isBlocked: true },
  user,
] as Coworker[]
const office = { user, widziCaleBiuro: true, isActuallyAdminMode: true, allUsersDisplayList: people }
const served = { bossUid: 'ola', bossEmail: 'ola@x.pl' } as ActingAs

test.each([
  ['an agent', 'ala@x.pl', null, 'ala'],
  ['one who is switched off', 'jan@x.pl', null, 'ewa'],
  ['the whole office', 'all', null, 'ewa'],
  ['an agent, while she works for an adviser', 'ala@x.pl', served, 'ola'],
])('a manager who has %s in view enters clients for %4$s', (_, selectedAgentFilter, actingAs, uid) => {
  expect(ownerInView({ ...office, selectedAgentFilter, actingAs }).uid).toBe(uid)
})
