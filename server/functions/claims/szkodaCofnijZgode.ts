import { z } from 'zod'
import { uzupelnijSprawe, zdarzenieSprawy } from '@/core/claims/caseRecord'
import { isMedicalDocumentKind } from '@/core/claims/claimKinds'
import { withChangedEntries } from '@/core/claims/portfolioEntries'
import { newId } from '@/core/database/ids'
import { claimPartPath, claimPath, leadPath } from '@/core/database/paths'
import type { SprawaSzkody } from '@/core/records/claim'
import type { LeadFields } from '@/core/records/lead'
import { warsawToday } from '@/core/time/today'
import { medicalFilesOf } from '../../files/medicalFiles'
import { serverFunction } from '../frame/serverFunction'
import { claimOfAgent } from './claimOfAgent'

const noWords = { type: '', opis: '' }

/** The client withdraws his consent to health data: what is stored of his health goes, and the log keeps that it did. */
export default serverFunction({
  caller: 'signed-in',
  refusesVisits: true,
  body: z.object({ szkodaId: z.string().min(1) }),
  async handle({ body: { szkodaId }, caller, documents, files }) {
    await claimOfAgent(caller, documents, szkodaId)
    const now = Date.now()
    // From here on the rules let nobody add anything, so nothing can come in behind the deletion.
    await documents.transaction(async (tx) => {
      const claim = await tx.read<SprawaSzkody>(claimPath(szkodaId))
      if (!claim.zgodaMedyczna?.jest) return
      const { id: _id, ...left } = uzupelnijSprawe({
        ...claim,
        podrodzaj: '',
        miejsce: '',
        zgodaMedyczna: { ...claim.zgodaMedyczna, jest: false, cofnieta: warsawToday(now) },
        braki: claim.braki?.map((entry) => (isMedicalDocumentKind(entry.id) ? { ...entry, dokumentId: '' } : entry)),
      })
      tx.update(claimPath(szkodaId), left)
      // The agent's words may have been noted on a policy before there was a case.
      const lead = await tx.find<LeadFields>(leadPath(claim.leadId))
      const words = lead && withChangedEntries(lead, ({ sprawaId }) => (sprawaId === szkodaId ? noWords : null))
      if (words && Object.keys(words).length > 0) tx.update(leadPath(claim.leadId), words)
      const event = zdarzenieSprawy({ user: caller }, claim, { typ: 'zgoda', meta: { cofnieta: true } }, now)
      tx.create(claimPartPath(szkodaId, 'zdarzenia', newId()), event)
    })
    const entries = await documents.ids(claimPartPath(szkodaId, 'medyczne'))
    await documents.batch((batch) => {
      for (const id of entries) batch.delete(claimPartPath(szkodaId, 'medyczne', id))
    })
    await files.deleteAll(medicalFilesOf(szkodaId))
  },
})
