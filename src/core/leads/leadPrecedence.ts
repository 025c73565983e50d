import { policyAnniversaryWindow } from '../policies/policyAnniversary'
import type { LeadFields, LeadSummaries } from '../records/lead'

/** From 0 to 3; the higher stands higher in every order of the list: anniversaries first, then pinned leads. */
export function leadPrecedence(lead: LeadFields & LeadSummaries, now = new Date()): number {
  return (policyAnniversaryWindow(lead, now).isWindow ? 2 : 0) + (lead.isPinned ? 1 : 0)
}
