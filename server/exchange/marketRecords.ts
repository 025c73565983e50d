// What the exchange keeps for itself.
import { marketComplaintsCollection, marketPurchasesCollection } from '@/core/database/paths'
import type { ListingDetails, SettlementType, SoldContact } from '@/core/records/exchange'
import type { FormerSales } from '@/core/records/lead'
import { nowIso } from '@/core/time/today'
import type { Payment } from '../money/wallets'

/** Who the client is: known to the exchange alone until he is bought, and then only to his agent. */
export interface ClientContact {
  name: string
  phone: string
  email: string
  address: string
}

/** One lead of the exchange, under the id by which all purchases of it go. */
export interface MarketListing extends Partial<ListingDetails> {
  onOffer: boolean
  /** Empty for the exchange's own stock. */
  sellerUid: string
  /** Whole PLN. */
  price: number
  settlementType: SettlementType
  splitPercent: number | null
  dodanyAt: string
  /** Of stock that nobody has bought yet. */
  contact: ClientContact | null
  /** The newest one. */
  purchaseId: string
}

export interface MarketPurchase extends Payment, SoldContact {
  buyerUid: string
  /** What stays with the seller stays in this office, also when he leaves it. Older sales don't tell. */
  sellerOrgId?: string
  /** Under which id the records about the client stay with the seller. */
  sellersLeadId?: string
  /** What he was sold before. `jobs/formerSales` gives it to the figures. */
  salesBefore?: FormerSales[]
}

export const listingsCollection = 'market_listings'
export const purchasesCollection = marketPurchasesCollection

export const listingPath = (listingId: string) => [listingsCollection, listingId]
export const purchasePath = (purchaseId: string) => [purchasesCollection, purchaseId]
export const complaintPath = (listingId: string) => [marketComplaintsCollection, listingId]

/** A contact that the exchange itself offers. */
export function stockListing(
  listing: Omit<MarketListing, 'onOffer' | 'sellerUid' | 'settlementType' | 'splitPercent' | 'dodanyAt' | 'purchaseId'>,
  now = new Date(),
): MarketListing {
  return {
    ...listing,
    onOffer: true,
    sellerUid: '',
    settlementType: 'flat',
    splitPercent: null,
    dodanyAt: nowIso(now),
    purchaseId: '',
  }
}
