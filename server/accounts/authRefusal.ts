/*
 * Turns an account error code into the refusal that the client gets. The table gives each code its
 * HTTP status and text key, and `authRefusal` looks the pair up and only returns the error, so its
 * callers must throw it. `demandWithinLimit` throws by itself when a counter's verdict says no.
 */
import type { ServerAuthCode } from '@/core/people/accountWords'
import type { Verdict } from '../counters'
import { Refusal, type RefusalStatus } from '../functions/frame/Refusal'
import { say } from '../say'

/**
 * The `Record` type makes the compiler demand an entry for every `ServerAuthCode`. Several codes
 * share status and text, such as `auth/session-replaced` and `auth/user-token-expired`, and differ
 * for the client by their code alone.
 */
const refusals: Record<ServerAuthCode, [RefusalStatus, textKey: string]> = {
  'auth/account-exists-with-different-credential': [409, 'server.accounts.signInWithPassword'],
  'auth/code-expired': [400, 'server.accounts.codeExpired'],
  'auth/email-already-in-use': [409, 'server.accounts.addressTaken'],
  'auth/expired-action-code': [400, 'server.accounts.linkExpired'],
  'auth/invalid-action-code': [400, 'server.accounts.linkInvalid'],
  'auth/invalid-argument': [400, 'server.wrongInput'],
  'auth/invalid-credential': [401, 'server.accounts.wrongCredential'],
  'auth/invalid-email': [400, 'server.accounts.addressInvalid'],
  'auth/invalid-multi-factor-session': [401, 'server.signInNeeded'],
  'auth/invalid-verification-code': [400, 'server.accounts.wrongCode'],
  'auth/multi-factor-auth-required': [401, 'server.accounts.codeNeeded'],
  'auth/multi-factor-info-not-found': [400, 'server.unknownRecord'],
  'auth/operation-not-allowed': [403, 'server.noRight'],
  'auth/requires-recent-login': [403, 'server.accounts.recentSignInNeeded'],
  'auth/session-replaced': [401, 'server.signInNeeded'],
  'auth/session-undone': [401, 'server.signInNeeded'],
  'auth/too-many-requests': [429, 'server.limitReached'],
  'auth/unverified-email': [403, 'server.accounts.addressUnconfirmed'],
  'auth/user-disabled': [403, 'server.accounts.blocked'],
  'auth/user-token-expired': [401, 'server.signInNeeded'],
  'auth/weak-password': [400, 'server.accounts.weakPassword'],
}

/** A refusal with the `code` by which the client tells it from the others. */
export function authRefusal(code: ServerAuthCode, fields: Refusal['fields'] = {}): Refusal {
  const [status, textKey] = refusals[code]
  // `fields` is spread last, so a `code` in it would replace the one looked up.
  return new Refusal(status, say(textKey), { code, ...fields })
}

export function demandWithinLimit({ isAllowed, retryAfterSeconds }: Verdict): void {
  if (!isAllowed) throw authRefusal('auth/too-many-requests', { retryAfterSeconds })
}
