import { expect, test } from 'vitest'
import { type LoadedLead, withLeadDefaults } from '@/core/records/lead'
import { noPortfolioFilter, pageOf, portfolioClients, portfolioSources } from './portfolioList'

const sold = 'Polisa sprzedana'
const clients: LoadedLead[] = [
  { id: 'undated', status: sold, source: 'Polecenie' },
  { id: 'new', status: 'Nowy' },
  {
    id: 'undone',
    status: 'Kontakt',
    source: 'Targi',
    activePolicy: { startDate: '2024-01-01', policyStatus: 'unpaid' },
  },
  {
    id: 'two',
    status: sold,
    source: 'Facebook',
    activePolicy: { startDate: '2025-01-01' },
    policies: [
      { startDate: '2025-01-01', members: [{ name: 'Ola Kos', relation: 'Córka' }] },
      { startDate: '1.5.2026', policyCategory: 'motor', vehiclePlate: 'PO 12345', policyStatus: 'followup' },
    ],
  },
  { id: 'firm', status: sold, clientType: 'Instytucja' },
  { id: 'binned', status: sold, deleted: true },
].map((lead) => withLeadDefaults(lead as LoadedLead))

const idsOf = (leads: LoadedLead[]) => leads.map(({ id }) => id)

test.each([
  [{}, ['two', 'undone', 'undated']],
  [{ search: 'po 123' }, ['two']],
  [{ search: 'po12345' }, ['two']],
  [{ search: 'córka' }, ['two']],
  [{ status: 'unpaid' }, ['undone']],
  [{ status: 'active' }, ['two', 'undated']],
  [{ status: 'followup' }, ['two']],
  [{ category: 'motor' }, ['two']],
  [{ source: 'Targi' }, ['undone']],
])('the filter %j shows the individual clients %j', (filter, ids) => {
  expect(idsOf(portfolioClients(clients, 'individual', { ...noPortfolioFilter, ...filter }))).toEqual(ids)
})

test('institutions have a list of their own, and only sales give sources', () => {
  expect(idsOf(portfolioClients(clients, 'group', noPortfolioFilter))).toEqual(['firm'])
  expect(portfolioSources(clients)).toEqual(['Facebook', 'Polecenie'])
})

test.each([
  [41, 2, { page: 2, pages: 3, first: 41, last: 41 }],
  [25, 2, { page: 1, pages: 2, first: 21, last: 25 }],
  [0, 2, { page: 0, pages: 0, first: 0, last: 0 }],
])('of %i clients, page %i shows %j', (count, wanted, shown) => {
  expect(pageOf(Array(count).fill('client'), wanted)).toMatchObject(shown)
})
