import { z } from 'zod'
import { increment } from '@/core/database/documents'
import { jobOffersCollection, recruitmentLogosCollection } from '@/core/database/paths'
import { applicationLimits, offerFieldLimits } from '@/core/recruitment/limits'
import { przytnij } from '@/core/texts/textTools'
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
    const { id, orgId, ...offer } = await openOffer(documents, s)
    const shown = (name: keyof typeof offerFieldLimits) => przytnij(offer[name], offerFieldLimits[name])
    if (podglad !== '1') await documents.update([jobOffersCollection, id], { wejscia: increment(1) })
    const { logo = '' } = (await documents.find<{ logo?: string }>([recruitmentLogosCollection, orgId])) ?? {}
    const { plikMaxMB, razemMaxMB } = applicationLimits
    return {
      nazwaBiura: shown('nazwaBiura'),
      logo,
      tytul: shown('tytul'),
      opis: shown('opis'),
      miasto: shown('miasto'),
      kontaktRodo: shown('kontaktRodo'),
      limity: { plikMaxMB, razemMaxMB },
    }
  },
})
