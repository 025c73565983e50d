import { z } from 'zod'
import { leadPath } from '@/core/paths'
import { officeIdOf } from '@/core/people/roles'
import { ownsOrManagesLead } from '../../access/leadRights'
import { writeAuditEntry } from '../../addAuditEntry'
import { forgottenClientAction, noteForgottenClient } from '../../lifecycle/erasedOnRequest'
import { eraseClient } from '../../lifecycle/eraseRecords'
import { leadFor } from '../frame/leadFor'
import { serverFunction } from '../frame/serverFunction'

export default serverFunction({
  caller: 'signed-in',
  refusesVisits: true,
  body: z.object({ leadId: z.string().min(1) }),
  async handle(call) {
    const lead = await leadFor(call, ownsOrManagesLead)
    await eraseClient(call, lead)
    await call.documents.batch((batch) => {
      batch.delete(leadPath(lead.id))
      noteForgottenClient(batch, lead.id)
      writeAuditEntry(batch, call.caller, {
        type: 'critical',
        action: forgottenClientAction,
        details: `Usunięto dane klienta na jego żądanie (ID: ${lead.id}).`,
        orgId: officeIdOf(lead),
      })
    })
  },
})
