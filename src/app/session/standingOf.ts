import type { Account } from '@/core/people/accountWords'
import type { SessionUser } from '@/core/records/user'
import { adminRoles, czyMenadzerBiura, isSuperAdminEmail } from '@/core/people/roles'
import { SUPER_ADMIN_EMAIL } from '@/core/settings'

/** What the interface offers this person. What he gets is the server's to decide. */
export function standingOf({ email, role, orgId }: SessionUser, account: Account) {
  const isOwner = email === SUPER_ADMIN_EMAIL
  return {
    currentUserRole: isOwner ? ('Administrator Systemu' as const) : role,
    userOrgId: orgId,
    /** The office in view. */
    activeOrgId: orgId,
    isOwner,
    isAdmin: isOwner || adminRoles.includes(role),
    isSuperAdmin: isSuperAdminEmail(email) || role === 'Administrator Systemu',
    widziCaleBiuro: isSuperAdminEmail(email) || czyMenadzerBiura(role, orgId),
    /** A support session: `user` is the visited person. */
    isGhostMode: account.visit !== null,
    supportSessionEndsAt: account.visit?.until ?? null,
    realAdminData: account.visit && { uid: account.uid, email: account.email, name: account.displayName },
  }
}
