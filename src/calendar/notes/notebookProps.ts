import type { RequestConfirm } from '@/ui/confirmRequest'
import type { Stored } from '@/core/database/documents'
import type { PersonalNote } from '@/core/records/calendar'
import type { SetToast } from '@/ui/toastMessage'

export type StoredNote = Stored<PersonalNote>

export interface NoteAiProps {
  /** Turns the dates in a text into calendar entries. */
  onAnalyzeAI: (text: string) => unknown
  isAiProcessing: boolean
}

/** What both forms of the notes screen get. Each writer tells whether it stored. */
export interface NotebookProps extends NoteAiProps {
  notes: readonly StoredNote[]
  onSaveNote: (note: PersonalNote) => Promise<boolean>
  /** With the note as it was opened, only what differs from it is written. */
  onUpdateNote: (noteId: string, changes: Partial<PersonalNote>, opened?: PersonalNote) => Promise<boolean>
  /** `typed` has not been saved, in case that the note is brought back. */
  onDeleteNote: (noteId: string, typed?: Partial<PersonalNote>) => Promise<boolean>
  setAiToast: SetToast
  requestConfirm: RequestConfirm
}
