// What is kept about a client goes to his new agent with him. When he is deleted for good, what was still to be done for
// him goes too, and comes back should he return.
import { allOf, type Data, removeField, type Stored, where } from '@/core/database/documents'
import { leadsCollection, userPath } from '@/core/database/paths'
import { nazwaLubEmail } from '@/core/people/people'
import type { LeadFields } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import { allRules } from '../access/allRules'
import { ownerOf } from '../access/leads/findOwner'
import type { Follower } from '../database/contract'
import { patternSegments } from '../database/matchesPattern'
import { isBoughtFromAgent } from '../exchange/isBoughtFromAgent'
import { passedOn } from '../lifecycle/inHand'
import { goneMark, openMattersOf } from '../lifecycle/lifecycle'
import { deskOf, wayOfOrder } from '../secretariat/desk'
import { job } from './frame/job'

type FollowerTransaction = Parameters<NonNullable<Follower['follow']>>[1]

async function handOver(tx: FollowerTransaction, id: string, before: LeadFields, after: LeadFields): Promise<void> {
  const [former, { agentUid, agentEmail }] = [ownerOf(before), ownerOf(after)]
  const profile = agentUid ? await tx.find<UserProfile>(userPath(agentUid)) : null
  const orgId = after.orgId ?? ''
  const [from, to] = [await deskOf(tx, former.agentUid, orgId), await deskOf(tx, agentUid, orgId)]
  for (const { collection, lifecycle } of allRules) {
    if (typeof lifecycle.handOver === 'string') continue
    const { uid, email, name } = lifecycle.handOver.agent
    const matters = openMattersOf(lifecycle)
    const ofFormer = uid ? where(uid, '==', former.agentUid) : where(email!, '==', former.agentEmail)
    const path = patternSegments(collection)
    const rows = [where('leadId', '==', id), ...(matters ? [matters.open, ofFormer] : [])]
    for (const record of await tx.list<Data>(path, rows)) {
      const order = matters?.order
      const way = order ? wayOfOrder(order.holder(record as never), from, to) : 'along'
      if (way === 'stays') continue
      tx.update([...path, record.id], {
        ...matters?.anew,
        ...(way === 'free' && order?.freed),
        orgId,
        ...(uid && { [uid]: agentUid }),
        ...(email && { [email]: agentEmail }),
        ...(name && { [name]: profile ? nazwaLubEmail(profile) : '' }),
      })
    }
  }
}

/** Before they go to his new agent, since they name the one for whom somebody has them in hand. Orders go by themselves. */
async function passOnOfClient(tx: FollowerTransaction, id: string): Promise<void> {
  for (const rules of allRules) {
    const { inHand, handOver } = rules.lifecycle
    if (typeof inHand === 'string' || typeof handOver === 'string' || openMattersOf(rules.lifecycle)?.order) continue
    const path = patternSegments(rules.collection)
    for (const record of await tx.list<Data>(path, [where('leadId', '==', id), inHand.open])) {
      const changes = await passedOn(tx, rules, record)
      if (Object.keys(changes).length > 0) tx.update([...path, record.id], changes)
    }
  }
}

/** He comes into an office with the agent whose client he was before. */
async function bringAlong(tx: FollowerTransaction, id: string, orgId: string | undefined): Promise<void> {
  for (const { collection, lifecycle } of allRules) {
    if (typeof lifecycle.handOver === 'string' && lifecycle.move !== 'withClient') continue
    const path = patternSegments(collection)
    for (const record of await tx.list<Stored<object>>(path, [where('leadId', '==', id)])) {
      if ('orgId' in record) tx.update([...path, record.id], { orgId })
    }
  }
}

async function hideOrReturn(tx: FollowerTransaction, id: string, isGone: boolean): Promise<void> {
  const ofLead = where('leadId', '==', id)
  for (const { collection, lifecycle } of allRules) {
    const matters = openMattersOf(lifecycle)
    if (!matters) continue
    const path = patternSegments(collection)
    const rows = isGone ? matters.open : where(goneMark, '==', true)
    for (const record of await tx.list<Stored<object>>(path, [allOf(ofLead, rows)])) {
      tx.update([...path, record.id], { [goneMark]: isGone || removeField() })
    }
  }
}

const keepMatters: Follower<LeadFields> = {
  collection: leadsCollection,
  // The marks of clients who are gone.
  copyFormat: 1,
  async follow({ id, before, after }, tx) {
    if (!after) return
    const hasNewAgent =
      before && ownerOf(after).agentUid !== ownerOf(before).agentUid && !isBoughtFromAgent(before, after)
    if (hasNewAgent || (before && after.secretariatMode !== before.secretariatMode)) await passOnOfClient(tx, id)
    if (hasNewAgent) await handOver(tx, id, before, after)
    if (before && after.cameFrom?.at !== before.cameFrom?.at) await bringAlong(tx, id, after.orgId)
    if (!!after.isSystemHidden !== !!before?.isSystemHidden) await hideOrReturn(tx, id, !!after.isSystemHidden)
  },
}

export default job({ followers: [keepMatters] })
