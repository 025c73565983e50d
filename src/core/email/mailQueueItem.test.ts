/*
 * Queues one mail as a campaign and as an office mail, checking the cleaned addresses and the two
 * ways of dating.
 */
import { expect, test } from 'vitest'
import { serverTime } from '../database/documents'
import { newMailQueueItem } from './mailQueueItem'

const mail = { to: ' Klient@Poczta.pl', sender: { uid: 'u1', email: 'Agent@biuro.pl' }, template: {} }

test.each([
  ['MARKETING', serverTime()],
  ['SECRETARIAT_POLL', '1970-01-01T00:00:01.000Z'],
] as const)('a %s mail is dated as its lists expect', (scenario, createdAt) => {
  // The moment 1000 is one second after the epoch. The sender has no name, so `agentName` falls
  // back to the address.
  expect(newMailQueueItem({ ...mail, scenario }, 1000)).toMatchObject({
    to: 'klient@poczta.pl',
    from: 'agent@biuro.pl',
    agentName: 'agent@biuro.pl',
    createdAt,
  })
})
