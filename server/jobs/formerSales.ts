// Keeps for each seller what her figures need of clients who are a colleague's now.
import { allOf, documentId, where } from '@/core/database/documents'
import { sameValue } from '@/core/database/storedValues'
import { formerSalesCollection, formerSalesId, leadsCollection } from '@/core/database/paths'
import { formerSalesOf } from '@/core/policies/sales'
import type { FormerSales, LeadFields } from '@/core/records/lead'
import type { Follower, Reader } from '../database/contract'
import { job } from './frame/job'

const collection = [formerSalesCollection]

const mirror: Follower<LeadFields> = {
  collection: leadsCollection,
  copyFormat: 1,
  async follow({ id, before, after }, tx, authorUid) {
    const [earlier, sales] = [formerSalesOf(before), formerSalesOf(after)]
    if (before && sameValue(earlier, sales)) return
    const kept = sales.map((own) => formerSalesId(id, own.seller))
    const isKept = new Set(kept)
    // Only when all copies are made anew is there one of a client who seems to have just been created.
    const isNew = before || authorUid
    const stored = isNew ? earlier.map(({ seller }) => formerSalesId(id, seller)) : await storedOf(id, tx)
    for (const stale of stored.filter((copy) => !isKept.has(copy))) tx.delete([...collection, stale])
    for (const [place, own] of sales.entries()) tx.set([...collection, kept[place]], own)
  },
}

/** "`" is the character after "_". */
async function storedOf(leadId: string, reader: Reader): Promise<string[]> {
  const ofLead = allOf(where(documentId, '>=', formerSalesId(leadId, '')), where(documentId, '<', `${leadId}\``))
  const stored = await reader.list<FormerSales>(collection, [ofLead])
  // Another client's id may begin like his.
  return stored.map(({ id }) => id).filter((id, n) => id === formerSalesId(leadId, stored[n].seller))
}

export default job({ followers: [mirror] })
