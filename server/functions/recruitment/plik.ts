/*
 * Sends one stored document of a candidate as a download. The candidate is looked up together with
 * the caller before anything else, and the timeline is written only once the file has been found,
 * so a failed request leaves no entry.
 */
import { z } from 'zod'
import { arrayUnion } from '@/core/database/documents'
import { candidatesCollection } from '@/core/database/paths'
import type { WpisKandydata } from '@/core/records/recruitment'
import { nowIso } from '@/core/time/today'
import { candidateFilePath } from '../../files/candidateFiles'
import { fileResponse } from '../../files/fileResponse'
import { candidateOf } from '../../recruitment/officeOfCaller'
import { recruitmentRefusal } from '../../recruitment/refusal'
import { serverFunction } from '../frame/serverFunction'

/** The document at place `i` of the candidate `k`. His timeline tells who has taken it. */
export default serverFunction({
  method: 'GET',
  route: '/api/rekrutacja/plik',
  caller: 'signed-in',
  query: z.object({ k: z.string().min(1).max(100), i: z.coerce.number().int().min(0) }),
  async handle({ query: { k, i }, caller, documents, files }) {
    const candidate = await candidateOf(documents, caller, k)
    // A missing list or a place past its end gives `undefined` and ends in the same refusal as a
    // file that is gone from storage.
    const entry = candidate.pliki?.[i]
    const file = entry && (await files.find(candidateFilePath(candidate.id, entry.id)))
    if (!file) throw recruitmentRefusal('plik_uszkodzony')
    const note: WpisKandydata = { kiedy: nowIso(), kto: caller.email, co: `Pobrano dokument: ${entry.nazwa}` }
    await documents.update([candidatesCollection, candidate.id], { historia: arrayUnion(note) })

    const response = fileResponse(files, file)
    // `attachment` has the browser save the document instead of showing it, and `no-store` keeps a
    // copy out of its cache.
    response.headers.set('content-disposition', 'attachment')
    response.headers.set('cache-control', 'no-store')
    return response
  },
})
