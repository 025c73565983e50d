import { z } from 'zod'
import { isAiFunctionOn } from '@/core/ai/aiFunctions'
import { organizationPath } from '@/core/database/paths'
import type { Organization } from '@/core/records/organization'
import { openOffer } from '../../recruitment/openOffer'
import { readCvHints } from '../../recruitment/readCv'
import { recruitmentRefusal } from '../../recruitment/refusal'
import { readGivenFile } from '../../recruitment/storeCandidate'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'
import { enforceThrottle, perDay, perHour } from '../frame/throttle'

/** Reads a CV, so that its owner need not type what it says. Nothing is stored. Only a refused file is answered by 400. */
export default serverFunction({
  route: '/api/rekrutacja/odczyt',
  caller: 'anyone',
  aiSwitch: 'dokumenty',
  maxMegabytes: 6,
  body: z.object({ s: z.string(), plik: z.object({ nazwa: z.string(), dane: z.string() }) }),
  async handle(call) {
    const { body, documents, providers, origin } = call
    const { id, orgId } = await openOffer(documents, body.s)
    await enforceThrottle(call, ['cv-hints', id, origin], perHour('LIMIT_CV_HINTS_PER_HOUR'))
    const { file, fault } = await readGivenFile(body.plik)
    if (fault) throw new Refusal(400, say('server.fileTypeRefused'), { blad: fault })

    const office = await documents.find<Organization>(organizationPath(orgId))
    if (!isAiFunctionOn(office, 'dokumenty')) throw new Refusal(503, say('server.aiSwitchedOff'))
    await enforceThrottle(call, ['cv-hints', orgId], perDay('LIMIT_AI_PER_DAY'))
    const podpowiedzi = await readCvHints(providers.ai, file.bytes).catch((error: unknown) => {
      // What the model made of it is no fault of the file's.
      throw error instanceof SyntaxError || error instanceof z.ZodError ? recruitmentRefusal('limit') : error
    })
    return { podpowiedzi }
  },
})
