import { emptyNewLead, type NewLeadForm } from '@/leads/emptyForms'
import { useOnChange } from './useOnChange'
import { useValues } from './useValues'

/** What is typed on the open card and into the form of a new lead: leaving asks before any of it is lost. */
export function useDrafts(expandedLeadId: string | null) {
  const drafts = useValues({
    /** "note", or the status that the note panel is about to set. */
    activeNoteType: 'note',
    newNote: '',
    statusNote: '',
    saleAmount: '',
    notInterestedReason: '',
    /** The text came from the microphone. */
    isVoiceInput: false,
    newLead: emptyNewLead as NewLeadForm,
    /** The new lead is being stored. */
    isSaving: false,
  })
  const { setActiveNoteType, setNewNote, setStatusNote, setSaleAmount, setNotInterestedReason, setIsVoiceInput } =
    drafts

  function clearCardDrafts() {
    setActiveNoteType('note')
    setNewNote('')
    setStatusNote('')
    setSaleAmount('')
    setNotInterestedReason('')
    setIsVoiceInput(false)
  }

  useOnChange(expandedLeadId, clearCardDrafts)

  return { ...drafts, clearCardDrafts }
}
