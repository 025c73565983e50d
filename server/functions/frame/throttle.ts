import { translate } from '@/core/text'
import type { Services } from '../../services'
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

/** Counts one use under the key and refuses with 429 beyond the limit. */
export async function enforceThrottle(
  { counters, settings }: Pick<Services, 'counters' | 'settings'>,
  key: readonly string[],
  { limit, windowMs }: Throttle,
): Promise<void> {
  const rate = { limit: typeof limit === 'number' ? limit : settings[limit], windowMs }
  const { isAllowed, retryAfterSeconds } = await counters.take(key, rate)
  if (!isAllowed) throw new Refusal(429, translate('server.limitReached'), { retryAfterSeconds })
}

/** For a letter that a function sends by itself: it counts with those that go through the mail queue. */
export function enforceLetterLimit(
  call: Pick<Services, 'counters' | 'settings'> & { caller: { uid: string } },
): Promise<void> {
  return enforceThrottle(call, ['letters', call.caller.uid], perDay('LIMIT_LETTERS_PER_DAY'))
}
