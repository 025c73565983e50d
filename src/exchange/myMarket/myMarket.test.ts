import { expect, test } from 'vitest'
import type { Lead } from '@/core/records/lead'
import { activeListings, protectionStatus, spentOn } from './myMarket'

const now = Date.parse('2026-03-20T12:00:00Z')
const hoursAgo = (hours: number) => new Date(now - hours * 3_600_000).toISOString()

test.each([
  [hoursAgo(6 * 24 + 23), true, 'Ochrona: 0d 1h'],
  [hoursAgo(168), false, 'Ochrona wygasła'],
  ['kiedyś', false, 'Ochrona wygasła'],
  [undefined, false, 'Brak ochrony'],
])('a purchase of %s is protected: %s', (purchasedAt, active, text) => {
  expect(protectionStatus(purchasedAt, now)).toEqual({ active, text })
})

test('a listing does not change what was paid, and stays on offer until somebody else has it', () => {
  const listed: Lead = {
    id: 'GIELDA_1',
    agentUid: 'me',
    purchasedAt: hoursAgo(1),
    status: 'strefa_wymiany',
    price: 90,
    beforeListing: { price: 40 },
  }
  const others: Lead[] = [
    { id: 'split', price: 70, settlementType: 'split' },
    { id: 'refunded', price: 30, status: 'archiwum' },
  ]
  expect(spentOn([listed, ...others])).toBe(50)
  expect(activeListings('me', [listed, { ...listed, agentUid: 'buyer', status: 'Nowy' }])).toBe(1)
})
