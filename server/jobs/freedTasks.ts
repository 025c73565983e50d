// What was in the hands of an assistant who serves an adviser no more is free for his others.
import { allOf, where } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/emails'
import {
  dataPath,
  delegationsCollection,
  officeRecurringCollection,
  officeTasksCollection,
  usersCollection,
} from '@/core/paths'
import { nazwaLubEmail } from '@/core/people/people'
import { officeIdOf } from '@/core/people/roles'
import type { RecurringTaskTemplate } from '@/core/records/office'
import type { Delegation, OfficeTask } from '@/core/records/secretariat'
import type { UserProfile } from '@/core/records/user'
import type { Follower } from '../database/contract'
import { deskOf } from '../secretariat/desk'
import { forWholeSecretariat, freedOrder, holderOfOrder, unclaimed } from '../secretariat/orders'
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

const followDelegations: Follower<Delegation> = {
  collection: delegationsCollection,
  // Tasks that were left with somebody before they became free.
  copyFormat: 1,
  async follow({ before, after }, tx) {
    const ended = after ?? before
    if (ended && after?.status !== 'active') await free(tx, ended)
  },
}

const followSwitchedOff: Follower<UserProfile> = {
  collection: `D/${usersCollection}`,
  copyFormat: 1,
  async follow({ id, before, after }, tx) {
    if (!after?.isBlocked || before?.isBlocked) return
    const served = allOf(where('assistantUid', '==', id), where('status', '==', 'active'))
    for (const delegation of await tx.list<Delegation>([delegationsCollection], [served])) await free(tx, delegation)
  },
}

/** Once, orders went with their client to advisers whom nobody serves, and lay there unseen. */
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
      ...(isBack && { bossUid: giver.id, bossEmail: toLowerTrimmed(giver.email), bossName: nazwaLubEmail(giver) }),
    })
  },
}

async function findGiver(tx: FollowerTransaction, { createdBy, orgId }: OfficeTask) {
  const named = await tx.list<UserProfile>(dataPath(usersCollection), [where('email', '==', createdBy)])
  return named.find((person) => officeIdOf(person) === officeIdOf({ orgId }))
}

export default job({ followers: [followDelegations, followSwitchedOff, returnHidden] })
