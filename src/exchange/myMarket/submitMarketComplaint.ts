import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { complaintStatus, exchangeLeadId } from '@/core/leads/marketLeads'
import { leadPath, marketComplaintsCollection } from '@/core/paths'
import type { Lead } from '@/core/records/lead'
import { translate } from '@/core/text'
import { nowIso } from '@/core/time/today'
import { errorMessage } from '@/core/userError'
import { arrayUnion, type Database, runTransaction, updateDocument } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'
import { zglosReklamacjeGieldy } from '../hubService'
import { reportUnfiledComplaint } from '../reportUnfiledComplaint'

interface Complaint {
  /** As it was shown to the buyer. */
  reason: string
  note: string
}

/** Tells whether the client is marked as complained about. */
export async function submitMarketComplaint(
  db: Database,
  { email, name }: { email: string; name?: string },
  lead: Pick<Lead, 'id'>,
  { reason, note }: Complaint,
): Promise<boolean> {
  const complaint = { complaintReason: reason, complaintNote: note }
  const content = `🚨 ZGŁOSZONO REKLAMACJĘ: ${reason}. Uwagi: ${note}`
  try {
    // Not in the queue: money and a deadline hang on it, and the exchange must hear of it as well.
    await runTransaction(db, async (tx) =>
      tx.update(leadPath(lead.id), {
        ...complaint,
        status: complaintStatus,
        complaintAt: nowIso(),
        history: arrayUnion(makeHistoryEntry('system', content, name || email)),
      }),
    )
  } catch (error) {
    setAiToast({
      type: 'error',
      message: translate('sek.MyMarketDashboard.bladWysylania', { blad: errorMessage(error) }),
    })
    return false
  }
  await fileWithExchange(db, email, lead.id, complaint)
  setAiToast({ type: 'success', message: translate('myMarket.complaintSent') })
  return true
}

/** The client is locked already, so where the exchange takes no complaint its administrators must hear of it. */
async function fileWithExchange(
  db: Database,
  buyerEmail: string,
  leadId: string,
  complaint: { complaintReason: string; complaintNote: string },
): Promise<void> {
  const listingId = exchangeLeadId(leadId)
  try {
    await updateDocument(db, [marketComplaintsCollection, listingId], {
      ...complaint,
      status: 'REKLAMACJA',
      complaintAt: nowIso(),
      buyerEmail,
    })
  } catch (error) {
    console.error('Hub quarantine update failed:', errorMessage(error))
    const outcome = await zglosReklamacjeGieldy(listingId, complaint.complaintReason, complaint.complaintNote)
    if (!outcome.success) await reportUnfiledComplaint(leadId, outcome.error)
  }
}
