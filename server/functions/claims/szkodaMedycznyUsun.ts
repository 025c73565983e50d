/*
 * Deletes one medical document of a claim, the file and its entry, for the claim's agent.
 */
import { z } from 'zod'
import { claimPartPath } from '@/core/database/paths'
import type { WpisMedyczny } from '@/core/records/claim'
import { medicalFilePath } from '../../files/medicalFiles'
import { serverFunction } from '../frame/serverFunction'
import { claimOfAgent } from './claimOfAgent'

/** What is already gone counts as deleted. */
export default serverFunction({
  caller: 'signed-in',
  refusesVisits: true,
  body: z.object({ szkodaId: z.string().min(1), dokumentId: z.string().min(1) }),
  async handle({ body: { szkodaId, dokumentId }, caller, documents, files }) {
    await claimOfAgent(caller, documents, szkodaId)
    const path = claimPartPath(szkodaId, 'medyczne', dokumentId)
    const entry = await documents.find<WpisMedyczny>(path)
    if (entry?.typ !== 'dokument') return
    // The file goes first: should that fail, the entry is still there and a repeated call can
    // finish. The other way round, the check above would return early and leave the file behind.
    await files.delete(medicalFilePath(szkodaId, dokumentId))
    await documents.delete(path)
  },
})
