import type { Verdict } from '../../counters'
import { say } from '../../say'
import type { Counting } from '../../sendingLimits'
import type { Settings } from '../../settings'
import { Refusal } from './Refusal'

/** A number, or the name of the setting that holds it. */
type Limit = number | Extract<keyof Settings, `LIMIT_${string}`>

export interface Throttle {
  limit: Limit
  windowMs: number
}

const hourMs = 3_600_000

export function perHour(limit: Limit): Throttle {
  return { limit, windowMs: hourMs }
}

export function perDay(limit: Limit): Throttle {
  return { limit, windowMs: 24 * hourMs }
}

/** Counts one use under the key, or as many as told, and refuses with 429 beyond the limit. */
export async function enforceThrottle(
  { counters, settings }: Counting,
  key: readonly string[],
  { limit, windowMs }: Throttle,
  count?: number,
): Promise<void> {
  const rate = { limit: typeof limit === 'number' ? limit : settings[limit], windowMs }
  refuseBeyond(await counters.take(key, rate, count))
}

/** So soon after the last time there is no limit to speak of, only some seconds to wait. */
export async function enforcePause(
  { counters }: Pick<Counting, 'counters'>,
  key: readonly string[],
  windowMs: number,
): Promise<void> {
  const { isAllowed, retryAfterSeconds } = await counters.take(key, { limit: 1, windowMs })
  if (!isAllowed) throw new Refusal(429, say('server.pause', { n: retryAfterSeconds }), { retryAfterSeconds })
}

function refuseBeyond({ isAllowed, retryAfterSeconds }: Verdict): void {
  if (!isAllowed) throw new Refusal(429, say('server.limitReached'), { retryAfterSeconds })
}
