// What becomes of a client's sales when his record is written.
import { complaintStatus } from '@/core/leads/marketLeads'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { clientPolicies } from '@/core/policies/policies'
import { boughtPolicies } from '@/core/policies/sales'
import type { LeadFields } from '@/core/records/lead'

/**
 * A buyer stays one as long as a sale stands on his card, and his amount is his policy's premium. Such a write may be a
 * note that waited on a phone without a connection, so the rest of it is kept.
 */
export function withKeptSale<T extends LeadFields>(before: LeadFields, after: T): T {
  if (before.status !== statusSprzedana || !holdsSale(after)) return after
  const premium = after.amount !== before.amount && after.activePolicy?.premium
  return {
    ...after,
    ...(after.status !== complaintStatus && { status: statusSprzedana }),
    ...(premium && { amount: premium }),
  }
}

export function takesSaleAway(before: LeadFields, after: LeadFields): boolean {
  const stored = clientPolicies(before)
  const left = clientPolicies(after)
  const ids = new Set(left.map(({ id }) => id))
  if (left.length < stored.length || stored.some(({ id }) => id && !ids.has(id))) return true
  return before.status === statusSprzedana && after.status !== statusSprzedana && !holdsSale(after)
}

/** The amount alone is a sale whose policy nobody has entered. */
function holdsSale(lead: LeadFields): boolean {
  return !!lead.amount || boughtPolicies(lead).length > 0
}
