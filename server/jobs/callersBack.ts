// A caller who was passed on to an adviser waits in the secretariat again once that is taken back: else nobody would have him.
import { where } from '@/core/database/documents'
import { officeInboundCollection, secretariatRequestsCollection } from '@/core/database/paths'
import type { InboundContact } from '@/core/records/office'
import type { SecretariatRequest } from '@/core/records/secretariat'
import { warsawDateInDays } from '@/core/time/today'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

const waitingAgain = { outcome: 'open', outcomeNote: '', requestId: null, handledAt: null } as const

const followWithdrawals: Follower<SecretariatRequest> = {
  collection: secretariatRequestsCollection,
  copyFormat: null,
  async follow({ id, before, after }, tx) {
    if (before?.status !== 'open' || after?.status !== 'withdrawn') return
    // As far back as her list goes.
    const lately = where('createdAt', '>=', warsawDateInDays(-90))
    const passed = [where('orgId', '==', after.orgId), where('outcome', '==', 'passed'), lately]
    for (const caller of await tx.list<InboundContact>([officeInboundCollection], passed)) {
      if (caller.requestId !== id) continue
      tx.update([officeInboundCollection, caller.id], waitingAgain)
      // While he waits, nothing has solved itself.
      tx.update([secretariatRequestsCollection, id], { answer: '' })
    }
  },
}

export default job({ followers: [followWithdrawals] })
