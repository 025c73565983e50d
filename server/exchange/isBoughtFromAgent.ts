import { marketOfficeId } from '@/core/leads/marketLeads'
import type { LeadFields } from '@/core/records/lead'

/** Unlike a client who is handed over, one who was sold takes nothing of his former agent's work with him. */
export function isBoughtFromAgent(before: LeadFields | null, after: LeadFields | null): boolean {
  return before?.orgId === marketOfficeId && !!after && after.purchasedAt !== before.purchasedAt
}
