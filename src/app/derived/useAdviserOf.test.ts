import { expect, test } from 'vitest'
import type { Adviser } from '@/core/records/user'
import { adviserFrom, advisersAmong } from './useAdviserOf'

const own: Adviser = { uid: 'ewa', email: 'ewa@biuro.pl', name: 'Ewa', language: 'cz' }
const profile = (id: string) => ({ id, email: `${id}@Biuro.pl`, name: id, role: 'Doradca' as const, orgId: 'biuro' })
const others = advisersAmong([
  { ...profile('anna'), language: 'de', rowPreferences: { soldCategories: ['motor'] } },
  profile('piotr'),
  { ...profile('gone'), isBlocked: true },
])

test.each([
  ["the client's adviser", { agentUid: 'anna', agentEmail: 'former@biuro.pl' }, 'piotr', 'anna'],
  ['also where only his address is known', { agentEmail: 'Anna@biuro.pl' }, 'piotr', 'anna'],
  [
    'of one who was switched off, whom one works for',
    { agentUid: 'gone', agentEmail: 'gone@biuro.pl' },
    'piotr',
    'piotr',
  ],
  ['of a new client, whom one works for', undefined, 'piotr', 'piotr'],
  ['of a new client, oneself', undefined, undefined, 'ewa'],
  ['of a client without an adviser, oneself', {}, undefined, 'ewa'],
  ['of the own client, also while one works for another', { agentUid: 'ewa' }, 'piotr', 'ewa'],
])('%s', (_whose, client, bossUid, uid) => {
  expect(adviserFrom(own, others, bossUid)(client).uid).toBe(uid)
})
