import type { Transaction } from '@/core/database/documents'
import { complaintStatus, refundedStatus } from '@/core/leads/marketLeads'
import { leadPath, userPath } from '@/core/database/paths'
import type { ComplaintRecord } from '@/core/records/exchange'
import type { LeadFields } from '@/core/records/lead'
import { nowIso } from '@/core/time/today'
import { Refusal } from '../functions/frame/Refusal'
import { refund } from '../money/wallets'
import { say } from '../say'
import { complaintPath, type MarketPurchase, purchasePath } from './marketRecords'

interface Decision {
  listingId: string
  isUpheld: boolean
  /** What the buyer reads. */
  reasons: string
  by: string
}

/** An upheld complaint refunds what the purchase took, once; a rejected one unlocks the client, if he still exists. */
export async function decideComplaint(tx: Transaction, { listingId, isUpheld, reasons, by }: Decision): Promise<void> {
  const complaint = await tx.find<ComplaintRecord>(complaintPath(listingId))
  if (complaint?.status !== 'REKLAMACJA') throw new Refusal(409, say('server.changedMeanwhile'))
  const { purchaseId, leadId } = complaint
  const purchase = await tx.read<MarketPurchase>(purchasePath(purchaseId))
  const lead = await tx.find<LeadFields>(leadPath(leadId))

  if (isUpheld) {
    // Whoever has deleted his account has no wallet any more.
    if (await tx.find(userPath(purchase.buyerUid))) {
      await refund(tx, purchase.buyerUid, purchase, { details: `Uznana reklamacja ${listingId}`, by })
    }
    tx.update(purchasePath(purchaseId), { refundedAt: nowIso(), owed: 0 })
  }
  tx.update(complaintPath(listingId), {
    status: isUpheld ? 'UZNANA' : 'ODRZUCONA',
    decision: reasons,
    sellerGetsNothing: isUpheld && purchase.owed > 0,
  } satisfies Partial<ComplaintRecord>)

  if (!lead) return
  tx.update(leadPath(leadId), {
    ...(isUpheld ? { status: refundedStatus, isSystemHidden: true } : unlocked(lead)),
    adminComplaintDecision: reasons,
    updatedAt: nowIso(),
  })
}

/** What was done on the card meanwhile stays. */
function unlocked({ status, statusBeforeComplaint, deleted, systemHiddenAt }: LeadFields): LeadFields {
  return {
    isSystemHidden: !!deleted && !!systemHiddenAt,
    ...(status === complaintStatus && { status: statusBeforeComplaint || 'W obsłudze' }),
  }
}
