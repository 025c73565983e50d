import { expect, test } from 'vitest'
import type { LeadFields } from '@/core/records/lead'
import { isGoldenLead } from './isGoldenLead'

test.each<[LeadFields, boolean]>([
  [{ leadScore: 8 }, true],
  [{ leadScore: 7.9 }, false],
  [{ leadScore: 10, aiSummary: '{"score":10}' }, true],
  [{ leadScore: 10, status: 'Nowy' }, false],
  [{ leadScore: 70, status: 'Umówiony', aiSummary: '{"score":3}' }, false],
  [{ leadScore: 9, deleted: true }, false],
  [{ leadScore: 9, isSystemHidden: true }, false],
])('%o is golden: %s', (lead, isGolden) => {
  expect(isGoldenLead(lead)).toBe(isGolden)
})
