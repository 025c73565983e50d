import { z } from 'zod'
import { documentIdIn } from '@/core/database/documents'
import { candidatesCollection } from '@/core/database/paths'
import { addAuditEntry } from '../../addAuditEntry'
import { noteErased } from '../../lifecycle/erasedOnRequest'
import { eraseMatching } from '../../lifecycle/eraseRecords'
import { candidateOf } from '../../recruitment/officeOfCaller'
import { serverFunction } from '../frame/serverFunction'

/** Deletes a candidate with his documents. */
export default serverFunction({
  route: '/api/rekrutacja/usun',
  caller: 'signed-in',
  body: z.object({ kandydatId: z.string().min(1).max(100) }),
  async handle(call) {
    const { body, caller, documents } = call
    const { id, orgId } = await candidateOf(documents, caller, body.kandydatId)
    await eraseMatching(call, [candidatesCollection], documentIdIn([id]))
    await documents.batch((batch) => noteErased(batch, [candidatesCollection, id]))
    // Without his name: that is what was to be forgotten.
    await addAuditEntry(documents, caller, {
      type: 'warning',
      action: 'KANDYDAT_USUNIETY',
      details: 'Usunięto kandydata razem z dokumentami.',
      orgId,
    })
  },
})
