// Six digits by SMS. Only their hash is stored; they hold for ten minutes and for one use.
import { createHmac, randomInt } from 'node:crypto'
import { constantTimeEqual } from 'better-auth/crypto'
import type { Path, Transaction } from '@/core/database/documents'
import { callerPhoneKey, cleanPhone, normalizujTelefonPl } from '@/core/contact/phoneNumbers'
import { minutaMs } from '@/core/time/days'
import { enforcePause, enforceThrottle, perDay, perHour } from './functions/frame/throttle'
import type { Services } from './services'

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

/** Refuses with 429 when the last code is too recent, or there were too many. */
export async function enforceCodePauses(services: Services, [purpose, id]: CodeKey): Promise<void> {
  await enforcePause(services, [`${purpose}-pause`, id], pauseMs)
  await enforceThrottle(services, [`${purpose}-codes-for`, id], perHour('LIMIT_CODES_PER_HOUR'))
  const mostADay = 3 * services.settings.LIMIT_CODES_PER_HOUR
  await enforceThrottle(services, [`${purpose}-codes-of-day`, id], perDay(mostADay))
}

/** The new code takes the place of the old one. */
export async function sendCode(
  services: Services,
  key: CodeKey,
  phone: string,
  textWith: (code: string) => string,
): Promise<void> {
  const { counters, documents, providers, secret } = services
  await enforceThrottle(services, ['codes-to', callerPhoneKey(phone)], perHour('LIMIT_CODES_PER_HOUR'))
  const code = String(randomInt(1_000_000)).padStart(6, '0')
  await providers.sms.send(normalizujTelefonPl(phone) ?? cleanPhone(phone), textWith(code), { holdsSecret: true })
  const stored: StoredCode = { hash: hashOf(secret, key, code), expiresAt: Date.now() + lifeMs }
  await documents.set(codePath(key), stored)
  await counters.clear(triesKey(key))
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
