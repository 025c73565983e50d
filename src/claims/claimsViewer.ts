import { isOwnLead } from '@/core/leads/leadAccess'
import { isSuperAdminEmail } from '@/core/people/roles'
import type { Lead } from '@/core/records/lead'
import type { Adviser, Author, SessionUser } from '@/core/records/user'
import { db } from '@/platform/database'
import { useClaimsPilotAccess } from '@/platform/rolloutSwitches'

/** For whom a screen asks. */
export interface ClaimsViewer {
  /** An adviser opens claims in his own name, and in the capacity that he has declared. */
  user: Author & Pick<SessionUser, 'isGhost' | 'idd'>
  /** His own office. */
  orgId: string
}

/** For whom somebody helps to report a claim: his adviser is reminded of it. */
export interface ClaimsHelper extends ClaimsViewer {
  adviser: Adviser
}

/** Claim cases are opened step by step, and to fewer people than the help with reporting. False also while unknown. */
export function useClaimsPilot({ user, orgId }: ClaimsViewer): boolean {
  return useClaimsPilotAccess({ db, user, orgId, superAdmin: isSuperAdminEmail(user.email) }) === true
}

/** Claims are the client's agent's own: whoever visits his account for support only looks on, and learns of no illness. */
export function keepsClaimsOf(lead: Lead, user: ClaimsViewer['user']): boolean {
  return !user.isGhost && isOwnLead(lead, user)
}
