import type { Reader } from '../database/contract'
import { Refusal } from '../functions/frame/Refusal'
import { say } from '../say'
import { demandOpenReferrer, officeOfReferrer } from './officeOfReferrer'
import { referrerByCode } from './zone'

/** Whatever the reason why a link takes nobody, it gets the one answer. */
export async function openReferrerByCode(reader: Reader, code: string) {
  const inactive = new Refusal(404, say('server.referrers.linkInactive'))
  const referrer = await referrerByCode(reader, code.toLowerCase())
  if (!referrer) throw inactive
  const office = await officeOfReferrer(reader, referrer)
  try {
    demandOpenReferrer(referrer, office)
  } catch {
    throw inactive
  }
  return { referrer, office }
}
