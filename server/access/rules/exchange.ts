// The leads exchange. What is on offer is read through its functions, which leave out who the client is.
import { complaintPeriodMs, exchangeLeadId, isListedLead } from '@/core/leads/marketLeads'
import { leadPath, marketComplaintsCollection } from '@/core/paths'
import type { ComplaintRecord } from '@/core/records/exchange'
import type { Lead } from '@/core/records/lead'
import { deleted, deletedWithClient, stays } from '../../lifecycle/lifecycle'
import { field, ownId } from '../conditions'
import { oneOf, texts } from '../fieldTypes'
import { rulesFor, serverOnly } from '../rulesFor'

export const marketListings = serverOnly('market_listings', {
  lifecycle: { ...stays, client: deleted(({ id }) => ownId.is(exchangeLeadId(id))) },
  keys: ['onOffer', 'sellerUid', 'dodanyAt'],
  indexes: [
    ['onOffer', 'dodanyAt'],
    ['onOffer', 'sellerUid'],
  ],
})

/** Kept for the books. They name no client. */
export const marketPurchases = serverOnly('market_purchases', {
  lifecycle: stays,
  keys: ['owed', 'at'],
  indexes: [['owed', 'at']],
})

const complaintFields = ['status', 'complaintReason', 'complaintNote', 'complaintAt', 'buyerEmail']

export const marketComplaints = rulesFor<ComplaintRecord>(marketComplaintsCollection, {
  lifecycle: {
    ...stays,
    client: deletedWithClient,
    handOver: 'stay',
    account: deleted(({ uid }) => field('buyerUid').is(uid)),
  },
  keys: ['leadId', 'buyerUid', 'status'],
  indexes: [['leadId'], ['buyerUid']],
  authorFields: ['buyerEmail'],
  async change(me, before, after, write) {
    const isInTime = write.now - Date.parse(before.purchasedAt) <= complaintPeriodMs
    if (before.buyerUid !== me.uid || before.status !== 'KUPIONY' || after.status !== 'REKLAMACJA') return false
    const lead = await write.after<Lead>(leadPath(before.leadId))
    return isInTime && write.changesOnly(...complaintFields) && !!lead && !isListedLead(lead)
  },
  fields: {
    status: oneOf('KUPIONY', 'REKLAMACJA', 'UZNANA', 'ODRZUCONA'),
    ...texts('leadId', 'purchaseId', 'buyerUid', 'buyerEmail', 'purchasedAt'),
    ...texts('complaintReason', 'complaintNote', 'complaintAt'),
  },
})
