import { arrayUnion, type Transaction } from '@/core/database/documents'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { canComplainMarketLead, complaintReasonText, complaintStatus } from '@/core/leads/marketLeads'
import { leadPath } from '@/core/database/paths'
import { salesOf } from '@/core/policies/sales'
import type { ComplaintRecord } from '@/core/records/exchange'
import type { LeadFields } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import { nowIso } from '@/core/time/today'
import { Refusal } from '../functions/frame/Refusal'
import { say } from '../say'
import { complaintPath, listingPath, type MarketListing } from './marketRecords'

interface Complaint {
  listingId: string
  buyer: { uid: string; email: string }
  reason: string
  note: string
}

/** Locks the client, whoever works on him by now, until the complaint is decided. One who was forgotten has no card. */
export async function fileComplaint(
  tx: Transaction,
  { listingId, buyer, reason, note }: Complaint,
  now = new Date(),
): Promise<void> {
  const purchase = await tx.find<ComplaintRecord>(complaintPath(listingId))
  if (purchase?.buyerUid !== buyer.uid) throw new Refusal(403, say('server.exchange.notBuyer'))
  if (purchase.status !== 'KUPIONY') throw new Refusal(409, say('server.exchange.oneComplaint'))
  if (!canComplainMarketLead(purchase, now)) throw new Refusal(409, say('server.exchange.complaintTooLate'))
  const listing = await tx.find<MarketListing>(listingPath(listingId))
  if (listing?.onOffer) throw new Refusal(409, say('server.exchange.complaintWhileListed'))

  const lead = await tx.find<LeadFields>(leadPath(purchase.leadId))
  // He was worth his price, and a client with a policy must not vanish, also where his buyer has archived him.
  const isInsured = salesOf(lead, true).some(({ state }) => state !== 'resignation')
  if (isInsured) throw new Refusal(409, say('server.exchange.complaintAfterSale'))

  const at = nowIso(now)
  const complaint = { complaintReason: reason, complaintNote: note }
  tx.update(complaintPath(listingId), {
    ...complaint,
    status: 'REKLAMACJA',
    complaintAt: at,
    buyerEmail: buyer.email,
  } satisfies Partial<ComplaintRecord>)
  if (!lead) return
  const entry = `🚨 ZGŁOSZONO REKLAMACJĘ. Powód: ${complaintReasonText(translate, reason)}. Lead jest weryfikowany.`
  tx.update(leadPath(purchase.leadId), {
    ...complaint,
    status: complaintStatus,
    isSystemHidden: true,
    complaintDate: at,
    updatedAt: at,
    history: arrayUnion(makeHistoryEntry('system', entry, buyer.email, now)),
  })
}
