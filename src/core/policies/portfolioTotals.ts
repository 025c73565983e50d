import { readMoney } from '../amounts/readAmounts'
import type { Lead } from '../records/lead'
import type { Policy } from '../records/policy'
import { isoDateInDays } from '../time/today'
import { isForTrip } from './covers'
import {
  clientPolicies,
  estimateCommission,
  isGroupPolicy,
  isPolicyActiveOn,
  type PolicyHolder,
  type Rates,
} from './policies'
import { renewalsOf } from './renewals'

/** Of what he has bought here, without what he has given up, what another policy renews, and trips of earlier years. */
export function portfolioTotals(lead: PolicyHolder & Pick<Lead, 'clientType'>, prefs?: Rates) {
  const renewals = renewalsOf(lead)
  const yearAgo = isoDateInDays(-365)
  const isCounted = (policy: Policy) => isPolicyActiveOn(policy, isForTrip(policy) ? yearAgo : '')
  const policies = clientPolicies(lead).filter(
    (policy, place) => !policy.zPaneluKlienta && !renewals.has(place) && isCounted(policy),
  )
  const totals = { count: policies.length, premiumTotal: 0, upfront: 0, inkaso: 0 }
  for (const policy of policies) {
    const { type, amount } = estimateCommission(policy, { isGroup: isGroupPolicy(lead, policy), prefs })
    totals.premiumTotal += readMoney(policy.premium) ?? 0
    totals[type] += amount
  }
  return totals
}
