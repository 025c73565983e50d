import { expect, test } from 'vitest'
import type { ComplaintRecord } from '@/core/records/exchange'
import type { Lead } from '@/core/records/lead'
import { boughtContacts } from '../useBoughtContacts'
import { activeListings, listedContacts, protectionStatus } from './myMarket'

const now = new Date('2026-03-20T12:00:00Z')
const hoursAgo = (hours: number) => new Date(now.getTime() - hours * 3_600_000).toISOString()

test.each([
  [{ purchasedAt: hoursAgo(7 * 24) }, true, 'Ochrona: 7d 2h'],
  [{ purchasedAt: hoursAgo(338) }, true, 'Ochrona: 0d 0h'],
  [{ purchasedAt: hoursAgo(339) }, false, 'Ochrona wygasła'],
  [{ purchasedAt: 'kiedyś' }, false, 'Ochrona wygasła'],
  [null, false, 'Brak ochrony'],
])('a purchase of %o is protected: %s', (purchase, active, text) => {
  expect(protectionStatus(purchase, now)).toEqual({ active, text })
})

test('who bought a contact sees it, whoever has the client now', () => {
  const purchase = (leadId: string, hours: number) => ({ leadId, purchasedAt: hoursAgo(hours) }) as ComplaintRecord
  const leads: Lead[] = [
    { id: 'GIELDA_own', purchasedAt: hoursAgo(5) },
    { id: 'GIELDA_colleagues', purchasedAt: hoursAgo(1) },
    { id: 'older', source: 'GIEŁDA' },
  ]
  const contacts = boughtContacts([purchase('GIELDA_own', 5), purchase('GIELDA_given', 2)], leads)
  expect(contacts.map(({ id, lead }) => [id, !!lead])).toEqual([
    ['GIELDA_given', false],
    ['GIELDA_own', true],
    ['older', true],
  ])
})

test('a listing stays on offer until somebody else has it', () => {
  const listed: Lead = { id: 'GIELDA_1', agentUid: 'me', purchasedAt: hoursAgo(1), status: 'strefa_wymiany' }
  expect(activeListings('me', [listed, { ...listed, agentUid: 'buyer', status: 'Nowy' }])).toBe(1)
})

test('a seller sees each sale and each offer once, and no name of a client who was listed on', () => {
  const sale = (id: string, listingId: string, hours: number, more: object = {}) => ({
    ...{ id, listingId, at: hoursAgo(hours), sellerUid: 'me', owed: 4800, refundedAt: '' },
    ...more,
  })
  const leads: Lead[] = [
    { id: 'GIELDA_again', name: 'Anna', agentUid: 'buyer', purchasedAt: hoursAgo(2) },
    { id: 'GIELDA_offered', name: 'Ola', agentUid: 'me', purchasedAt: hoursAgo(90), updatedAt: hoursAgo(1) },
    { id: 'GIELDA_erased', name: 'Jan', agentUid: 'buyer', purchasedAt: hoursAgo(4) },
  ]
  const sales = [
    sale('first', 'again', 50),
    sale('second', 'again', 2),
    sale('listed on', 'gone', 3),
    sale('erased', 'erased', 4, { sellerForgotAt: hoursAgo(1) }),
  ]
  expect(listedContacts(leads, sales).map(({ id, lead }) => [id, lead?.name])).toEqual([
    ['GIELDA_offered', 'Ola'],
    ['second', 'Anna'],
    ['listed on', undefined],
    ['erased', undefined],
    ['first', undefined],
  ])
})
