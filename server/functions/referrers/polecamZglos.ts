import { z } from 'zod'
import { acceptReferral } from '../../referrers/acceptReferral'
import { checkedContact, contactBody } from '../../referrers/referredContact'
import { referrerInZone } from '../../referrers/zone'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'
import { enforceThrottle, perHour } from '../frame/throttle'

/** A referrer passes on a client. */
export default serverFunction({
  route: '/api/polecam/zglos',
  caller: 'anyone',
  body: z.object({ klient: contactBody, oswiadczenie: z.boolean().catch(false) }),
  async handle(call) {
    const { body } = call
    const referrer = await referrerInZone(call)
    if (!referrer.umowa?.zaakceptowana) throw new Refusal(409, say('server.referrers.agreementFirst'))
    const contact = checkedContact(body.klient, 'oswiadczenie', body.oswiadczenie)
    await enforceThrottle(call, ['referrals-of', referrer.id], perHour(30))
    const { znany } = await acceptReferral(call, referrer.id, contact)
    return { message: say(znany ? 'server.referrers.thanksKnown' : 'server.referrers.thanks') }
  },
})
