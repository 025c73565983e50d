import { useEffect } from 'react'
import type { ViewId } from '@/core/views'
import { emptyNewLead, type NewLeadForm } from '@/leads/emptyForms'
import { emptyNoteDraft, keepDraft, keptDraft, noteSubject } from '@/leads/keptNotes'
import { useDraft } from '@/ui/useDraft'
import { holdsDemoLead } from '../guide/guideDemoLead'
import { useOnChange } from './useOnChange'
import { useValues } from './useValues'

/**
 * What is typed on the open card and into the form of a new lead: leaving asks before any of it is lost. A phone ends
 * a page without asking, so both are kept on the device too.
 */
export function useDrafts(uid: string, expandedLeadId: string | null, view: ViewId) {
  const drafts = useValues(() => ({
    ...emptyNoteDraft,
    /** The new lead is being stored. */
    isSaving: false,
    /** The new lead as "Anuluj" has left it: the next one who is dictated has nothing of his. */
    givenUpLead: null as NewLeadForm | null,
  }))
  const [newLead, setNewLead] = useDraft<NewLeadForm>('client', '', emptyNewLead, {
    mayGo: (form) => view !== 'add_lead' || holdsDemoLead(form),
  })
  const { activeNoteType, newNote, statusNote, saleAmount, notInterestedReason, isVoiceInput, saidAt, sticky } = drafts
  useOnChange(newLead, () => newLead === emptyNewLead && drafts.setGivenUpLead(null))
  const subject = expandedLeadId && noteSubject(uid, expandedLeadId)

  function setNoteDraft(draft: typeof emptyNoteDraft) {
    drafts.setActiveNoteType(draft.activeNoteType)
    drafts.setNewNote(draft.newNote)
    drafts.setStatusNote(draft.statusNote)
    drafts.setSaleAmount(draft.saleAmount)
    drafts.setNotInterestedReason(draft.notInterestedReason)
    drafts.setIsVoiceInput(draft.isVoiceInput)
    drafts.setSaidAt(draft.saidAt)
  }

  function clearCardDrafts() {
    // At once, since the card may be left in the same breath.
    if (subject) keepDraft(subject, emptyNoteDraft)
    setNoteDraft(emptyNoteDraft)
    // What is typed on while it is being stored stays.
    drafts.setSticky((now) => (now === sticky ? null : now && sticky ? { ...now, over: sticky.text } : now))
  }

  useOnChange(subject, () => {
    const draft = subject ? keptDraft(subject) : emptyNoteDraft
    setNoteDraft(draft)
    drafts.setSticky(draft.sticky)
  })
  useEffect(() => {
    const draft = { activeNoteType, newNote, statusNote, saleAmount, notInterestedReason, isVoiceInput, saidAt, sticky }
    if (subject) keepDraft(subject, draft)
  }, [subject, activeNoteType, newNote, statusNote, saleAmount, notInterestedReason, isVoiceInput, saidAt, sticky])

  return { ...drafts, newLead, setNewLead, clearCardDrafts, clearNoteDraft: () => setNoteDraft(emptyNoteDraft) }
}
