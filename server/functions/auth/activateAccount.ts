/*
 * Activates the caller's account once he gives the right code. A wrong code throws before the
 * profile is touched.
 */
import { z } from 'zod'
import { userPath } from '@/core/database/paths'
import { nowIso } from '@/core/time/today'
import { serverFunction } from '../frame/serverFunction'
import { activationCodePath, demandActivationCode } from './activationCodes'

export default serverFunction({
  caller: 'signed-in',
  admits: ['awaiting-activation'],
  body: z.object({ code: z.string() }),
  async handle(call) {
    const { uid, standing } = call.caller
    // Done already, as when the first answer was lost on the way.
    if (standing !== 'awaiting-activation') return
    await demandActivationCode(call, uid, call.body.code)
    // Profile and code change in one batch, so no active account keeps a code that could still be
    // used.
    await call.documents.batch((batch) => {
      batch.update(userPath(uid), { isLegacyVerified: true, activatedAt: nowIso(), status: 'active' })
      batch.delete(activationCodePath(uid))
    })
  },
})
