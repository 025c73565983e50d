// The draft of a new note outlives its screen on the device.
import type { PersonalNote } from '@/core/records/calendar'
import { parseStoredJson, readStored, removeStored, writeStored } from '@/platform/deviceStore'
import { editableNote } from './noteEdits'
import { emptyNote, noteHasContent } from './noteTools'

/** Older drafts lie here, one for all who share the device. */
const sharedKey = 'notes_draft_v2'
const keyOf = (userEmail: string) => `${sharedKey} ${userEmail}`

/** A draft that somebody else left on this device is not this person's to read, and waits for him. */
export function restoreDraft(userEmail: string): PersonalNote {
  const kept = readStored(keyOf(userEmail)) ?? readStored(sharedKey)
  const { user = userEmail, ...stored } = parseStoredJson<Partial<PersonalNote>>(kept, {})
  try {
    const draft = editableNote(stored)
    return user === userEmail && noteHasContent(draft) ? draft : emptyNote
  } catch {
    return emptyNote
  }
}

export function keepDraft(draft: PersonalNote, userEmail: string): void {
  writeStored(keyOf(userEmail), JSON.stringify({ ...draft, user: userEmail }))
}

export function hasDraft(userEmail: string): boolean {
  return restoreDraft(userEmail) !== emptyNote
}

export function forgetDraft(userEmail: string): void {
  removeStored(keyOf(userEmail))
  if (hasDraft(userEmail)) removeStored(sharedKey)
}
