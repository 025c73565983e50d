import type { LeadFields } from '../records/lead'
import type { Policy } from '../records/policy'
import { addDaysIso } from '../time/days'
import { dzisIso } from '../time/today'
import { isForTrip } from './covers'
import { clientPolicies, isPolicyActiveOn } from './policies'
import { renewalsOf } from './renewals'
import { boughtPolicies, premiumOf } from './sales'

interface PaidPolicy {
  policy: Policy
  /** The year's total. */
  premium: number
}

/**
 * What a client pays for here: not what he has given up, what has ended, or what another policy renews, which is often sold
 * weeks before. A trip counts for a year after it.
 */
export function paidPolicies(lead: LeadFields, today = dzisIso()): PaidPolicy[] {
  const all = boughtPolicies(lead)
  const bought = new Set(all)
  const renewals = renewalsOf(lead, { withLikely: true })
  const lastDay = (policy: Policy) => (isForTrip(policy) ? addDaysIso(today, -365) : today)
  return clientPolicies(lead)
    .filter((policy, place) => bought.has(policy) && !renewals.has(place) && isPolicyActiveOn(policy, lastDay(policy)))
    .map((policy) => ({ policy, premium: premiumOf(policy, lead, all) }))
}
