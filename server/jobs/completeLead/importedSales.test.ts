import { expect, test } from 'vitest'
import { countedSales, withSalesNoted } from '@/core/policies/sales'
import type { LeadFields } from '@/core/records/lead'
import { localDateKey } from '@/core/time/today'
import { withoutSaleOfImport } from './importedSales'

const importedAt = '2026-01-05T09:00:00.000Z'
const ofImport: LeadFields = {
  ...{ status: 'Polisa sprzedana', agentUid: 'Anna', createdAt: importedAt },
  ...{ source: 'Import (Excel)', soldAt: importedAt, amount: '1200' },
}
const entered = (startDate: string): LeadFields => ({
  ...ofImport,
  policies: [{ id: '1', premium: 1200, startDate, soldAt: importedAt, soldBy: 'Anna' }],
})

test.each<[what: string, lead: LeadFields, day?: string]>([
  ['no policy', ofImport],
  ['a policy from before', entered('2025-11-01'), '2025-11-01'],
  ['a policy from after, which may have been sold', entered('2026-02-01'), '2026-01-05'],
  ['a true sale', { ...ofImport, history: [{ id: '1', date: importedAt, type: 'sold', content: '' }] }, '2026-01-05'],
  ['another source', { ...ofImport, source: 'WWW' }, '2026-01-05'],
])('a buyer whose import counted as a sale, now with %s', (_, lead, day) => {
  const mended = withoutSaleOfImport(withSalesNoted(lead))
  expect(countedSales(mended).map(({ time }) => localDateKey(time))).toEqual(day ? [day] : [])
  expect(withoutSaleOfImport(withSalesNoted(mended))).toBe(mended)
})
