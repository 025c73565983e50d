// Tells an agent of a lead that somebody else has given him.
import { isSampleLead } from '@/core/leads/leadVocabulary'
import { leadPath, leadsCollection, userPath } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import { minutaMs } from '@/core/time/days'
import { ownerOf } from '../access/leads/findOwner'
import type { Follower } from '../database/contract'
import { pushOnceIn, pushTokensOf } from '../pushTo'
import { sayTo } from '../say'
import { enqueue } from './frame/enqueue'
import { job } from './frame/job'

const followOwner: Follower<LeadFields> = {
  collection: leadsCollection,
  copyFormat: null,
  tellsPeople: true,
  async follow({ id, before, after }, tx, authorUid) {
    const { agentUid, agentEmail } = ownerOf(after)
    if (!after || !agentUid || agentUid === authorUid || agentUid === ownerOf(before).agentUid) return
    // What he has typed in through the server has no author there.
    if (!before && agentEmail && after.createdBy === agentEmail) return
    // He has just bought it himself.
    if (after.purchasedAt && after.purchasedAt !== before?.purchasedAt) return
    if (isSampleLead(after) || pushTokensOf(await tx.find<UserProfile>(userPath(agentUid))).length === 0) return
    enqueue(tx, 'leadPush', { leadId: id, agentUid }, undefined, authorUid)
  },
}

export default job<{ leadId: string; agentUid: string }>({
  followers: [followOwner],
  tellsPeople: true,
  async work(services) {
    const { account, documents, payload } = services
    const { leadId, agentUid } = payload
    const lead = await documents.find<LeadFields>(leadPath(leadId))
    if (!lead || lead.deleted || lead.agentUid !== agentUid) return
    const agent = await documents.find<UserProfile>(userPath(agentUid))
    const message = {
      type: 'NEW_LEAD',
      title: sayTo(agent)('server.push.newLeadTitle'),
      body: [lead.name, lead.source].filter(Boolean).join(' · '),
      data: { leadId },
      sound: true,
    }
    // Somebody may hand over hundreds of clients, and strangers fill in forms.
    await pushOnceIn(minutaMs, ['lead-push', agentUid], services, agent, message, account)
  },
})
