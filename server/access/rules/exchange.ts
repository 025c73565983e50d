// The leads exchange. What is on offer is read through its functions, which leave out who the client is.
import { allOf, anyOf, not } from '@/core/database/documents'
import { exchangeLeadId } from '@/core/leads/marketLeads'
import { marketComplaintsCollection, marketPurchasesCollection } from '@/core/database/paths'
import type { ComplaintRecord } from '@/core/records/exchange'
import type { MarketPurchase } from '../../exchange/marketRecords'
import { blankedWithClient, changed, deleted, stays } from '../../lifecycle/lifecycle'
import { field, ownId } from '../conditions'
import { onlyFields } from '../fields'
import { rulesFor, serverOnly } from '../rulesFor'

export const marketListings = serverOnly('market_listings', {
  lifecycle: { ...stays, inHand: 'namesNobody', client: deleted(({ id }) => ownId.is(exchangeLeadId(id))) },
  keys: ['onOffer', 'sellerUid', 'dodanyAt'],
  indexes: [
    ['onOffer', 'dodanyAt'],
    ['onOffer', 'sellerUid'],
  ],
})

/** Kept for the books. They name no client, and what the seller had sold him goes when she has him forgotten. */
export const marketPurchases = rulesFor<MarketPurchase>(marketPurchasesCollection, {
  lifecycle: {
    ...stays,
    inHand: 'namesNobody',
    client: changed(
      ({ id }) => field('sellersLeadId').is(id),
      () => ({ salesBefore: [] }),
    ),
  },
  keys: ['owed', 'at', 'buyerUid', 'sellerUid', 'sellerOrgId', 'sellersLeadId', 'listingId'],
  indexes: [['owed', 'at'], ['buyerUid'], ['sellerUid'], ['sellerOrgId'], ['sellersLeadId'], ['listingId']],
  private: true,
  read: (me) => field('sellerUid').is(me.uid),
  trim: () => ({ rows: true, hiddenKeys: ['buyerUid'], copy: (purchase) => onlyFields(purchase, fieldsOfSale) }),
})

/**
 * From which money he was bought is no matter of the seller, nor by whom, unless they share the commission: only then is
 * there a name.
 */
const fieldsOfSale = [
  ...['listingId', 'sellerUid', 'at', 'owed', 'refundedAt', 'buyerForgotAt', 'sellerForgotAt', 'buyerName'],
]

/** The rest is between the buyer and the exchange. */
const sellersFields = ['status', 'leadId', 'sellerUid', 'purchasedAt', 'sellerGetsNothing']

/** It tells what becomes of somebody's money, so it stays when the client is forgotten. */
export const marketComplaints = rulesFor<ComplaintRecord>(marketComplaintsCollection, {
  lifecycle: {
    ...stays,
    inHand: 'namesNobody',
    client: blankedWithClient({ complaintNote: '' }),
    handOver: 'stay',
    account: deleted(({ uid }) => field('buyerUid').is(uid)),
    inClientExport: false,
  },
  keys: ['leadId', 'buyerUid', 'sellerUid', 'status'],
  indexes: [['leadId'], ['buyerUid'], ['sellerUid'], ['status']],
  read: (me) => anyOf(field('buyerUid').is(me.uid), field('sellerUid').is(me.uid)),
  trim: (me) => ({
    rows: allOf(!me.isSuperAdmin, not(field('buyerUid').is(me.uid))),
    copy: (purchase) => onlyFields(purchase, sellersFields),
  }),
})
