// A lead names its owner twice, by uid and by e-mail. This keeps the two together, and its claims with them.
import { where } from '@/core/database/documents'
import { claimsCollection, hardDeadlinesCollection, leadsCollection } from '@/core/paths'
import type { LeadFields } from '@/core/records/lead'
import { findOwner, noOwner, ownerOf } from '../access/leads/findOwner'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

const claimDeadlinePrefix = 'szk_'

const keepOwner: Follower<LeadFields> = {
  collection: leadsCollection,
  copyFormat: null,

  async complete({ before, after }, reader) {
    const old = ownerOf(before)
    const named = ownerOf(after)
    const byEmail = named.agentEmail !== old.agentEmail
    const byUid = named.agentUid !== old.agentUid
    if (byEmail === byUid) return after.agentEmail ? { ...after, agentEmail: named.agentEmail } : after

    // Where nobody answers to the new name, the former owner must still lose the lead.
    const unknown = { ...noOwner, ...(byEmail ? { agentEmail: named.agentEmail } : { agentUid: named.agentUid }) }
    return { ...after, ...((await findOwner(before, after, reader)) ?? unknown) }
  },

  async follow({ id, before, after }, tx) {
    const { agentUid, agentEmail } = ownerOf(after)
    if (!before || !after || agentUid === ownerOf(before).agentUid) return

    const ofLead = [where('leadId', '==', id)]
    const [claims, deadlines] = await Promise.all([
      tx.list([claimsCollection], ofLead),
      tx.list([hardDeadlinesCollection], ofLead),
    ])
    for (const claim of claims) tx.update([claimsCollection, claim.id], { agentUid, agentEmail, orgId: after.orgId })
    for (const deadline of deadlines.filter((found) => found.id.startsWith(claimDeadlinePrefix))) {
      tx.update([hardDeadlinesCollection, deadline.id], { ownerUid: agentUid, ownerEmail: agentEmail })
    }
  },
}

export default job({ followers: [keepOwner] })
