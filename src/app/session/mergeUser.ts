import type { Account } from '@/core/people/accountWords'
import type { SessionUser, UserProfile } from '@/core/records/user'
import { noOfficeId } from '@/core/people/roles'

/** The profile holds over the login, except in who the person is and whether his address is confirmed. */
export function mergeUser(account: Account, profile: Partial<UserProfile> | null): SessionUser {
  const { uid, email } = account.visit ?? account
  return {
    ...account,
    ...profile,
    uid,
    email,
    emailVerified: account.emailVerified,
    name: profile?.name ?? '',
    role: profile?.role ?? 'Doradca',
    orgId: profile?.orgId || noOfficeId,
    ...(account.visit && { isGhost: true }),
  }
}
