import { z } from 'zod'
import { increment } from '@/core/database/documents'
import { jobOffersCollection, recruitmentLogosCollection } from '@/core/paths'
import { applicationLimits } from '@/core/recruitment/limits'
import { openOffer } from '../../recruitment/openOffer'
import { serverFunction } from '../frame/serverFunction'
import { perHour } from '../frame/throttle'

/** What the public page of an offer shows. A manager's preview is no visit. */
export default serverFunction({
  method: 'GET',
  route: '/api/rekrutacja/strona',
  caller: 'anyone',
  throttle: perHour(1200),
  query: z.object({ s: z.string(), podglad: z.string().optional() }),
  async handle({ query: { s, podglad }, documents }) {
    const { id, orgId, nazwaBiura, tytul, opis, miasto, kontaktRodo } = await openOffer(documents, s)
    if (podglad !== '1') await documents.update([jobOffersCollection, id], { wejscia: increment(1) })
    const { logo = '' } = (await documents.find<{ logo?: string }>([recruitmentLogosCollection, orgId])) ?? {}
    const { plikMaxMB, razemMaxMB } = applicationLimits
    return { nazwaBiura, logo, tytul, opis, miasto, kontaktRodo, limity: { plikMaxMB, razemMaxMB } }
  },
})
