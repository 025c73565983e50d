import type { LeadFields } from '../records/lead'
import { paidPolicies } from './paidPolicies'
import { estimateCommission, isGroupPolicy, type Rates } from './policies'

export function portfolioTotals(lead: LeadFields, prefs?: Rates) {
  const paid = paidPolicies(lead)
  const totals = { count: paid.length, premiumTotal: 0, upfront: 0, inkaso: 0 }
  for (const { policy, premium } of paid) {
    const isGroup = isGroupPolicy(lead, policy)
    const { type, amount } = estimateCommission({ ...policy, premium }, { isGroup, prefs })
    totals.premiumTotal += premium
    totals[type] += amount
  }
  return totals
}
