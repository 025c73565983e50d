// The records of purchases from before they said what was paid and how a complaint ended: the client's card told it.
import { where } from '@/core/database/documents'
import { complaintStatus } from '@/core/leads/marketLeads'
import { leadPath, marketComplaintsCollection } from '@/core/database/paths'
import type { ComplaintRecord } from '@/core/records/exchange'
import type { LeadFields } from '@/core/records/lead'
import type { Follower } from '../database/contract'
import { complaintPath, type MarketPurchase, purchasePath } from '../exchange/marketRecords'
import { type LedgerEntry, ledgerCollection } from '../money/wallets'
import { job } from './frame/job'

const completeOlder: Follower<ComplaintRecord> = {
  collection: marketComplaintsCollection,
  copyFormat: 1,
  async follow({ id, after }, tx) {
    // The update below sets the price, so a completed record stops here and is not worked out
    // again.
    if (!after?.purchaseId || after.price !== undefined) return
    const lead = await tx.find<LeadFields>(leadPath(after.leadId))
    const purchase = await tx.find<MarketPurchase>(purchasePath(after.purchaseId))
    // Without a purchase the price becomes 0 and the seller stays empty, which also keeps
    // sellerGetsNothing false.
    const { sellerUid = '', amount = 0, at = '' } = purchase ?? {}
    // The terms from before the listing win as a whole: a field missing there takes its default,
    // not the lead's present value.
    const { settlementType = 'flat', splitPercent = null } = lead?.beforeListing ?? lead ?? {}
    const sales = [where('owner', '==', sellerUid), where('kind', '==', 'sprzedaz')]
    // The space before the id keeps a record "12" from matching details that end in "112". Only a
    // sale entered after the purchase counts.
    const wasPaid = (await tx.list<LedgerEntry>([ledgerCollection], sales)).some(
      (entry) => entry.details.endsWith(` ${id}`) && entry.at > at,
    )
    // The exchange had not answered, and the card alone was locked.
    const isUnfiled = after.status === 'KUPIONY' && lead?.status === complaintStatus
    // An amount of 12500 is stored as a price of 125. The seller gets nothing only if the
    // complaint was already UZNANA, he is known, the terms are flat and no later sale entry was
    // found; a split settlement gives false.
    tx.update(complaintPath(id), {
      ...{ sellerUid, price: amount / 100, settlementType, splitPercent },
      ...(isUnfiled && {
        status: 'REKLAMACJA',
        complaintReason: lead.complaintReason ?? '',
        complaintNote: lead.complaintNote ?? '',
        complaintAt: lead.complaintAt ?? lead.complaintDate ?? '',
      }),
      decision: lead?.adminComplaintDecision ?? '',
      sellerGetsNothing: after.status === 'UZNANA' && !!sellerUid && settlementType === 'flat' && !wasPaid,
    } satisfies Partial<ComplaintRecord>)
  },
}

export default job({ followers: [completeOlder] })
