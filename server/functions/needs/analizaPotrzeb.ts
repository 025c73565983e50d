import { z } from 'zod'
import type { WersjaApk } from '@/core/needs/needsDocument'
import { needsAnalysesCollection } from '@/core/database/paths'
import { nowIso } from '@/core/time/today'
import { mayAnalyseNeeds } from '../../access/leadRights'
import { needsPdf } from '../../needs/needsPdf'
import { say } from '../../say'
import { leadFor } from '../frame/leadFor'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'
import { approve } from './analizaPotrzeb/approve'
import { needsFileName, noteDelivery, sendVersion } from './analizaPotrzeb/sendVersion'

/** Approves a client's needs analysis, and gives out or mails what was approved. */
export default serverFunction({
  caller: 'signed-in',
  body: z.discriminatedUnion('akcja', [
    z.object({
      akcja: z.literal('zatwierdz'),
      leadId: z.string().min(1),
      dane: z.unknown(),
      /** The new version's id. Asked again after a lost answer, it is approved and mailed once. */
      id: z.uuid().optional(),
    }),
    z.object({ akcja: z.enum(['pobierz', 'wyslij', 'papier']), id: z.string().min(1) }),
  ]),
  // Whoever helps an agent reads his analyses, but signs none with his name and writes to none of his clients.
  refusesVisits: ({ akcja }) => akcja !== 'pobierz',
  async handle(call) {
    const { body, documents } = call
    if (body.akcja === 'zatwierdz') {
      const lead = await leadFor({ ...call, body }, mayAnalyseNeeds)
      return approve(call, lead, body.dane, body.id)
    }
    const version = await documents.find<WersjaApk>([needsAnalysesCollection, body.id])
    if (!version) throw new Refusal(400, say('server.unknownRecord'))
    const lead = await leadFor({ ...call, body: version }, mayAnalyseNeeds)
    if (body.akcja === 'wyslij') return sendVersion(call, lead, version)
    if (body.akcja === 'papier') {
      return documents.batch((batch) => noteDelivery(batch, version.id, { kanal: 'papier', kiedy: nowIso() }))
    }
    return { nazwa: needsFileName(version), pdfBase64: (await needsPdf(version)).toString('base64') }
  },
})
