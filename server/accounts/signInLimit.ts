// Wrong passwords are counted per address and origin, and per origin. Never per address alone: a stranger must not be
// able to lock an agent out.
import { toLowerTrimmed } from '@/core/contact/emails'
import type { Verdict } from '../counters'
import type { AccountContext } from './accountContext'
import { authRefusal, demandWithinLimit } from './authRefusal'
import { type Login, loginByPassword } from './logins'

export const failureWindowMs = 15 * 60_000

async function limitsOf({ pool, settings }: AccountContext, email: string, origin: string) {
  const rate = (limit: number) => ({ limit, windowMs: failureWindowMs })
  const address = toLowerTrimmed(email)
  // What was tried on the old password, on whichever device, doesn't count against a new one.
  const { rows } = await pool.query<{ password: string }>(
    `select password from account_credentials
     join account_users on account_users.id = "userId" where email = $1 and "providerId" = 'credential'`,
    [address],
  )
  return [
    { key: ['sign-in', address, origin, rows[0]?.password ?? ''], rate: rate(settings.LIMIT_SIGN_IN_FAILURES) },
    { key: ['sign-in', origin], rate: rate(settings.LIMIT_SIGN_IN_FAILURES_PER_ORIGIN) },
  ]
}

function strictest(verdicts: Verdict[]): Verdict {
  return {
    isAllowed: verdicts.every(({ isAllowed }) => isAllowed),
    retryAfterSeconds: Math.max(...verdicts.map(({ retryAfterSeconds }) => retryAfterSeconds)),
  }
}

export async function maySignIn(context: AccountContext, email: string, origin: string): Promise<Verdict> {
  const limits = await limitsOf(context, email, origin)
  return strictest(await Promise.all(limits.map(({ key, rate }) => context.counters.peek(key, rate))))
}

export async function forgetFailedSignIns(context: AccountContext, email: string, origin: string): Promise<void> {
  const [ofAddress] = await limitsOf(context, email, origin)
  await context.counters.clear(ofAddress.key)
}

/** A try is counted before it is judged, so that guesses sent all at once cannot outrun the limit. */
export async function provePassword(
  context: AccountContext,
  { email, password, origin }: { email: string; password: string; origin: string },
): Promise<Login> {
  const { counters } = context
  const limits = await limitsOf(context, email, origin)
  const verdict = strictest(await Promise.all(limits.map(({ key, rate }) => counters.take(key, rate))))
  // One person who keeps trying must not use up what the whole office behind that origin has.
  if (!verdict.isAllowed) await Promise.all(limits.map(({ key }) => counters.refund(key)))
  demandWithinLimit(verdict)

  const login = await loginByPassword(context, email, password)
  if (!login) throw authRefusal('auth/invalid-credential')
  const [ofAddress, ofOrigin] = limits
  await Promise.all([counters.clear(ofAddress.key), counters.refund(ofOrigin.key)])
  return login
}
