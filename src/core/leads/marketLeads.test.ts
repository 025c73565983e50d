import { expect, test } from 'vitest'
import { canComplainMarketLead } from './marketLeads'

const now = new Date('2026-03-20T12:00:00Z')
const hoursAgo = (hours: number) => new Date(now.getTime() - hours * 3_600_000).toISOString()

test.each([
  [{ id: 'GIELDA_1', createdAt: hoursAgo(338) }, true],
  [{ id: 'GIEŁDA_1', createdAt: hoursAgo(339) }, false],
  [{ id: 'a', source: 'GIEŁDA KELVO' }, true],
  [{ id: 'GIELDA_1', status: 'reklamacja' }, false],
  [{ id: 'GIELDA_1', status: 'strefa_wymiany' }, false],
  [{ id: 'GIELDA_1', status: 'Kontakt', adminComplaintDecision: 'Numer działa' }, false],
  [{ id: 'a', source: 'Ręcznie' }, false],
])('a complaint about %o: %s', (lead, isPossible) => {
  expect(canComplainMarketLead(lead, now)).toBe(isPossible)
})
