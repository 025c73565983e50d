/*
 * Lets another program post a lead with an office's key instead of a signed-in user. The hash of
 * the key finds the office, whose record and agents are read before the transaction starts. Inside
 * it, a card the office already has gets a note; otherwise a new card is made for the client's
 * former adviser, or else for whoever is next in turn. Each refusal comes before anything is
 * written.
 */
import { z } from 'zod'
import { where } from '@/core/database/documents'
import { newId } from '@/core/database/ids'
import { leadPath, organizationPath } from '@/core/database/paths'
import type { Organization } from '@/core/records/organization'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { perHour } from '../frame/throttle'
import { serverFunction } from '../frame/serverFunction'
import { longestLine } from '@/core/limits/textLimits'
import { oneByOne } from '../../incoming/oneByOne'
import { enqueue } from '../../jobs/frame/enqueue'
import { agentsToChoose, chooseAgent } from './incoming/chooseAgent'
import { formerAdviser } from './incoming/formerAdviser'
import { incomingLead } from './incoming/incomingLead'
import { noteOnKnownCard } from './incoming/knownCard'
import { hashOfKey } from './kluczApiBiura'

/**
 * Null or absent becomes '', a number becomes its digits, and what is too long is cut, not
 * refused. Trimming comes first, so with a longest of 5, '  1234567' gives '12345'.
 */
const textOf = (longest: number) =>
  z
    .union([z.string(), z.number()])
    .nullish()
    .transform((value) =>
      String(value ?? '')
        .trim()
        .slice(0, longest),
    )
const typed = textOf(longestLine)

/** Takes over a lead from another program that holds the office's key. */
export default serverFunction({
  caller: 'anyone',
  throttle: perHour(2000),
  body: z.object({
    firstName: typed,
    lastName: typed,
    phone: typed,
    email: typed,
    source: typed,
    notes: textOf(10_000),
  }),
  async handle({ body, documents, request }) {
    // A missing or misshapen header leaves this undefined, so nothing is looked up and the answer
    // is the same 401 as for an unknown key.
    const key = /^Bearer (\S{10,200})$/.exec(request.headers.authorization ?? '')?.[1]
    const [known] = key
      ? await documents.list<{ orgId: string }>(['api_keys'], [where('hash', '==', hashOfKey(key))])
      : []
    if (!known) throw new Refusal(401, say('server.inbound.wrongKey'))
    // A phone is enough by itself; without one, the email must at least contain an @.
    if (!body.phone && !body.email.includes('@')) throw new Refusal(400, say('server.inbound.noContact'))

    const { orgId } = known
    // Made before it is known whether a card is needed. For a known client no card carries this
    // id, yet the answer looks the same.
    const id = newId()
    const office = await documents.find<Organization>(organizationPath(orgId))
    if (office?.status === 'closed') throw new Refusal(403, say('server.inbound.officeClosed'))
    const choice = await agentsToChoose(documents, orgId, office?.leadDistribution)
    await oneByOne(documents, orgId, async (tx) => {
      if (await noteOnKnownCard(documents, tx, orgId, body)) return
      const agent = (await formerAdviser(documents, choice, orgId, body)) ?? (await chooseAgent(tx, choice))
      tx.create(leadPath(id), incomingLead(body, orgId, agent))
      if (!agent) enqueue(tx, 'leadPush', { leadId: id, agentUid: '' })
    })
    // Whoever fills in a form learns nothing of whom the office knows.
    return { id }
  },
})
