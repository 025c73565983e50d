// A lead says how far its client has come with his portal, and whether he waits for an answer.
import { where } from '@/core/database/documents'
import { sameValue } from '@/core/database/storedValues'
import { leadPath, panelAccessCollection, panelRequestsCollection } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import type { StoredAccess, StoredRequest } from '../clientPanel/panelRecords'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

const keepMark = (collection: string): Follower<StoredAccess | StoredRequest> => ({
  collection,
  copyFormat: 1,
  async follow({ before, after }, tx) {
    const { leadId } = (after ?? before)!
    const lead = await tx.find<LeadFields>(leadPath(leadId))
    if (!lead) return
    const access = await tx.find<StoredAccess>([panelAccessCollection, leadId])
    const requests = await tx.list<StoredRequest>([panelRequestsCollection], [where('leadId', '==', leadId)])
    const panelKlienta = {
      status: access?.status ?? 'brak',
      nowaProsba: requests.some(({ status }) => status === 'nowa'),
    }
    if (!sameValue(lead.panelKlienta, panelKlienta)) tx.update(leadPath(leadId), { panelKlienta })
  },
})

export default job({ followers: [keepMark(panelAccessCollection), keepMark(panelRequestsCollection)] })
