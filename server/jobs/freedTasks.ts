// What was in the hands of an assistant who serves an adviser no more is free for his others.
import { allOf, type Stored, where } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { newId } from '@/core/database/ids'
import {
  dataPath,
  delegationsCollection,
  officeInboundCollection,
  officeRecurringCollection,
  leadIndexCollection,
  leadPath,
  officeTasksCollection,
  panelRequestsCollection,
  secretariatRequestsCollection,
  userPath,
  usersCollection,
} from '@/core/database/paths'
import { nazwaLubEmail } from '@/core/people/people'
import { officeIdOf } from '@/core/people/roles'
import type { LeadFields, LeadMeeting } from '@/core/records/lead'
import type { InboundContact, RecurringTaskTemplate } from '@/core/records/office'
import type { Delegation, OfficeTask } from '@/core/records/secretariat'
import type { UserProfile } from '@/core/records/user'
import { newSecretariatRequest } from '@/core/secretariat/newSecretariatRequest'
import { nowIso } from '@/core/time/today'
import { recordsIn } from '../access/fields'
import { actorOf } from '../access/identify'
import { worksOnLead } from '../access/leads/leadRoles'
import { ownerOf } from '../access/leads/findOwner'
import type { StoredRequest } from '../clientPanel/panelRecords'
import type { Follower } from '../database/contract'
import type { Services } from '../services'
import { assistantsOf } from '../secretariat/assistantUidsOf'
import { deskOf } from '../secretariat/desk'
import { forWholeSecretariat, freedOrder, holderOfOrder, unclaimed } from '../secretariat/orders'
import { enqueue } from './frame/enqueue'
import { forEachMatching } from './frame/forEachMatching'
import { job } from './frame/job'

type FollowerTransaction = Parameters<NonNullable<Follower['follow']>>[1]

async function free(tx: FollowerTransaction, { bossUid, assistantUid, assistantEmail }: Delegation): Promise<void> {
  const ofAdviser = where('bossUid', '==', bossUid)
  for (const task of await tx.list<OfficeTask>([officeTasksCollection], [ofAdviser, where('status', '==', 'open')])) {
    const changes = {
      ...(task.assistantUid === assistantUid && forWholeSecretariat),
      ...(task.claimedBy === assistantEmail && unclaimed),
    }
    if (Object.keys(changes).length > 0) tx.update([officeTasksCollection, task.id], changes)
  }
  const ordered = [ofAdviser, where('assistantUid', '==', assistantUid)]
  for (const { id } of await tx.list<RecurringTaskTemplate>([officeRecurringCollection], ordered))
    tx.update([officeRecurringCollection, id], forWholeSecretariat)
}

type Parted = Pick<Delegation, 'bossUid' | 'assistantUid' | 'assistantEmail' | 'assistantName'>
type HandingBack = Services & { now: Date; payload: Parted }

function queueHandingBack(
  tx: FollowerTransaction,
  { bossUid, assistantUid, assistantEmail, assistantName }: Delegation,
): void {
  const parted: Parted = { bossUid, assistantUid, assistantEmail, assistantName }
  enqueue(tx, 'freedTasks', parted)
}

const followDelegations: Follower<Delegation> = {
  collection: delegationsCollection,
  // Tasks that were left with somebody before they became free.
  copyFormat: 1,
  async follow({ before, after }, tx) {
    const ended = after ?? before
    if (!ended || after?.status === 'active') return
    await free(tx, ended)
    if (before?.status === 'active') queueHandingBack(tx, ended)
  },
}

const adviserFields = (person: Stored<UserProfile>) => ({
  bossUid: person.id,
  bossEmail: toLowerTrimmed(person.email),
  bossName: nazwaLubEmail(person),
})

/** An order may stay with its adviser when its client gets another one. It goes after the client once he has left. */
async function passOnOrders(tx: FollowerTransaction, bossUid: string): Promise<void> {
  const open = allOf(where('bossUid', '==', bossUid), where('status', '==', 'open'))
  for (const order of await tx.list<OfficeTask>([officeTasksCollection], [open])) {
    const client = order.leadId ? await tx.find<LeadFields>(leadPath(order.leadId)) : null
    const { agentUid } = ownerOf(client)
    const adviser = agentUid && agentUid !== bossUid ? await tx.find<UserProfile>(userPath(agentUid)) : null
    if (!adviser) continue
    const desk = await deskOf(tx, agentUid, order.orgId)
    if (!desk.isThere) continue
    tx.update([officeTasksCollection, order.id], {
      ...(!desk.isServedBy(holderOfOrder(order)) && freedOrder),
      ...adviserFields(adviser),
    })
  }
}

const officeWhereHeWorks = (person: UserProfile | null) => (person && !person.isBlocked ? officeIdOf(person) : null)

/** Switched off, moved to another office, or gone with his account. */
const followLeavers: Follower<UserProfile> = {
  collection: `D/${usersCollection}`,
  copyFormat: 1,
  async follow({ id, before, after }, tx) {
    const office = officeWhereHeWorks(before)
    const hasLeft = before ? office && office !== officeWhereHeWorks(after) : after?.isBlocked
    if (!hasLeft) return
    const served = allOf(where('assistantUid', '==', id), where('status', '==', 'active'))
    for (const delegation of await tx.list<Delegation>([delegationsCollection], [served])) {
      await free(tx, delegation)
      queueHandingBack(tx, delegation)
    }
    await passOnOrders(tx, id)
  },
}

