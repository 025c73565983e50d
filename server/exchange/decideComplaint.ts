import type { Transaction } from '@/core/database/documents'
import { complaintStatus, exchangeLeadId, refundedStatus } from '@/core/leads/marketLeads'
import { leadPath, userPath } from '@/core/paths'
import type { ComplaintRecord } from '@/core/records/exchange'
import type { LeadFields } from '@/core/records/lead'
import { translate } from '@/core/text'
import { nowIso } from '@/core/time/today'
import { Refusal } from '../functions/frame/Refusal'
import { refund } from '../money/wallets'
import { complaintPath, type MarketPurchase, purchasePath } from './marketRecords'

interface Decision {
  leadId: string
  isUpheld: boolean
  /** What the buyer reads. */
  reasons: string
  by: string
}

/** An upheld complaint refunds what the purchase took, once; a rejected one gives the client back as he was. */
export async function decideComplaint(tx: Transaction, { leadId, isUpheld, reasons, by }: Decision): Promise<void> {
  const lead = await tx.read<LeadFields>(leadPath(leadId))
  const complaint = await tx.find<ComplaintRecord>(complaintPath(exchangeLeadId(leadId)))
  if (lead.status !== complaintStatus) throw new Refusal(409, translate('server.changedMeanwhile'))

  if (isUpheld) {
    const purchase = complaint && (await tx.find<MarketPurchase>(purchasePath(complaint.purchaseId)))
    if (!purchase || purchase.refundedAt) throw new Refusal(409, translate('server.exchange.nothingToRefund'))
    // Whoever has deleted his account has no wallet any more.
    if (await tx.find(userPath(purchase.buyerUid))) {
      await refund(tx, purchase.buyerUid, purchase, { details: `Uznana reklamacja ${purchase.listingId}`, by })
    }
    tx.update(purchasePath(complaint.purchaseId), { refundedAt: nowIso(), owed: 0 })
  }
  if (complaint) tx.update(complaintPath(complaint.id), { status: isUpheld ? 'UZNANA' : 'ODRZUCONA' })
  tx.update(leadPath(leadId), {
    status: isUpheld ? refundedStatus : lead.statusBeforeComplaint || 'W obsłudze',
    isSystemHidden: isUpheld,
    adminComplaintDecision: reasons,
    updatedAt: nowIso(),
  })
}
