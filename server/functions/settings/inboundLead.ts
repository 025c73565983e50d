import { z } from 'zod'
import { where } from '@/core/database/documents'
import { newId } from '@/core/database/ids'
import { leadPath, organizationPath } from '@/core/database/paths'
import type { Organization } from '@/core/records/organization'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { perHour } from '../frame/throttle'
import { serverFunction } from '../frame/serverFunction'
import { agentsToChoose, chooseAgent } from './incoming/chooseAgent'
import { incomingLead } from './incoming/incomingLead'
import { hashOfKey } from './kluczApiBiura'

const typed = z
  .union([z.string(), z.number()])
  .nullish()
  .transform((value) =>
    String(value ?? '')
      .trim()
      .slice(0, 2000),
  )

/** Takes over a lead from another program that holds the office's key. */
export default serverFunction({
  caller: 'anyone',
  throttle: perHour(2000),
  body: z.object({ firstName: typed, lastName: typed, phone: typed, email: typed, source: typed, notes: typed }),
  async handle({ body, documents, request }) {
    const key = /^Bearer (\S{10,200})$/.exec(request.headers.authorization ?? '')?.[1]
    const [known] = key
      ? await documents.list<{ orgId: string }>(['api_keys'], [where('hash', '==', hashOfKey(key))])
      : []
    if (!known) throw new Refusal(401, say('server.inbound.wrongKey'))
    if (!body.phone && !body.email.includes('@')) throw new Refusal(400, say('server.inbound.noContact'))

    const { orgId } = known
    const id = newId()
    const office = await documents.find<Organization>(organizationPath(orgId))
    if (office?.status === 'closed') throw new Refusal(403, say('server.inbound.officeClosed'))
    const choice = await agentsToChoose(documents, orgId, office?.leadDistribution)
    await documents.transaction(async (tx) => {
      const agent = await chooseAgent(tx, choice)
      tx.create(leadPath(id), incomingLead(body, orgId, agent))
    })
    return { id }
  },
})
