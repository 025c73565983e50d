// Lending a client to a helper. His access hangs on the lead's own fields; the loan only says when it ends.
import { minutaMs } from '@/core/time/days'
import { ServerTime, type Stored } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { isOwnLead } from '@/core/leads/leadAccess'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { endedLoan, loanClosingText, longestClosingNote } from '@/core/leads/leadLoans'
import { dataPath, leadLoanDocId, leadLoansCollection, leadPath, messagesCollection } from '@/core/database/paths'
import { newId } from '@/core/database/ids'
import type { Lead, LeadLoan } from '@/core/records/lead'
import type { ContactAccessLevel, OfficeAuthor } from '@/core/records/user'
import { officeIdOf } from '@/core/people/roles'
import { translate } from '@/core/texts/text'
import { giveBack } from '@/ui/lostTexts'
import type { SetToast } from '@/ui/toastMessage'
import { nowIso } from '@/core/time/today'
import { errorMessage } from '@/core/texts/userError'
import { arrayUnion, db, deleteDocument, runTransaction, serverTime, updateDocument } from '@/platform/database'
import { isRefusal } from '../keptNotes'
import { loanDurations } from './loanDurations'

/** A colleague, or a partner from another office. */
export interface Helper {
  uid: string
  email: string
  name: string
  isExternal: boolean
  accessLevel?: ContactAccessLevel
}

export interface SupportRequest {
  supporterEmail: string
  note: string
  hours: number
}

interface Deps {
  user: OfficeAuthor
  leads: readonly Lead[]
  selectedLeadId: string | null
  contacts: readonly Helper[]
  getDisplayName(email: string): string
  setIsSupportModalOpen(isOpen: boolean): void
  setIsFinishSupportModalOpen(isOpen: boolean): void
  closeLeads(leadIds: readonly string[]): void
  setAiToast: SetToast
}

function uidOf({ user, contacts }: Deps, email: string): string | undefined {
  return [user, ...contacts].find((person) => toLowerTrimmed(person.email) === email)?.uid
}

function loanPath(leadId: string, helperUid: string) {
  return [leadLoansCollection, leadLoanDocId(leadId, helperUid)]
}

export async function handleSupportRequest(deps: Deps, request: SupportRequest): Promise<void> {
  const { user, leads, selectedLeadId: leadId, setAiToast } = deps
  const helperEmail = toLowerTrimmed(request.supporterEmail)
  if (!leadId || !helperEmail) return
  const helperUid = uidOf(deps, helperEmail)
  if (!helperUid)
    return setAiToast({ type: 'error', message: translate('sek.wsparcieICzat.brakId', { email: helperEmail }) })

  const duration = loanDurations.find(({ hours }) => hours === request.hours) ?? loanDurations[0]
  const loan: LeadLoan = {
    leadId,
    leadName: leads.find(({ id }) => id === leadId)?.name ?? '',
    ownerUid: user.uid,
    ownerEmail: user.email,
    helperUid,
    helperEmail,
    status: 'active',
    createdAt: nowIso(),
    expiresAt: new ServerTime(Date.now() + duration.hours * 60 * minutaMs),
    durationHours: duration.hours,
  }
  try {
    await storeLoan(loan, { duration: duration.text, note: request.note.trim() || 'Brak', orgId: officeIdOf(user) })
    deps.setIsSupportModalOpen(false)
    const message = translate('sek.wsparcieICzat.dostepNadany', { duration: translate(duration.labelKey) })
    setAiToast({ type: 'success', message })
  } catch (error) {
    console.error('Błąd wsparcia:', error)
    setAiToast({ type: 'error', message: translate('sek.wsparcieICzat.bladZapisu', { blad: errorMessage(error) }) })
  }
}

/**
 * Together, so that nobody gets a client without the loan that ends his access. Neither this nor the end waits in the
 * queue: the owner would take a client for lent, or worse, for returned.
 */
function storeLoan(loan: LeadLoan, { duration, note, orgId }: Record<'duration' | 'note' | 'orgId', string>) {
  const { leadId, leadName, ownerEmail, helperUid, helperEmail } = loan
  const entry = `PROŚBA O WSPARCIE (${duration}): Przekazano do ${helperEmail}. Notatka: ${note}`
  return runTransaction(db, async (tx) => {
    tx.set(loanPath(leadId, helperUid), loan)
    tx.update(leadPath(leadId), {
      isSupportActive: true,
      supporterEmail: helperEmail,
      history: arrayUnion(makeHistoryEntry('support', entry, ownerEmail)),
    })
    tx.set(dataPath(messagesCollection, newId()), {
      text: `SYSTEM: 🆘 Otrzymano dostęp tymczasowy (${duration}) do klienta ${leadName || 'Bez nazwy'}. Notatka: ${note}.`,
      senderEmail: ownerEmail,
      senderName: translate('leadCard.kelvoIntelligence'),
      recipientEmail: helperEmail,
      timestamp: serverTime(),
      read: false,
      type: 'support_request',
      orgId,
      leadId,
    })
  })
}

export async function handleFinishSupport(deps: Deps, summary: string): Promise<void> {
  const { user, leads, selectedLeadId: leadId, setAiToast } = deps
  if (!leadId) return
  const lead = leads.find(({ id }) => id === leadId)
  const helperUid = uidOf(deps, toLowerTrimmed(lead?.supporterEmail))
  const entry = makeHistoryEntry('support', loanClosingText(deps.getDisplayName(user.email), summary), user.email)
  try {
    await runTransaction(db, async (tx) => tx.update(leadPath(leadId), { ...endedLoan, history: arrayUnion(entry) }))
  } catch (error) {
    console.error('Błąd kończenia wsparcia:', error)
    return showFailure(deps, error)
  }

  deps.setIsFinishSupportModalOpen(false)
  if (lead && helperUid === user.uid && !isOwnLead(lead, user)) deps.closeLeads([leadId])
  setAiToast({ type: 'success', message: translate('app.toastAccessRevoked') })
  // Last: had the lead kept its helper, only the loan's end would have taken the client from him.
  if (!helperUid) return
  await deleteDocument(db, loanPath(leadId, helperUid)).catch((error: unknown) =>
    console.warn('Bilet nie istniał lub błąd usuwania:', error),
  )
}

/**
 * The helper no longer reaches the lead: the server copies the note into its history. Once the client is lent to him again,
 * nobody asks for it any more, and he gets his words back.
 */
export async function saveExpiredSupportNote(
  deps: Pick<Deps, 'setAiToast'>,
  { id, leadName = '' }: Pick<Stored<LeadLoan>, 'id' | 'leadName'>,
  note: string,
): Promise<void> {
  try {
    const helperNote = note.trim().slice(0, longestClosingNote)
    await updateDocument(db, [leadLoansCollection, id], { helperNote, helperNoteAt: nowIso() })
    deps.setAiToast({ type: 'success', message: translate('app.supportExpiredSaved') })
  } catch (error) {
    if (isRefusal(error)) return giveBack(leadName, note)
    showFailure(deps, error)
  }
}

function showFailure({ setAiToast }: Pick<Deps, 'setAiToast'>, error: unknown): void {
  setAiToast({ type: 'error', message: translate('app.toastErrorWithMsg', { msg: errorMessage(error) }) })
}
