import { z } from 'zod'
import { documentIdIn, limitTo, where } from '@/core/database/documents'
import { leadPath, leadsCollection } from '@/core/database/paths'
import type { Lead } from '@/core/records/lead'
import { serverFunction } from '../frame/serverFunction'

const mostAtOnce = 500

/** Finds the sample clients that nobody has removed, and deletes those that are named. */
export default serverFunction({
  caller: 'super-admin',
  refusesVisits: true,
  body: z.object({ akcja: z.enum(['szukaj', 'usun']), ids: z.array(z.string()).max(mostAtOnce).default([]) }),
  async handle({ body: { akcja, ids }, documents }) {
    const isSample = where('isDemo', '==', true)
    if (akcja === 'szukaj') {
      const found = await documents.list<Lead>([leadsCollection], [isSample, limitTo(mostAtOnce)])
      return { leady: found.map(({ id, name, agentEmail, orgId }) => ({ id, name, agentEmail, orgId })) }
    }
    const samples = ids.length > 0 ? await documents.list([leadsCollection], [documentIdIn(ids), isSample]) : []
    await documents.batch((batch) => {
      for (const { id } of samples) batch.delete(leadPath(id))
    })
    return { usunieto: samples.length }
  },
})
