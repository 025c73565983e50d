import { expect, test } from 'vitest'
import type { LeadGieldy } from '@/core/records/exchange'
import { describeMarketLead, filterMarketLeads, marketPrice, noMarketFilters, timeAgoBadge } from './marketLead'

const now = Date.parse('2026-03-20T12:00:00Z')
const ago = (minutes: number) => new Date(now - minutes * 60_000).toISOString()

test.each([
  [4, 'przed chwilą', true],
  [-30, 'przed chwilą', true],
  [5, '5 min temu', true],
  [90, '1 godz. temu', true],
  [6 * 60, '6 godz. temu', false],
  [30 * 60, 'wczoraj', false],
  [50 * 60, '2 dni temu', false],
])('a listing of %i minutes ago reads "%s"', (minutes, tekst, pilne) => {
  expect(timeAgoBadge(ago(minutes), now)).toMatchObject({ tekst, pilne })
})

const shown = (lead: Partial<LeadGieldy>, filters: object) =>
  filterMarketLeads([{ id: 'a', ...lead }], { ...noMarketFilters, ...filters }).length === 1

test.each<[Partial<LeadGieldy>, object, boolean]>([
  [{ basePrice: '12,5' }, { priceFrom: '12' }, true],
  [{ basePrice: '12,5' }, { priceTo: '12' }, false],
  [{}, { priceFrom: '50', priceTo: '50' }, true],
  [{}, { ageFrom: '30' }, false],
  [{ clientAge: 'ok. 35 lat' }, { ageFrom: '30' }, true],
  [{ location: 'Nowy Sącz' }, { region: 'Małopolskie' }, true],
  [{ location: 'Pcim' }, { region: 'Małopolskie' }, false],
])('%o under the filter %o: %s', (lead, filters, passes) => {
  expect(shown(lead, filters)).toBe(passes)
})

test('what costs nothing costs the usual price, and a generated summary is no quotation', () => {
  expect([marketPrice({ id: 'a', basePrice: 0 }), marketPrice({ id: 'a' })]).toEqual([50, 50])
  const summary = { id: 'a', verifiedDesc: 'SZUKANA OCHRONA: życie', coverageScope: 'Życie', monthlyPremium: 90 }
  expect(describeMarketLead(summary)).toEqual({ tekst: 'Życie · 90\u00a0PLN', cytat: false })
  expect(describeMarketLead({ id: 'a' })).toEqual({ tekst: 'Brak danych', cytat: false })
})
