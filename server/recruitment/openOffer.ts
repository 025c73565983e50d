import type { Stored } from '@/core/database/documents'
import { jobOffersCollection, organizationPath } from '@/core/database/paths'
import type { Organization } from '@/core/records/organization'
import type { OfertaPracy } from '@/core/records/recruitment'
import type { Reader } from '../database/contract'
import { Refusal } from '../functions/frame/Refusal'
import { say } from '../say'

/** The offer behind a public page. One that was switched off, a closed office's and one that never was are refused alike. */
export async function openOffer(documents: Reader, code: string): Promise<Stored<OfertaPracy>> {
  const offer = /^[a-z0-9]{24,48}$/.test(code) ? await documents.find<OfertaPracy>([jobOffersCollection, code]) : null
  const office = offer?.aktywna ? await documents.find<Organization>(organizationPath(offer.orgId)) : null
  if (!offer?.aktywna || office?.status === 'closed')
    throw new Refusal(404, say('server.recruitment.pageInactive'), { blad: 'nie_znaleziono' })
  return offer
}
