import { expect, test } from 'vitest'
import { canComplainMarketLead } from './marketLeads'

const now = new Date('2026-03-20T12:00:00Z')
const hoursAgo = (hours: number) => new Date(now.getTime() - hours * 3_600_000).toISOString()

test.each([
  [{ status: 'KUPIONY', purchasedAt: hoursAgo(338) }, true],
  [{ status: 'KUPIONY', purchasedAt: hoursAgo(339) }, false],
  [{ status: 'KUPIONY', purchasedAt: '' }, false],
  [{ status: 'REKLAMACJA', purchasedAt: hoursAgo(1) }, false],
  [{ status: 'ODRZUCONA', purchasedAt: hoursAgo(1) }, false],
  [null, false],
] as const)('a complaint about %o: %s', (purchase, isPossible) => {
  expect(canComplainMarketLead(purchase, now)).toBe(isPossible)
})
