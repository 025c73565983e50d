// Six digits by SMS. Only their hash is stored; they hold for ten minutes and for one use.
import { createHmac, randomInt } from 'node:crypto'
import { constantTimeEqual } from 'better-auth/crypto'
import type { Path, Transaction } from '@/core/database/documents'
import { callerPhoneKey, cleanPhone, normalizujTelefonPl } from '@/core/contact/phoneNumbers'
import { newId } from '@/core/database/ids'
import { minutaMs } from '@/core/time/days'
import { enforcePause, enforceThrottle, perDay, perHour } from './functions/frame/throttle'
import { type Sending, sendNow } from './sendNow'
import type { Services } from './services'
import type { Settings } from './settings'

const lifeMs = 10 * minutaMs
const pauseMs = 45_000

/** What a code is for, and whose it is. */
export type CodeKey = readonly [purpose: string, id: string]

interface StoredCode {
  hash: string
  expiresAt: number
}

export const codePath = ([purpose, id]: CodeKey): Path => ['one_time_codes', `${purpose}_${id}`]
const triesKey = ([purpose, id]: CodeKey) => [`${purpose}-tries`, id]
const hashOf = (secret: string, [purpose, id]: CodeKey, code: string) =>
  createHmac('sha256', secret).update(`${purpose}:${id}:${code}`).digest('hex')

const limitsOf = ([purpose, id]: CodeKey, { LIMIT_CODES_PER_HOUR }: Settings) =>
  [
    [[`${purpose}-codes-for`, id], perHour(LIMIT_CODES_PER_HOUR)],
    [[`${purpose}-codes-of-day`, id], perDay(3 * LIMIT_CODES_PER_HOUR)],
  ] as const

/** Refuses with 429 when the last code is too recent, or there were too many. */
export async function enforceCodePauses(services: Services, key: CodeKey): Promise<void> {
  const [purpose, id] = key
  await enforcePause(services, [`${purpose}-pause`, id], pauseMs)
  for (const [counter, limit] of limitsOf(key, services.settings)) await enforceThrottle(services, counter, limit)
}

/**
 * The new code takes the place of the old one. It holds before it is sent, and so does one of which nobody knows whether
 * it has arrived: only what has surely not left is refused. Gives what to say of
 * it while that is in doubt.
 */
export async function sendCode(
  services: Services,
  key: CodeKey,
  phone: string,
  textWith: (code: string) => string,
  { counts = [], ...options }: Pick<Sending<string>, 'counts' | 'mayStayInOutbox'> = {},
): Promise<string> {
  const { counters, secret, settings } = services
  const code = String(randomInt(1_000_000)).padStart(6, '0')
  const stored: StoredCode = { hash: hashOf(secret, key, code), expiresAt: Date.now() + lifeMs }
  let former: StoredCode | null
  const doubt = await sendNow<string>(services, {
    ...options,
    message: {
      channel: 'sms',
      to: normalizujTelefonPl(phone) ?? cleanPhone(phone),
      text: textWith(code),
      id: newId(),
      holdsSecret: true,
    },
    counts: [[['codes-to', callerPhoneKey(phone)], perHour('LIMIT_CODES_PER_HOUR')], ...counts],
    async store(tx) {
      former = await tx.find<StoredCode>(codePath(key))
      tx.set(codePath(key), stored)
    },
    left: () => '',
    unsure: (_tx, { message }) => message,
    cannot(tx, why) {
      if (former) tx.set(codePath(key), former)
      else tx.delete(codePath(key))
      return why
    },
  }).catch(async (error: unknown) => {
    await Promise.all(limitsOf(key, settings).map(([counter]) => counters.refund(counter)))
    throw error
  })
  await counters.clear(triesKey(key))
  return doubt
}

/** Every call counts as a try. */
export function countCodeTry(services: Services, key: CodeKey): Promise<void> {
  return enforceThrottle(services, triesKey(key), perHour('LIMIT_CODE_TRIES'))
}

/** Delete the code in the same transaction in which it opens something: it must not pass twice. */
export async function isRightCode(
  { secret }: Pick<Services, 'secret'>,
  reader: Pick<Transaction, 'find'>,
  key: CodeKey,
  code: string,
): Promise<boolean> {
  const stored = await reader.find<StoredCode>(codePath(key))
  return !!stored && stored.expiresAt > Date.now() && constantTimeEqual(stored.hash, hashOf(secret, key, code))
}
