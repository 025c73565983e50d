// The writers of personal notes. Each tells whether it stored: the screen toasts and drops its draft only then.
import { changedValues } from '@/core/merging/changedValues'
import { onlyFields } from '@/core/database/storedValues'
import { dataPath, personalNotesCollection } from '@/core/database/paths'
import type { ChecklistItem, PersonalNote } from '@/core/records/calendar'
import { nowIso } from '@/core/time/today'
import { addDocument, db, deleteDocument, updateDocument } from '@/platform/database'
import { linesWithNewTerm } from '@/calendar/notes/linesWithNewTerm'
import { extractTasksFromNote } from '@/voice/notes/noteAi'
import type { Root } from '../root'

type Author = { user: Pick<Root['user'], 'email' | 'orgId'> }

async function isStored(write: Promise<unknown>, logAs: string): Promise<boolean> {
  try {
    await write
    return true
  } catch (error) {
    console.error(logAs, error)
    return false
  }
}

/** Another device may change the same note, and this write may wait for a connection: the server merges both. */
function changeNote(noteId: string, changes: Partial<PersonalNote>, opened: Partial<PersonalNote>): Promise<boolean> {
  const written = { ...changes, over: onlyFields(opened, Object.keys(changes)) }
  return isStored(updateDocument(db, dataPath(personalNotesCollection, noteId), written), 'Błąd edycji notatki:')
}

export function onSaveNote({ user }: Author, note: PersonalNote): Promise<boolean> {
  const stored = { ...note, user: user.email, createdAt: nowIso() }
  return isStored(addDocument(db, dataPath(personalNotesCollection), stored), 'Błąd zapisu notatki:')
}

export async function onUpdateNote(
  deps: Author & Pick<Root, 'setAiToast' | 'setIsAiProcessing'> & Partial<Pick<Root, 'leads'>>,
  noteId: string,
  changes: Partial<PersonalNote>,
  opened: Partial<PersonalNote> = {},
): Promise<boolean> {
  const wasStored = await changeNote(noteId, changedValues(opened, changes), opened)
  const unread = linesWithNewTerm(opened.content ?? '', changes.content ?? '')
  if (wasStored && unread) void extractTasksFromNote(deps, unread, { unasked: true })
  return wasStored
}

export async function toggleListItem(
  { notes }: Pick<Root, 'notes'>,
  noteId: string,
  itemId: ChecklistItem['id'],
): Promise<boolean> {
  const note = notes.find(({ id }) => id === noteId)
  if (!note?.items) return false
  const items = note.items.map((item) => (item.id === itemId ? { ...item, completed: !item.completed } : item))
  return changeNote(noteId, { items }, note)
}

/** Needs nothing of the root, so a binder hands it on as it is. */
export function onDeleteNote(noteId: string): Promise<boolean> {
  return isStored(deleteDocument(db, dataPath(personalNotesCollection, noteId)), 'Błąd usuwania notatki:')
}
