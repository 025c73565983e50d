/*
 * Checks the month's estimate with a table of cases, each with one sale on the tenth of some month
 * and the question what it earns in March 2026. A row names the month of the sale, the changes to
 * the policy and to the lead, and the two sums expected. The sale filter lets everything through,
 * so the conditions of the function itself decide the result.
 */
import { expect, test } from 'vitest'
import type { LeadFields } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import { estimateMonthEarnings } from './estimateMonthEarnings'

/**
 * Without a zone this is read as local time, so it is March wherever the tests run.
 */
const now = new Date('2026-03-15T12:00')
/**
 * On a premium of 1200, 50 percent gives 600 and the bonus adds 10 percent of that, 60: the 660 of
 * the first row.
 */
const rates = { commissionPercent: '50', bonusUpfront: '10', inkasoPercent: '10', groupCommissionPercent: '20' }
/**
 * Ten percent of 1200 is 120, and a twelfth of it is the 10 expected for April 2025.
 */
const inkaso: Policy = { commissionType: 'inkaso' }

test.each<[string, string, Policy, LeadFields, number, number]>([
  ['the rate and its bonus', '2026-03', {}, {}, 660, 0],
  ['nothing up front a month later', '2026-02', {}, {}, 0, 0],
  ['no bonus on a percent of its own', '2026-03', { commissionPercent: '10' }, {}, 120, 0],
  ['the group rate from a company', '2026-03', {}, { clientType: 'Instytucja' }, 240, 0],
  ["from the lead's amount without a premium", '2026-03', { premium: '' }, { amount: '2 000,00' }, 1100, 0],
  ['a twelfth eleven months on', '2025-04', inkaso, {}, 0, 10],
  ['nothing twelve months on', '2025-03', inkaso, {}, 0, 0],
  ['nothing before its month', '2026-04', inkaso, {}, 0, 0],
  ['in the month in which it became active', '2026-01', { activeSince: '2026-03-02' }, {}, 660, 0],
  ['nothing any more in that of its sale', '2026-03', { activeSince: '2026-04-01' }, {}, 0, 0],
  ['nothing before its sale counts', '2026-04', { activeSince: '2026-03-02' }, {}, 0, 0],
  ['nothing while it is not active', '2026-03', { policyStatus: 'processing' }, {}, 0, 0],
  ['nothing in the archive', '2026-03', {}, { deleted: true }, 0, 0],
])('a policy earns %s', (_, month, policy, fields, upfrontTotal, inkasoTotal) => {
  // The row's policy is spread last, so it can replace the premium, even with an empty one.
  const activePolicy = { premium: '1200', ...policy }
  const lead = { id: 'a', status: 'Polisa sprzedana', soldAt: `${month}-10T12:00`, activePolicy, ...fields }
  expect(estimateMonthEarnings([lead], { ...rates, portfolioServiceFee: '200' }, now, () => true)).toEqual({
    upfrontTotal,
    inkasoTotal,
    baseFee: 200,
    total: 200 + upfrontTotal + inkasoTotal,
  })
})
