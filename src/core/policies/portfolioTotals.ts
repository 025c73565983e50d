import { readMoney } from '../amounts/readAmounts'
import type { Lead } from '../records/lead'
import { clientPolicies, estimateCommission, isGroupPolicy, type PolicyHolder, type Rates } from './policies'
import { renewalsOf } from './renewals'

/** Of what he has bought here, without what he has given up and what another policy renews. */
export function portfolioTotals(lead: PolicyHolder & Pick<Lead, 'clientType'>, prefs?: Rates) {
  const renewals = renewalsOf(lead)
  const policies = clientPolicies(lead).filter(
    ({ zPaneluKlienta, policyStatus }, place) =>
      !zPaneluKlienta && policyStatus !== 'resignation' && !renewals.has(place),
  )
  const totals = { count: policies.length, premiumTotal: 0, upfront: 0, inkaso: 0 }
  for (const policy of policies) {
    const { type, amount } = estimateCommission(policy, { isGroup: isGroupPolicy(lead, policy), prefs })
    totals.premiumTotal += readMoney(policy.premium) ?? 0
    totals[type] += amount
  }
  return totals
}
