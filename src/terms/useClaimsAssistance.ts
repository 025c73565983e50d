import { isSuperAdminEmail } from '@/core/people/roles'
import { db } from '@/platform/database'
import { useClaimsPilotAccess } from '@/platform/rolloutSwitches'

/** For whom a screen asks. */
export interface Asker {
  user: { email: string }
  orgId: string
}

/** The help with claims and terms is opened step by step. False also while it is not known yet. */
export function useClaimsAssistance({ user, orgId }: Asker): boolean {
  const superAdmin = isSuperAdminEmail(user.email)
  return useClaimsPilotAccess({ db, user, orgId, superAdmin, tryb: 'pomocnik' }) === true
}
