import { isOwnLead } from '@/core/leads/leadAccess'
import { makeHistoryEntry, toHistoryArray } from '@/core/leads/leadHistory'
import { leadPath } from '@/core/database/paths'
import { policyAnniversaryWindow } from '@/core/policies/policyAnniversary'
import type { HistoryEntry, LeadFields } from '@/core/records/lead'
import { arrayUnion, db, runTransaction, updateDocument } from '@/platform/database'
import type { Root } from '../root'

type Deps = Pick<Root, 'openedLeads' | 'isAdmin'> & { user: { uid: string; email: string } }

/** What opening a card leaves on the lead. Nobody asked for it, so a failure is told to the console only. */
export async function noteCardOpened(
  { openedLeads, user, isAdmin }: Deps,
  leadId: string,
  now = new Date(),
): Promise<void> {
  const lead = openedLeads[leadId]
  if (!lead) return
  if (lead.supportFinishedUnread && (isAdmin || isOwnLead(lead, user))) {
    await updateDocument(db, leadPath(leadId), { supportFinishedUnread: false }).catch(console.error)
  }
  if (!owedAnniversaryEntry(lead, leadId, now)) return
  await runTransaction(db, async (tx) => {
    const entry = owedAnniversaryEntry(await tx.read<LeadFields>(leadPath(leadId)), leadId, now)
    if (entry) tx.update(leadPath(leadId), { history: arrayUnion(entry) })
  }).catch((error: unknown) => console.error('Błąd auto-loga rocznicy:', error))
}

/** One a calendar year, however often the card is opened. */
function owedAnniversaryEntry(lead: LeadFields, leadId: string, now: Date): HistoryEntry | null {
  const { isWindow, daysLeft } = policyAnniversaryWindow(lead, now)
  const year = now.getFullYear()
  const isThisYears = ({ type, date }: HistoryEntry) =>
    type === 'anniversary_auto_log' && new Date(date).getFullYear() === year
  if (!isWindow || toHistoryArray(lead.history).some(isThisYears)) return null

  const content = `📢 SYSTEM: Rozpoczęto okno rocznicowe (Pozostało: ${daysLeft} dni). Wymagany przegląd ochrony i analiza nowych potrzeb klienta.`
  const entry = makeHistoryEntry('anniversary_auto_log', content, 'KELVO AI', now)
  return { ...entry, id: `ann_auto_${year}_${leadId}`, what: ['auto'] }
}
