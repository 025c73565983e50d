import { z } from 'zod'
import { msPerDay } from '@/core/time/days'
import type { Company } from '@/core/records/company'
import type { CompanyRegistry } from '../../providers/contract'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'
import { perDay } from '../frame/throttle'

const mostRemembered = 5000

/** Oldest first. The register is public and slow to change, so all offices share its answers for a day. */
const remembered = new Map<string, { company: Company; until: number }>()

async function findCompany(registry: CompanyRegistry, nip: string): Promise<Company | null> {
  const known = remembered.get(nip)
  if (known && known.until > Date.now()) return known.company

  const company = await registry.byTaxNumber(nip)
  remembered.delete(nip)
  if (company) remembered.set(nip, { company, until: Date.now() + msPerDay })
  const [oldest] = remembered.keys()
  if (remembered.size > mostRemembered) remembered.delete(oldest)
  return company
}

export default serverFunction({
  method: 'GET',
  caller: 'signed-in',
  aiSwitch: 'detektyw',
  throttle: perDay('LIMIT_REGISTRY_PER_DAY'),
  query: z.object({ nip: z.string().regex(/^\d{10}$/) }),
  async handle({ query, providers }) {
    const company = await findCompany(providers.registry, query.nip)
    if (!company) throw new Refusal(400, say('app.toastGusNotFound'))
    return company
  },
})
