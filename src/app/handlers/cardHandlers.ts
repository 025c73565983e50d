// What the open card does itself, and the windows that it opens.
import { httpLink } from '@/core/texts/links'
import type { Lead, LeadDocument } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import { errorMessage } from '@/core/texts/userError'
import type { SecretariatMode } from '@/leads/card/cardProps'
import { restoredEntryText } from '@/leads/card/history/timelineEntries'
import { emptyMeeting } from '@/leads/emptyForms'
import { meetingReminderMinutes } from '@/core/leads/leadMeetings'
import { addAuditEntry } from '@/platform/addAuditEntry'
import { db } from '@/platform/database'
import { setLeadSecretariatMode } from '@/secretariat/delegations'
import { handleGenerateAiSummary } from '@/voice/leadSummary'
import { open } from '../navigation/trail'
import type { Root } from '../root'
import { handleAddNote } from './captureHandlers'
import { changeLead, logged, mayEndListing } from './leadChanges'

/** Whatever the note panel holds is saved with it, and then has the last word. */
export async function saveStickyNote(root: Root, lead: Lead): Promise<void> {
  const isAlone = root.activeNoteType === 'note' && !root.newNote.trim()
  const isStored = await handleAddNote(root, lead)
  if (isStored && isAlone) root.setAiToast({ type: 'success', message: translate('app.toastNoteUpdated') })
}

export async function toggleManagerPreview(root: Root, lead: Lead): Promise<void> {
  const revealedToManager = !lead.revealedToManager
  if (!(await changeLead(root, lead.id, { revealedToManager }))) return
  const message = revealedToManager ? translate('app.toastStickyRevealed') : translate('app.toastStickyHidden')
  root.setAiToast({ type: 'success', message })
}

export async function restoreLead(root: Root, leadId: string): Promise<void> {
  if (!(await changeLead(root, leadId, { deleted: false, ...logged(root, 'status', restoredEntryText) }))) return
  if (root.view === 'trash') root.closeLeads([leadId])
  root.setAiToast({ type: 'success', message: translate('app.historyRestoredFromArchive') })
}

const modeToastKeys = {
  default: 'secretariat.leadModeToastDefault',
  shared: 'secretariat.leadModeToastShared',
  private: 'secretariat.leadModeToastPrivate',
}

export async function changeSecretariatMode(
  { user, setAiToast }: Root,
  leadId: string,
  mode: SecretariatMode,
): Promise<void> {
  try {
    await setLeadSecretariatMode(db, leadId, mode, user.email)
    const toastKey = modeToastKeys[mode ?? 'default']
    setAiToast({ type: 'success', message: translate(toastKey) })
  } catch (error) {
    setAiToast({ type: 'error', message: errorMessage(error) })
  }
}

export async function analyseLead(root: Root, lead: Lead): Promise<void> {
  root.setAnalysedLeadIds((ids) => [...ids, lead.id])
  await handleGenerateAiSummary(root, lead)
  root.setAnalysedLeadIds((ids) => ids.filter((id) => id !== lead.id))
}

export function handleOpenDocument({ user }: Root, leadId: string, { name, url }: LeadDocument): void {
  const address = httpLink(url)
  if (!address) return
  const details = `Otwarto dokument "${name || 'bez nazwy'}" klienta ${leadId}.`
  void addAuditEntry(db, { type: 'info', action: 'DOKUMENT_OTWARTY', details, leadId, orgId: user.orgId })
  window.open(address, '_blank', 'noopener,noreferrer')
}

export function openLeadEdit(root: Root, leadId: string): void {
  root.setEditingLead(root.openedLeads[leadId] ?? root.currentLeads.find(({ id }) => id === leadId) ?? null)
  root.setIsEditModalOpen(true)
}

export function planMeeting(root: Root, leadId: string): void {
  root.setNewMeeting({
    ...emptyMeeting,
    reminderMinutes: meetingReminderMinutes,
    reminderMinutes2: 0,
    reminderNote2: '',
  })
  resumeMeetingDraft(root, leadId)
}

export function resumeMeetingDraft(root: Root, leadId: string): void {
  root.setSelectedLeadId(leadId)
  root.setIsMeetingModalOpen(true)
}

/** The next talk that the trainer hears is this client's. */
export function openTrainer(root: Root, { id, name = '', phone = '' }: Lead): void {
  root.setTrenerAiContext({ id, name, phone })
  root.setTrail(open({ view: 'trener_ai' }))
}

export function openSupportRequest(root: Root, leadId: string): void {
  root.setSelectedLeadId(leadId)
  root.setIsSupportModalOpen(true)
}

export function openFinishSupport(root: Root, leadId: string): void {
  root.setSelectedLeadId(leadId)
  root.setIsFinishSupportModalOpen(true)
}

export function openWebResearch(root: Root, lead: Lead): void {
  root.setResearchLead(lead)
}

export function openMarketListing(root: Root, lead: Lead): void {
  root.setLeadToMarket(lead)
}

export function openComplaint(root: Root, lead: Lead): void {
  root.setComplaintLead(lead)
}

export async function openArchive(root: Root, leadId: string): Promise<void> {
  const lead = root.leads.find(({ id }) => id === leadId)
  if (!(await mayEndListing(root, lead))) return
  root.setLeadToDelete(leadId)
  root.setDeleteModalOpen(true)
}

export function openPermanentDelete(root: Root, leadId: string): void {
  root.setSelectedLeadsForExport([leadId])
  root.setIsBulkDeleteModalOpen(true)
}

export function openConsent(root: Root, lead: Lead): void {
  root.setConsentLead(lead)
  root.setIsConsentModalOpen(true)
}

export function openForget(root: Root, lead: Lead): void {
  root.setForgetLead(lead)
}
