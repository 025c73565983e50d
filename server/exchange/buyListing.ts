import type { Transaction } from '@/core/database/documents'
import { newId } from '@/core/database/ids'
import { isListedLead, marketLeadId } from '@/core/leads/marketLeads'
import { leadPath, userPath } from '@/core/database/paths'
import { senderName } from '@/core/people/people'
import type { ComplaintRecord } from '@/core/records/exchange'
import type { LeadFields } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import { nowIso } from '@/core/time/today'
import { officeOfLead } from '../access/leads/findOwner'
import { Refusal } from '../functions/frame/Refusal'
import { pay } from '../money/wallets'
import { say } from '../say'
import { boughtLead, type Buyer } from './boughtLead'
import { salesBeforeListing } from './listLead'
import { complaintPath, listingPath, type MarketListing, type MarketPurchase, purchasePath } from './marketRecords'
import { buyersPrice } from './publicListing'
import { idWithSeller } from './sellersPart'

/** The seller's part of a fixed price. */
const sellersPercent = 80

interface Order {
  listingId: string
  /** In PLN. He pays no more than he was shown. */
  shownPrice: number
  buyer: Buyer
}

/** Gives the price in PLN. All of it happens or nothing: whoever comes second finds the listing gone and pays nothing. */
export async function buyListing(
  tx: Transaction,
  { listingId, shownPrice, buyer }: Order,
  now = new Date(),
): Promise<number> {
  const listing = await tx.find<MarketListing>(listingPath(listingId))
  const leadId = marketLeadId(listingId)
  const lead = await tx.find<LeadFields>(leadPath(leadId))
  if (lead?.agentUid === buyer.uid) throw new Refusal(409, say('server.exchange.isYours'))
  const isStillThere = listing?.onOffer && (listing.sellerUid ? lead && isListedLead(lead) : !lead)
  if (!isStillThere) throw new Refusal(409, say('server.exchange.gone'))
  const price = buyersPrice(listing)
  if (price !== shownPrice) throw new Refusal(409, say('server.exchange.priceChanged', { price }))

  const { sellerUid, settlementType } = listing
  const isShared = !!sellerUid && settlementType === 'split'
  const buyersProfile = isShared ? await tx.find<UserProfile>(userPath(buyer.uid)) : null
  const payment = await pay(tx, buyer.uid, price * 100, {
    kind: 'zakup',
    details: `Zakup kontaktu ${listingId}`,
    by: buyer.email,
  })
  if (!payment) throw new Refusal(409, say('server.exchange.noMoney'))

  const [purchaseId, at] = [newId(), nowIso(now)]
  const owed = sellerUid && settlementType === 'flat' ? price * sellersPercent : 0
  const purchase: MarketPurchase = {
    ...payment,
    ...{ listingId, buyerUid: buyer.uid, sellerUid, at, owed, refundedAt: '' },
    ...(sellerUid &&
      lead && {
        sellerOrgId: officeOfLead(lead),
        sellersLeadId: idWithSeller(leadId, sellerUid),
        salesBefore: salesBeforeListing(lead),
      }),
    ...(isShared && { buyerName: senderName(buyersProfile ?? buyer) }),
  }
  tx.create(purchasePath(purchaseId), purchase)
  // The client's name and number are now on his card alone.
  tx.update(listingPath(listingId), { onOffer: false, sellerUid: '', contact: null, purchaseId })
  tx.set(leadPath(leadId), boughtLead(listing, lead, buyer, now))
  const complaint: ComplaintRecord = {
    status: 'KUPIONY',
    leadId,
    purchaseId,
    buyerUid: buyer.uid,
    buyerEmail: buyer.email,
    sellerUid,
    purchasedAt: at,
    price,
    settlementType,
    splitPercent: listing.splitPercent,
    complaintReason: '',
    complaintNote: '',
    complaintAt: '',
    decision: '',
    sellerGetsNothing: false,
    ...(isShared && lead?.originalOwnerName && { sellerName: lead.originalOwnerName }),
  }
  tx.set(complaintPath(listingId), complaint)
  return price
}
