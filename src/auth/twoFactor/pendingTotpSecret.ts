// The secret of an unfinished set-up, in memory only. Whoever leaves the settings and comes back sees the same QR
// code, and so does not end up with two entries in the authenticator app.
import type { TotpSecret } from '@/platform/accounts'
import { secondsUntil } from '../authCodes'

const graceSeconds = 60

let pending: { uid: string; secret: TotpSecret } | null = null

export function pendingTotpSecret(uid: string, now = Date.now()): TotpSecret | null {
  if (pending?.uid !== uid) return null
  const secondsLeft = secondsUntil(pending.secret.enrollmentCompletionDeadline, now) ?? Infinity
  if (secondsLeft >= graceSeconds) return pending.secret
  forgetTotpSecret()
  return null
}

export function keepTotpSecret(uid: string, secret: TotpSecret): void {
  pending = { uid, secret }
}

export function forgetTotpSecret(): void {
  pending = null
}
