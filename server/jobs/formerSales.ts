// Keeps for each seller what her figures need of clients who are a colleague's now, or whom the exchange has taken.
import { allOf, documentId, where, type Writer } from '@/core/database/documents'
import { sameValue } from '@/core/database/storedValues'
import { formerSalesCollection, formerSalesId, leadsCollection } from '@/core/database/paths'
import { marketOfficeId } from '@/core/leads/marketLeads'
import { formerSalesOf } from '@/core/policies/sales'
import type { FormerSales, LeadFields } from '@/core/records/lead'
import type { Follower, Reader } from '../database/contract'
import { salesBeforeListing } from '../exchange/listLead'
import { type MarketPurchase, purchasesCollection } from '../exchange/marketRecords'
import { job } from './frame/job'

const collection = [formerSalesCollection]

const keptOf = (lead: LeadFields | null) =>
  lead?.orgId === marketOfficeId ? salesBeforeListing(lead) : formerSalesOf(lead)

const mirror: Follower<LeadFields> = {
  collection: leadsCollection,
  // With the second form came the sales to clients on the exchange, with the third those that count from a day ahead,
  // with the fourth their first days.
  copyFormat: 4,
  async follow({ id, before, after }, tx, authorUid) {
    const [earlier, sales] = [keptOf(before), keptOf(after)]
    if (before && sameValue(earlier, sales)) return
    // Only when all copies are made anew is there one of a client who seems to have just been created.
    const isNew = before || authorUid
    replace(tx, id, isNew ? idsOf(id, earlier) : await storedOf(id, tx), sales)
  },
}

/** His buyer's record tells nothing of them. */
const ofSoldClients: Follower<MarketPurchase> = {
  collection: purchasesCollection,
  copyFormat: 1,
  follow({ id, before, after }, tx) {
    const [earlier = [], sales = []] = [before?.salesBefore, after?.salesBefore]
    if (!sameValue(earlier, sales)) replace(tx, id, idsOf(id, earlier), sales)
  },
}

const idsOf = (of: string, sales: readonly FormerSales[]) => sales.map(({ seller }) => formerSalesId(of, seller))

function replace(tx: Writer, of: string, stored: readonly string[], sales: readonly FormerSales[]): void {
  const kept = idsOf(of, sales)
  for (const stale of stored.filter((copy) => !kept.includes(copy))) tx.delete([...collection, stale])
  for (const [place, own] of sales.entries()) tx.set([...collection, kept[place]], own)
}

/** "`" is the character after "_". */
async function storedOf(leadId: string, reader: Reader): Promise<string[]> {
  const ofLead = allOf(where(documentId, '>=', formerSalesId(leadId, '')), where(documentId, '<', `${leadId}\``))
  const stored = await reader.list<FormerSales>(collection, [ofLead])
  // Another client's id may begin like his.
  return stored.map(({ id }) => id).filter((id, n) => id === formerSalesId(leadId, stored[n].seller))
}

export default job({ followers: [mirror, ofSoldClients] })
