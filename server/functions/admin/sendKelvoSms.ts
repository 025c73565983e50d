/*
 * Sends one SMS that a super admin has written, with `perHour(30)` as its limit. The number is
 * normalised first, and one that cannot be normalised ends the call with a 400 before anything is
 * sent.
 */
import { z } from 'zod'
import { newId } from '@/core/database/ids'
import { normalizujTelefonPl } from '@/core/contact/phoneNumbers'
import { say } from '../../say'
import { sendNow } from '../../sendNow'
import { Refusal } from '../frame/Refusal'
import { perHour } from '../frame/throttle'
import { serverFunction } from '../frame/serverFunction'

/** A test of the gateway. */
export default serverFunction({
  caller: 'super-admin',
  refusesVisits: true,
  throttle: perHour(30),
  body: z.object({ phone: z.string().max(40), message: z.string().trim().min(1).max(1000) }),
  async handle(call) {
    const { phone, message } = call.body
    const to = normalizujTelefonPl(phone)
    if (!to) throw new Refusal(400, say('sek.SuperAdminDashboard.zlyNumer'))
    await sendNow(call, {
      message: { channel: 'sms', to, text: message, id: newId() },
      // Nothing is noted for a message that went out; the other two callbacks only hand back the
      // reason.
      left() {},
      unsure: (_tx, why) => why,
      cannot: (_tx, why) => why,
    })
  },
})
