import { type Account, AuthError, type PendingSecondFactor, type SignedIn } from '@/core/people/accountWords'
import { askAccounts } from './askAccounts'
import { askIdentityProvider } from './askIdentityProvider'
import { auth, idToken, keepSession } from './currentAccount'

/**
 * Fails with `auth/invalid-credential`, `auth/too-many-requests`, `auth/user-disabled` (blocked) or
 * `auth/multi-factor-auth-required` (go on with `pendingSecondFactorOf`). When it resolves, the database can be read.
 */
export function signInWithPassword(email: string, password: string): Promise<Account> {
  return signIn('sign-in', { email, password })
}

/**
 * Through the provider's pop-up, or in the phone shell through its plugin. Call it straight from the click, else the
 * browser blocks the pop-up. Fails with `auth/popup-closed-by-user`, `auth/cancelled-popup-request`,
 * `auth/google-no-token`, `auth/account-exists-with-different-credential`, `auth/user-disabled`,
 * `auth/multi-factor-auth-required`, or with the plugin's own error.
 */
export async function signInWithProvider(): Promise<Account> {
  return signIn('provider/sign-in', await askIdentityProvider())
}

/** What an `auth/multi-factor-auth-required` failure carries, the account's e-mail included; null for any other. */
export function pendingSecondFactorOf(error: unknown): PendingSecondFactor | null {
  return error instanceof AuthError ? error.pendingSecondFactor : null
}

/** Fails with `auth/invalid-verification-code`, `auth/invalid-multi-factor-session` or `auth/too-many-requests`. */
export function signInWithSecondFactor(pending: PendingSecondFactor, code: string): Promise<Account> {
  return signIn('second-factor/sign-in', { ticket: pending.ticket, code })
}

/** Never fails and does not wait for the network: the device forgets the session, and the server is told. */
export async function signOut(): Promise<void> {
  if (!auth.currentUser) return
  askAccounts('sign-out', {}, await idToken()).catch(() => {})
  await keepSession(null)
}

async function signIn(route: string, proof: object): Promise<Account> {
  const { token, account } = await askAccounts<SignedIn>(route, proof)
  await keepSession({ token, account })
  return account
}
