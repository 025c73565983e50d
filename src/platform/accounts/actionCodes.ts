// The mails with a link to `/email-action`, and what that page does with the link's code. A code fails with
// `auth/invalid-action-code`, `auth/expired-action-code` or `auth/user-disabled`.
import { askAccounts } from './askAccounts'
import { askAsAccount } from './currentAccount'

/** Needs no sign-in, and succeeds for an unknown address too. */
export async function sendPasswordResetEmail(email: string): Promise<void> {
  await askAccounts('password/send-link', { email })
}

/** To the signed-in account's address. */
export async function sendEmailVerification(): Promise<void> {
  await askAsAccount('email/send-link')
}

/** Confirms the address, and uses the code up. */
export async function applyActionCode(oobCode: string): Promise<void> {
  await askAccounts('email/confirm', { oobCode })
}

/** Gives the account's e-mail. The code stays valid. */
export async function checkPasswordResetCode(oobCode: string): Promise<string> {
  return (await askAccounts<{ email: string }>('password/check-link', { oobCode })).email
}

/** Uses the code up and ends the account's sessions. Also fails with `auth/weak-password` (under 8 characters). */
export async function confirmPasswordReset(oobCode: string, password: string): Promise<void> {
  await askAccounts('password/reset', { oobCode, password })
}
