import { z } from 'zod'
import { userPath } from '@/core/database/paths'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'
import { sendActivationCode } from './activationCodes'

export default serverFunction({
  caller: 'signed-in',
  admits: ['awaiting-activation'],
  body: z.object({ newPhone: z.string().trim().max(40).optional() }),
  async handle(call) {
    const { caller, documents } = call
    const { newPhone } = call.body
    if (caller.standing !== 'awaiting-activation') throw new Refusal(409, say('server.accounts.nothingToActivate'))
    await sendActivationCode(call, caller.uid, newPhone ?? caller.profile?.phone ?? '')
    if (newPhone) await documents.update(userPath(caller.uid), { phone: newPhone })
  },
})
