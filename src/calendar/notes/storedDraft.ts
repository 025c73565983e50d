// The draft of a new note outlives its screen on the device.
import type { PersonalNote } from '@/core/records/calendar'
import { readStoredJson, removeStored, writeStored } from '@/platform/deviceStore'
import { editableNote } from './noteEdits'
import { emptyNote, noteHasContent } from './noteTools'

const draftKey = 'notes_draft_v2'

/** A draft that somebody else left on this device is not this person's to read. */
export function restoreDraft(userEmail: string): PersonalNote {
  const { user = userEmail, ...stored } = readStoredJson<Partial<PersonalNote>>(draftKey, {})
  try {
    const draft = editableNote(stored)
    return user === userEmail && noteHasContent(draft) ? draft : emptyNote
  } catch {
    return emptyNote
  }
}

export function keepDraft(draft: PersonalNote, userEmail: string): void {
  writeStored(draftKey, JSON.stringify({ ...draft, user: userEmail }))
}

export function hasDraft(userEmail: string): boolean {
  return restoreDraft(userEmail) !== emptyNote
}

export function forgetDraft(): void {
  removeStored(draftKey)
}
