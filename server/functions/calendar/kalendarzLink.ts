import { symmetricEncrypt } from 'better-auth/crypto'
import { z } from 'zod'
import { serverFunction } from '../frame/serverFunction'
import { perHour } from '../frame/throttle'
import { type FeedLink, feedLinkPath, feedStateOf } from './sharing/feedLinks'
import { sharingSettings } from './sharing/sharingSettings'
import { digestOf, newToken } from './sharing/tokens'

/** The secret address at which calendar programs read the caller's own calendar. */
export default serverFunction({
  caller: 'signed-in',
  refusesVisits: true,
  body: z.discriminatedUnion('akcja', [
    z.object({ akcja: z.literal(['stan', 'uniewaznij']) }),
    sharingSettings.partial().extend({ akcja: z.literal('ustaw') }),
    sharingSettings.extend({ akcja: z.literal('utworz') }),
  ]),
  throttle: perHour(120),
  async handle(call) {
    const { body, caller, documents, secret } = call
    const path = feedLinkPath(caller.uid)

    switch (body.akcja) {
      case 'stan':
        return feedStateOf(call, await documents.find<FeedLink>(path))
      case 'uniewaznij':
        return documents.delete(path)
      case 'ustaw': {
        const { akcja: _, ...changes } = body
        return documents.transaction(async (tx) => {
          if (await tx.find(path)) tx.update(path, changes)
        })
      }
      case 'utworz': {
        const { akcja: _, ...settings } = body
        const token = newToken()
        const link: FeedLink = {
          ...settings,
          uid: caller.uid,
          email: caller.email,
          tokenHash: digestOf(token),
          encryptedToken: await symmetricEncrypt({ key: secret, data: token }),
          ostatniOdczyt: null,
        }
        await documents.set(path, link)
        return feedStateOf(call, link)
      }
    }
  },
})
