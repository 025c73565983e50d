// The six digits by SMS that activate an account whose address is not confirmed.
import { createHmac, randomInt } from 'node:crypto'
import { constantTimeEqual } from 'better-auth/crypto'
import type { Path } from '@/core/database/documents'
import { callerPhoneKey, cleanPhone, normalizujTelefonPl, phoneDigits } from '@/core/phoneNumbers'
import { translate } from '@/core/text'
import type { Services } from '../../services'
import { Refusal } from '../frame/Refusal'
import { enforceThrottle, perHour } from '../frame/throttle'

/** What the profile's `smsActivationCode` holds while a code is due. The page can read it, so it is never the code. */
export const activationMark = 'sms'

const lifeMs = 10 * 60_000
const pauseMs = 45_000

interface StoredCode {
  hash: string
  expiresAt: number
}

export const activationCodePath = (uid: string): Path => ['one_time_codes', `activation_${uid}`]
const triesKey = (uid: string) => ['activation-tries', uid]
const hashOf = (secret: string, uid: string, code: string) =>
  createHmac('sha256', secret).update(`activation:${uid}:${code}`).digest('hex')

function demandPhoneNumber(phone: string): void {
  if (phoneDigits(phone).length < 9) throw new Refusal(400, translate('server.accounts.phoneInvalid'))
}

/** The new code takes the place of the old one. */
export async function sendActivationCode(services: Services, uid: string, phone: string): Promise<void> {
  const { counters, documents, providers, secret } = services
  demandPhoneNumber(phone)
  await enforceThrottle(services, ['activation-pause', uid], { limit: 1, windowMs: pauseMs })
  await enforceThrottle(services, ['activation-codes-for', uid], perHour('LIMIT_CODES_PER_HOUR'))
  await enforceThrottle(services, ['codes-to', callerPhoneKey(phone)], perHour('LIMIT_CODES_PER_HOUR'))

  const code = String(randomInt(1_000_000)).padStart(6, '0')
  const text = translate('server.accounts.activationSms', { code })
  await providers.sms.send(normalizujTelefonPl(phone) ?? cleanPhone(phone), text, { holdsSecret: true })
  const stored: StoredCode = { hash: hashOf(secret, uid, code), expiresAt: Date.now() + lifeMs }
  await documents.set(activationCodePath(uid), stored)
  await counters.clear(triesKey(uid))
}

/** Every call counts as a try, also with the installation's master code. */
export async function demandActivationCode(services: Services, uid: string, code: string): Promise<void> {
  const { documents, secret, settings } = services
  await enforceThrottle(services, triesKey(uid), perHour('LIMIT_CODE_TRIES'))
  if (settings.ACTIVATION_MASTER_CODE && constantTimeEqual(code, settings.ACTIVATION_MASTER_CODE)) return

  const stored = await documents.find<StoredCode>(activationCodePath(uid))
  const isRight = stored && stored.expiresAt > Date.now() && constantTimeEqual(stored.hash, hashOf(secret, uid, code))
  if (!isRight) throw new Refusal(400, translate('server.accounts.wrongActivationCode'))
}
