import { expect, test } from 'vitest'
import type { Lead } from '@/core/records/lead'
import { obliczSprzedazPoProduktach } from './salesByProduct'

const sold = (fields: Partial<Lead>): Lead => ({
  id: 'a',
  agentEmail: 'anna',
  status: 'Polisa sprzedana',
  soldAt: '2026-04-02T10:00',
  ...fields,
})
const salesOf = (karty: Lead[], profil = ['life', 'health']) =>
  obliczSprzedazPoProduktach({
    karty,
    odMs: Date.parse('2026-03-01T00:00'),
    doMs: Date.parse('2026-03-31T23:59'),
    kluczSprzedawcy: (_, { agentEmail }) => agentEmail,
    ludzie: [{ klucz: 'anna', profil }],
  })

test('every policy counts by its own start; kinds that nobody sells stand apart', () => {
  const lead = sold({
    policies: [
      { policyCategory: 'life', premium: '1 000,50', startDate: '2026-03-31' },
      { policyCategory: 'health', premium: 'brak', startDate: '2026-03-01' },
      { policyCategory: 'motor', premium: 200, startDate: '2026-03-05' },
      { policyCategory: 'life', premium: 900, startDate: '2026-03-05', policyStatus: 'resignation' },
      { policyCategory: 'life', premium: 900 },
    ],
  })
  const sales = salesOf([lead, sold({ agentEmail: 'stranger', soldAt: '2026-03-02' })])
  expect(sales.produkty).toEqual([
    { id: 'life', ile: 1, skladka: 1000.5 },
    { id: 'health', ile: 1, skladka: 0 },
  ])
  expect(sales.poza).toEqual({ ile: 1, skladka: 200 })
  expect(sales.razem).toEqual({ ile: 3, skladka: 1200.5 })
  expect(sales.agenci[0]).toMatchObject({ ile: 3, skladka: 1200.5 })
})

test("an institution's cover is group cover", () => {
  const lead = sold({ clientType: 'Instytucja', soldAt: '2026-03-02T10:00', activePolicy: { premium: 10 } })
  expect(salesOf([lead], ['group']).produkty).toEqual([{ id: 'group', ile: 1, skladka: 10 }])
})
