/*
 * Saves a client's consent from the modal and brings the screen up to date with it. The record is
 * written in one batch with the lead's own contact answer, then noted in the journal and put into
 * the local list. The state setters come after the write, so a failed one leaves the modal open
 * with its lead and shows an error toast.
 */
import type { Dispatch, SetStateAction } from 'react'
import {
  contactAnswer,
  contactAnswerEntry,
  type GivenConsent,
  newConsentRecord,
  type Registrar,
} from '@/core/leads/consents'
import type { Stored } from '@/core/database/documents'
import { consentsCollection, leadPath } from '@/core/database/paths'
import type { ConsentRecord, Lead } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { addAuditEntry } from '@/platform/addAuditEntry'
import { arrayUnion, db, newDocumentId, runBatch } from '@/platform/database'
import { fetchFullLead } from '../leadData'

interface Deps {
  user: Registrar
  consentLead: Lead | null
  setConsentLead(lead: null): void
  setIsConsentModalOpen(isOpen: boolean): void
  setLeadConsents: Dispatch<SetStateAction<Record<string, Stored<ConsentRecord>[]>>>
  setAiToast: SetToast
}

export async function handleRegisterConsent(deps: Deps, given: GivenConsent): Promise<void> {
  const { consentLead, user } = deps
  if (!consentLead || !given.content.trim()) return
  try {
    // A masked lead is fetched again, as the record is built from it; one that is not found
    // throws, which ends in the error toast.
    const lead = consentLead.isMaskedByRodo ? await fetchFullLead(db, consentLead.id) : consentLead
    if (!lead) throw new Error('The lead is gone.')
    const now = new Date()
    const consent = newConsentRecord(lead, given, user, now)
    const id = newDocumentId()
    await runBatch(db, (batch) => {
      batch.create([consentsCollection, id], consent)
      // A consent that does not allow writing is still recorded, but leaves the lead's
      // zgodaKontakt and history as they were.
      if (given.allowsWriting)
        batch.update(leadPath(lead.id), {
          zgodaKontakt: contactAnswer(true, consent.content, user, now),
          history: arrayUnion(contactAnswerEntry(true, user, now)),
        })
    })
    noteInJournal(consent)
    // The new record goes to the front, under the id made before the batch; a lead without a list
    // yet starts from an empty one.
    deps.setLeadConsents((known) => ({ ...known, [lead.id]: [{ ...consent, id }, ...(known[lead.id] ?? [])] }))
    deps.setIsConsentModalOpen(false)
    deps.setConsentLead(null)
    deps.setAiToast({ type: 'success', message: translate('gdpr.savedToast') })
  } catch (error) {
    console.error('Błąd rejestracji zgody RODO:', error)
    deps.setAiToast({ type: 'error', message: translate('gdpr.saveError') })
  }
}

/** Without his name, which the manager may not know. */
function noteInJournal({ leadId, channel, orgId }: ConsentRecord): void {
  const details = `Zarejestrowano zgodę (${channel}) klienta (ID: ${leadId}).`
  void addAuditEntry(db, { type: 'info', action: 'RODO_ZGODA_ZAREJESTROWANA', details, leadId, orgId })
}
