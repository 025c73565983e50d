// What was in the hands of an assistant who serves an adviser no more is free for his others.
import { where } from '@/core/database/documents'
import { delegationsCollection, officeRecurringCollection, officeTasksCollection } from '@/core/paths'
import type { RecurringTaskTemplate } from '@/core/records/office'
import type { Delegation, OfficeTask } from '@/core/records/secretariat'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

export const forWholeSecretariat = { assistantUid: null, assistantEmail: null, assistantName: '' }
const unclaimed = { claimedBy: null, claimedByName: '', claimedAt: null }

const followDelegations: Follower<Delegation> = {
  collection: delegationsCollection,
  // Tasks that were left with somebody before they became free.
  copyFormat: 1,
  async follow({ before, after }, tx) {
    const ended = after ?? before
    if (!ended || after?.status === 'active') return
    const { bossUid, assistantUid, assistantEmail } = ended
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
  },
}

export default job({ followers: [followDelegations] })
