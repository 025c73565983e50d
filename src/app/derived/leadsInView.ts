import { toLowerTrimmed } from '@/core/contact/emails'
import { isKeptElsewhere, isLentTo, isOwnLead } from '@/core/leads/leadAccess'
import { maskLeadForManager } from '@/core/leads/maskLead'
import { withoutAdviser } from '@/core/people/people'
import type { LoadedLead } from '@/core/records/lead'
import type { ActingAs } from '@/core/records/secretariat'
import { oncePerLead } from '@/leads/oncePerLead'
import { osobaLeada, type PeopleIndex } from '@/reports/statistics'

export interface Viewpoint {
  email: string
  orgId: string
  isAdmin: boolean
  isActuallyAdminMode: boolean
  selectedAgentFilter: string
  actingAs: ActingAs | null
  /** The people of the office. */
  colleagues: PeopleIndex<unknown>
}

/** Whose leads the screens work on: the office's or one agent's, the served adviser's, or the person's own. */
export function isInView(lead: LoadedLead, viewpoint: Viewpoint): boolean {
  const { isAdmin, isActuallyAdminMode, selectedAgentFilter, actingAs, colleagues } = viewpoint
  if (isActuallyAdminMode) {
    if (isKeptElsewhere(lead, viewpoint)) return false
    if (selectedAgentFilter === 'all') return true
    // Also the clients of somebody who has left.
    if (selectedAgentFilter === withoutAdviser) return !osobaLeada(lead, colleagues) && !isLentTo(lead, viewpoint)
    return toLowerTrimmed(lead.agentEmail) === toLowerTrimmed(selectedAgentFilter)
  }
  if (actingAs) {
    if (lead.secretariatMode === 'private') return false
    return isOwnLead(lead, { uid: actingAs.bossUid, email: actingAs.bossEmail })
  }
  return isOwnLead(lead, viewpoint) || isLentTo(lead, viewpoint) || (isAdmin && !lead.agentEmail)
}

export type Mask = (lead: LoadedLead) => LoadedLead

/**
 * In his own view a manager works on what is in it, and the rest of his office's leads stay masked.
 * Masks each record once, so that the masked copy of an unchanged lead stays the same object too.
 */
export function maskFor(viewpoint: Viewpoint, isProtected: boolean): Mask {
  const { isAdmin, isActuallyAdminMode } = viewpoint
  if (!isAdmin || !isProtected) return (lead) => lead
  return oncePerLead((lead: LoadedLead) =>
    !isActuallyAdminMode && isInView(lead, viewpoint) ? lead : maskLeadForManager(lead, viewpoint, isAdmin),
  )
}
