import { z } from 'zod'
import { acceptReferral } from '../../../referrers/acceptReferral'
import { checkedContact, contactBody } from '../../../referrers/referredContact'
import type { Call } from '../../frame/serverFunction'
import { id, referrerFor } from './referrerFor'

export const referralBody = z.object({
  akcja: z.literal('dodajPolecenie'),
  polecajacyId: id,
  klient: contactBody,
  oswiadczenie: z.boolean().catch(false),
})

async function add(call: Call<'signed-in', z.output<typeof referralBody>>) {
  const { body, caller, documents } = call
  const referrer = await referrerFor(documents, caller, body.polecajacyId)
  return acceptReferral(call, referrer.id, checkedContact(body.klient, 'oswiadczenie', body.oswiadczenie))
}

export const referralActions = { add }
