// Asks again who may still make the calls that were planned, when a client gets another adviser or an assistant's access
// changes.
import { where } from '@/core/database/documents'
import { delegationsCollection, leadsCollection } from '@/core/database/paths'
import { marketOfficeId } from '@/core/leads/marketLeads'
import type { LeadFields } from '@/core/records/lead'
import type { Delegation } from '@/core/records/secretariat'
import { ownerOf } from '../access/leads/findOwner'
import type { Follower } from '../database/contract'
import { isBoughtFromAgent } from '../exchange/isBoughtFromAgent'
import { passPlannedCallsOn, type PlannedCalls } from '../lifecycle/plannedCalls'
import { afterSlips, enqueue } from './frame/enqueue'
import { job } from './frame/job'

const followOwner: Follower<LeadFields> = {
  collection: leadsCollection,
  copyFormat: null,
  async follow({ id, before, after }, tx) {
    if (!before || !after) return
    const isSold = isBoughtFromAgent(before, after)
    if (!isSold && [before.orgId, after.orgId].includes(marketOfficeId)) return
    const { agentUid: adviserUid, agentEmail } = ownerOf(before)
    const isSame = ownerOf(after).agentUid === adviserUid && before.secretariatMode === after.secretariatMode
    if (isSame || !adviserUid) return
    const served = await tx.list<Delegation>([delegationsCollection], [where('bossUid', '==', adviserUid)])
    const planners = [agentEmail, ...served.map(({ assistantEmail }) => assistantEmail)]
    const asked: PlannedCalls = { advisers: [adviserUid], planners, leadId: id, isSold }
    enqueue(tx, 'plannedCalls', asked, isSold ? undefined : afterSlips())
  },
}

const followAccess: Follower<Delegation> = {
  collection: delegationsCollection,
  copyFormat: null,
  follow({ before }, tx) {
    if (before?.status !== 'active') return
    const asked: PlannedCalls = { advisers: [before.bossUid], planners: [before.assistantEmail] }
    enqueue(tx, 'plannedCalls', asked, afterSlips())
  },
}

export default job<PlannedCalls>({
  followers: [followOwner, followAccess],
  work: ({ documents, now, payload }) => passPlannedCallsOn(documents, payload, now),
})
