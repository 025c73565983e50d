import { isSuperAdminEmail } from '@/core/people/roles'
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