/**
 * Once, orders went with their client to advisers whom nobody serves, and lay there unseen. This stays: such orders come
 * back from old backups.
 */
const returnHidden: Follower<OfficeTask> = {
  collection: officeTasksCollection,
  copyFormat: 1,
  async follow({ id, before, after }, tx) {
    if (before || after?.status !== 'open' || !after.leadId || after.createdBy === after.bossEmail) return
    const holder = holderOfOrder(after)
    const present = await deskOf(tx, after.bossUid, after.orgId)
    if (holder ? present.isServedBy(holder) : present.isStaffed) return
    const giver = await findGiver(tx, after)
    const desk = giver && (await deskOf(tx, giver.id, after.orgId))
    const isBack = giver && desk?.isThere
    tx.update([officeTasksCollection, id], {
      ...(!(isBack && desk.isServedBy(holder)) && freedOrder),
      ...(isBack && adviserFields(giver)),
    })
  },
}

async function findGiver(tx: FollowerTransaction, { createdBy, orgId }: OfficeTask) {
  const named = await tx.list<UserProfile>(dataPath(usersCollection), [where('email', '==', createdBy)])
  return named.find((person) => officeIdOf(person) === officeIdOf({ orgId }))
}

/**
 * While nobody serves him, whoever has called for him stands in a list that nobody opens. So he learns of it himself. In an
 * office that he has left, his colleagues go on with it.
 */
async function passCallsOn({ documents, now, payload }: HandingBack): Promise<void> {
  const { bossUid, assistantUid, assistantEmail, assistantName } = payload
  const office = officeWhereHeWorks(await documents.find<UserProfile>(userPath(bossUid)))
  if (!office || (await assistantsOf(documents, bossUid, now)).length > 0) return
  const waiting = allOf(where('orgId', '==', office), where('bossUid', '==', bossUid), where('outcome', '==', 'open'))
  for (const { id } of await documents.list<InboundContact>([officeInboundCollection], [waiting])) {
    await documents.transaction(async (tx) => {
      const call = await tx.find<InboundContact>([officeInboundCollection, id])
      if (call?.outcome !== 'open' || call.bossUid !== bossUid) return
      const { orgId, bossEmail, bossName, leadId, leadName, channel, fromName, fromPhone, fromEmail, topic } = call
      const said = [channel, fromName, fromPhone, fromEmail, topic].filter(Boolean).join(' · ')
      const request = newSecretariatRequest(
        {
          ...{ orgId, bossUid, bossEmail: bossEmail ?? '', bossName, assistantUid, assistantEmail, assistantName },
          ...{ leadId, leadName: leadName || fromName, question: said, kind: 'info' },
        },
        now,
      )
      const requestId = newId()
      tx.create([secretariatRequestsCollection, requestId], request)
      tx.update([officeInboundCollection, id], { outcome: 'passed', requestId, handledAt: nowIso(now) })
    })
  }
}

/**
 * What she has planned with his clients, such as another call, would be in nobody's calendar; and what they had asked in
 * their portal, she would go on answering in his name.
 */
async function handBack({ documents, now, payload }: HandingBack): Promise<void> {
  const { bossUid, assistantUid: uid, assistantEmail: email } = payload
  const isHers = ({ user, completed }: LeadMeeting) => !completed && toLowerTrimmed(user) === email
  const profile = await documents.find<UserProfile>(userPath(uid))
  const assistant = profile && !profile.isBlocked ? await actorOf({ uid, email }, documents, now) : null
  // He may have given her access again, or she has one of her own.
  const isHisAlone = (lead: LeadFields | null): lead is LeadFields =>
    lead?.agentUid === bossUid && !(assistant && worksOnLead(assistant, lead))
  const ofAdviser = where('agentUid', '==', bossUid)
  await forEachMatching<LeadFields>(documents, [leadIndexCollection], ofAdviser, async ({ id, meetings }) => {
    if (!recordsIn(meetings).some(isHers)) return
    await documents.transaction(async (tx) => {
      const lead = await tx.find<LeadFields>(leadPath(id))
      if (!isHisAlone(lead)) return
      tx.update(leadPath(id), {
        meetings: lead.meetings?.map((meeting) =>
          meeting && isHers(meeting) ? { ...meeting, user: lead.agentEmail } : meeting,
        ),
      })
    })
  })
  const handedToHer = [ofAdviser, where('prowadzi.uid', '==', uid)]
  for (const { id } of await documents.list<StoredRequest>([panelRequestsCollection], handedToHer)) {
    await documents.transaction(async (tx) => {
      const request = await tx.find<StoredRequest>([panelRequestsCollection, id])
      if (request?.prowadzi?.uid !== uid || !isHisAlone(await tx.find<LeadFields>(leadPath(request.leadId)))) return
      tx.update([panelRequestsCollection, id], { prowadzi: null })
    })
  }
}

export default job<Parted>({
  followers: [followDelegations, followLeavers, returnHidden],
  async work(parting) {
    await passCallsOn(parting)
    await handBack(parting)
  },
})
