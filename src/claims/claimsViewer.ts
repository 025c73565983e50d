import { isOwnLead } from '@/core/leads/leadAccess'
import { isSuperAdminEmail } from '@/core/people/roles'
import type { Lead } from '@/core/records/lead'
import type { SessionUser } from '@/core/records/user'
import { db } from '@/platform/database'
import { useClaimsPilotAccess } from '@/platform/rolloutSwitches'

/** For whom a screen asks. */
export interface ClaimsViewer {
  user: SessionUser
  /** His own office. */
  orgId: string
}

/** Claim cases are opened step by step, and to fewer people than the help with reporting. False also while unknown. */
export function useClaimsPilot({ user, orgId }: ClaimsViewer): boolean {
  return useClaimsPilotAccess({ db, user, orgId, superAdmin: isSuperAdminEmail(user.email) }) === true
}

/** Claims are the client's agent's own: whoever visits his account for support only looks on, and learns of no illness. */
export function keepsClaimsOf(lead: Lead, user: SessionUser): boolean {
  return !user.isGhost && isOwnLead(lead, user)
}
