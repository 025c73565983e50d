// All that a listing told of a client stays on his buyer's card.
import { marketLeadId } from '@/core/leads/marketLeads'
import { leadPath } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import type { Follower } from '../database/contract'
import { listingsCollection, type MarketListing } from '../exchange/marketRecords'
import { publicListing } from '../exchange/publicListing'
import { job } from './frame/job'

const keepOnCard: Follower<MarketListing> = {
  collection: listingsCollection,
  copyFormat: 1,
  async follow({ id, after }, tx) {
    if (!after?.purchaseId || after.onOffer) return
    const lead = await tx.find<LeadFields>(leadPath(marketLeadId(id)))
    if (!lead?.purchasedAt || lead.marketListing) return
    tx.update(leadPath(lead.id), { marketListing: publicListing({ ...after, id }, '') })
  },
}

export default job({ followers: [keepOnCard] })
