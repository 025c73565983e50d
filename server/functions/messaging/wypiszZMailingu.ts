import { z } from 'zod'
import { readAddress, toLowerTrimmed } from '@/core/contact/emails'
import { unsubscribedEmailsCollection } from '@/core/database/paths'
import { nowIso } from '@/core/time/today'
import { isSigned } from '../../signedLinks'
import { serverFunction } from '../frame/serverFunction'
import { enforceThrottle, perHour } from '../frame/throttle'

/** A person must always be able to leave, so a link without the right signature works too, only not often. */
export default serverFunction({
  caller: 'anyone',
  body: z.object({
    email: z.string().max(1000).refine(readAddress),
    sig: z.string().default(''),
  }),
  async handle(call) {
    const { email: written, sig } = call.body
    const email = readAddress(written)
    // Links of earlier mails are signed as the address was written.
    const isOfMail = [email, toLowerTrimmed(written)].some((one) => isSigned(call.secret, 'unsubscribe', one, sig))
    if (!isOfMail) {
      await enforceThrottle(call, ['unsubscribe', call.origin], perHour('LIMIT_PUBLIC_FORMS_PER_HOUR'))
    }
    await call.documents.set([unsubscribedEmailsCollection, email], { unsubscribedAt: nowIso() })
  },
})
