import { z } from 'zod'
import { referrersCollection } from '@/core/database/paths'
import { translate } from '@/core/texts/text'
import { nowIso } from '@/core/time/today'
import { codePath, countCodeTry, enforceCodePauses, isRightCode } from '../../oneTimeCodes'
import {
  closeZoneSession,
  demandSms,
  openZoneSession,
  referrerByCode,
  sendReferrerCode,
  withZoneCookie,
} from '../../referrers/zone'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'
import { perHour } from '../frame/throttle'

const k = z
  .string()
  .max(40)
  .transform((code) => code.toLowerCase())

/** Signs a referrer in by a code that goes to the phone known to the office. Unknown links get the same answers. */
export default serverFunction({
  route: '/api/polecam/logowanie',
  caller: 'anyone',
  throttle: perHour(60),
  body: z.discriminatedUnion('krok', [
    z.object({ krok: z.literal('wyslij'), k }),
    z.object({ krok: z.literal('potwierdz'), k, kodSms: z.string().max(20) }),
    z.object({ krok: z.literal('wyloguj') }),
  ]),
  async handle(call) {
    const { body, documents } = call
    if (body.krok === 'wyloguj') {
      await closeZoneSession(call)
      return withZoneCookie(call, '')
    }

    const key = ['zone', body.k] as const
    if (body.krok === 'wyslij') {
      await enforceCodePauses(call, key).catch((pause: unknown) => {
        demandSms(call)
        throw pause
      })
      const referrer = await referrerByCode(documents, body.k)
      const textWith = (code: string) => translate('server.referrers.zoneSms', { code })
      const doubt = referrer?.telefon && (await sendReferrerCode(call, key, referrer, textWith))
      demandSms(call)
      return { message: doubt || say('server.referrers.codeSent') }
    }

    await countCodeTry(call, key)
    const referrer = await referrerByCode(documents, body.k)
    const token = await documents.transaction(async (tx) => {
      if (!referrer || !(await isRightCode(call, tx, key, body.kodSms.trim()))) return null
      tx.delete(codePath(key))
      tx.update([referrersCollection, referrer.id], {
        ostatnieLogowanie: nowIso(),
        ...(referrer.status === 'zaproszony' && { status: 'aktywny' }),
      })
      return openZoneSession(tx, referrer)
    })
    if (!token) throw new Refusal(400, say('server.referrers.wrongCode'))
    return withZoneCookie(call, token)
  },
})
