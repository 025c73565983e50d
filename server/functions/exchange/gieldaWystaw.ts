/*
 * Lets an agent put a lead on the exchange or take it back, with akcja choosing between the two.
 * Either way the work runs in one transaction, so its checks and writes stand or fall together.
 */
import { z } from 'zod'
import { isListedLead } from '@/core/leads/marketLeads'
import { leadPath } from '@/core/database/paths'
import { listingLimits } from '@/core/records/exchange'
import type { LeadFields } from '@/core/records/lead'
import { listLead, withdrawLead } from '../../exchange/listLead'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'

const leadId = z.string().min(1).max(100)
/**
 * Accepts whole numbers only, with both limits included.
 */
const within = ({ min, max }: { min: number; max: number }) => z.int().min(min).max(max)

const terms = z.object({
  akcja: z.literal('wystaw'),
  leadId,
  settlementType: z.enum(['flat', 'split']),
  price: within(listingLimits.price),
  splitPercent: within(listingLimits.splitPercent),
  marketNote: z.string().trim().min(1).max(2000),
})

export default serverFunction({
  caller: 'signed-in',
  refusesVisits: true,
  body: z.discriminatedUnion('akcja', [terms, z.object({ akcja: z.literal('wycofaj'), leadId })]),
  async handle({ body, caller, documents }) {
    const { uid, email, profile } = caller
    await documents.transaction(async (tx) => {
      if (body.akcja === 'wystaw') {
        const seller = { uid, email, name: profile?.name ?? '' }
        return listLead(tx, documents, { leadId: body.leadId, seller, terms: body })
      }
      const lead = await tx.find<LeadFields>(leadPath(body.leadId))
      // A lead that does not exist gives undefined here, so it is refused in the same way as one
      // held by another agent.
      if (lead?.agentUid !== uid) throw new Refusal(409, say('server.exchange.alreadySold'))
      // A lead that is not listed is left as it is, so repeating a withdrawal succeeds without a
      // second write.
      if (isListedLead(lead)) withdrawLead(tx, body.leadId)
    })
  },
})
