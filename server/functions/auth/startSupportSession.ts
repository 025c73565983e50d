import { z } from 'zod'
import { supportAccessCollection } from '@/core/database/paths'
import type { SupportAccessWindow } from '@/core/records/user'
import { isSupportAccessOpen, supportAccessEnd } from '@/core/people/sessions'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'

export default serverFunction({
  caller: 'super-admin',
  body: z.object({ targetUid: z.string().min(1) }),
  async handle({ body, accounts, caller, documents }) {
    const target = await accounts.findByUid(body.targetUid)
    const consent = target && (await documents.find<SupportAccessWindow>([supportAccessCollection, target.uid]))
    if (!target || !isSupportAccessOpen(consent)) throw new Refusal(403, say('server.accounts.supportWindowClosed'))

    const expiresAt = supportAccessEnd(consent)
    await accounts.startVisit(caller.session, { uid: target.uid, email: target.email, until: expiresAt })
    return { expiresAt, message: say('server.accounts.supportWindowOpen') }
  },
})
