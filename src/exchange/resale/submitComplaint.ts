import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { complaintStatus, exchangeLeadId } from '@/core/leads/marketLeads'
import { leadPath } from '@/core/paths'
import type { Lead } from '@/core/records/lead'
import { translate } from '@/core/text'
import { nowIso } from '@/core/time/today'
import { failureText } from '@/core/userError'
import { arrayUnion, type Database, runTransaction } from '@/platform/database'
import { wyslijAlarm } from '@/platform/orgChat'
import { setAiToast } from '@/ui/aiToast'
import { zglosReklamacjeGieldy } from '../hubService'
import { reportUnfiledComplaint } from '../reportUnfiledComplaint'

interface Complaint {
  /** A code of `complaintReasons`. */
  reason: string
  note: string
}

/** Locks the client until the exchange has decided. Tells whether that and the alarm succeeded. */
export async function handleSubmitComplaint(
  db: Database,
  userEmail: string,
  lead: Pick<Lead, 'id'>,
  { reason, note }: Complaint,
): Promise<boolean> {
  const content = `🚨 ZGŁOSZONO REKLAMACJĘ. Powód: ${reason}. Lead jest weryfikowany.`
  try {
    // Not in the queue: money and a deadline hang on it, and the exchange must hear of it as well.
    await runTransaction(db, async (tx) =>
      tx.update(leadPath(lead.id), {
        status: complaintStatus,
        isSystemHidden: true,
        complaintReason: reason,
        complaintNote: note,
        complaintDate: nowIso(),
        history: arrayUnion(makeHistoryEntry('system', content, userEmail)),
      }),
    )
    const outcome = await zglosReklamacjeGieldy(exchangeLeadId(lead.id), reason, note)
    if (!outcome.success) await reportUnfiledComplaint(lead.id, outcome.error)
    await wyslijAlarm('reklamacja', { leadId: lead.id, powod: reason })
  } catch (error) {
    console.error('Błąd reklamacji:', error)
    setAiToast({ type: 'error', message: failureText(error, translate('sek.wsparcieICzat.bladFormularza')) })
    return false
  }
  setAiToast({ type: 'success', message: translate('sek.wsparcieICzat.zgloszenieWyslane') })
  return true
}
