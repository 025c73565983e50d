/*
 * Hands a stored medical file to the agent of its claim. The claim is checked before storage is
 * asked, so anybody else gets the same 403 whether the document exists or not.
 */
import { z } from 'zod'
import { fileResponse } from '../../files/fileResponse'
import { medicalFilePath } from '../../files/medicalFiles'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'
import { claimOfAgent } from './claimOfAgent'

/** `s` is the claim, `d` the medical document. */
export default serverFunction({
  method: 'GET',
  caller: 'signed-in',
  refusesVisits: true,
  query: z.object({ s: z.string().min(1), d: z.string().min(1) }),
  async handle({ query: { s, d }, caller, documents, files }) {
    await claimOfAgent(caller, documents, s)
    const file = await files.find(medicalFilePath(s, d))
    if (!file) throw new Refusal(400, say('server.unknownFile'), { blad: 'nie_znaleziono' })
    const response = fileResponse(files, file)
    // Health data must not linger in a browser's or proxy's cache.
    response.headers.set('cache-control', 'no-store')
    return response
  },
})
