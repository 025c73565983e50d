// What a signed-in person may change. Each call gives the account as it is afterwards, and `auth` has it too.
// During a support visit all of them fail with `auth/operation-not-allowed`.
import type { Account, TotpSecret } from '@/core/people/accountWords'
import { askIdentityProvider } from './askIdentityProvider'
import { askAsAccount, changeAccount } from './currentAccount'

/** Makes the sign-in recent again. Fails with `auth/invalid-credential` or `auth/too-many-requests`. */
export function reauthenticateWithPassword(password: string): Promise<Account> {
  return changeAccount('reauthenticate', { password })
}

/** The same through the identity provider. Call it straight from the click; it fails as `signInWithProvider` does. */
export async function reauthenticateWithProvider(): Promise<Account> {
  return changeAccount('provider/reauthenticate', await askIdentityProvider())
}

/** Ends the account's other sessions. Fails with `auth/requires-recent-login` or `auth/weak-password` (under 6). */
export function updatePassword(password: string): Promise<Account> {
  return changeAccount('password/change', { password })
}

export function updateDisplayName(displayName: string): Promise<Account> {
  return changeAccount('display-name', { displayName })
}

/** Fails with `auth/requires-recent-login` (older than five minutes) or `auth/unverified-email`. */
export function generateTotpSecret(): Promise<TotpSecret> {
  return askAsAccount('second-factor/secret')
}

/** Fails as `generateTotpSecret` does, and with `auth/invalid-verification-code` or `auth/code-expired`. */
export function enrollTotp(secret: TotpSecret, code: string, displayName: string): Promise<Account> {
  return changeAccount('second-factor/enroll', { ticket: secret.ticket, code, displayName })
}

/** The last one cannot be removed while the office requires one: `auth/operation-not-allowed`. */
export function removeSecondFactor(factorId: string): Promise<Account> {
  return changeAccount('second-factor/remove', { factorId })
}
