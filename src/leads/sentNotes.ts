// The notes of clients' cards on their way into the history. Until they are stored, they still stand on their cards.
import { type NoteDraft, type SavedDraft, typedSince } from './keptNotes'

export interface SentNote extends SavedDraft {
  stickyNote?: string
  isStored: Promise<boolean>
}

const sentNotes = new Map<string, SentNote>()

export function whileSent(leadId: string, note: SentNote): Promise<boolean> {
  sentNotes.set(leadId, note)
  return note.isStored.finally(() => sentNotes.delete(leadId))
}

export const sentNote = (leadId: string) => sentNotes.get(leadId)

/** The open card without what is on its way. */
export function notSent<Card extends NoteDraft & { expandedLeadId: string | null }>(card: Card): Card {
  const note = card.expandedLeadId && sentNote(card.expandedLeadId)
  return note ? { ...card, ...typedSince(card, note) } : card
}
