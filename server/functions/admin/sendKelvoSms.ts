import { z } from 'zod'
import { normalizujTelefonPl } from '@/core/contact/phoneNumbers'
import { say } from '../../say'
import { sendsSms } from '../../settings'
import { Refusal } from '../frame/Refusal'
import { perHour } from '../frame/throttle'
import { serverFunction } from '../frame/serverFunction'

/** A test of the gateway. */
export default serverFunction({
  caller: 'super-admin',
  refusesVisits: true,
  throttle: perHour(30),
  body: z.object({ phone: z.string().max(40), message: z.string().trim().min(1).max(1000) }),
  async handle({ body, providers, settings }) {
    const phone = normalizujTelefonPl(body.phone)
    if (!phone) throw new Refusal(400, say('sek.SuperAdminDashboard.zlyNumer'))
    await providers.sms.send(phone, body.message)
    if (!sendsSms(settings)) throw new Refusal(501, say('server.notConfigured'))
  },
})
