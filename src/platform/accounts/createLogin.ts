import { askAsAccount } from './currentAccount'

/**
 * Makes a login for somebody else and gives its uid; the caller stays signed in and writes the profile next.
 * For managers and super administrators. Fails with `auth/email-already-in-use`, `auth/weak-password` (under 6),
 * `auth/invalid-email`, `auth/operation-not-allowed` or `auth/too-many-requests`.
 */
export async function createLogin(email: string, password: string, name = ''): Promise<string> {
  return (await askAsAccount<{ uid: string }>('create-login', { email, password, name })).uid
}
