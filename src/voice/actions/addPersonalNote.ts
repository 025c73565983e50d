import { newId } from '@/core/database/ids'
import { dataPath, personalNotesCollection } from '@/core/database/paths'
import type { PersonalNote } from '@/core/records/calendar'
import { nowIso } from '@/core/time/today'
import { addUndoable, type Batch } from './batch'

export async function addPersonalNote(
  batch: Batch,
  note: Pick<PersonalNote, 'title' | 'content' | 'isChecklist'>,
  itemTexts: readonly string[],
): Promise<void> {
  const now = nowIso()
  const record: PersonalNote = {
    ...note,
    items: itemTexts.map((text) => ({ id: newId(), text, completed: false })),
    color: 'orange',
    isPinned: false,
    user: batch.user.email,
    createdAt: now,
    lastEdit: now,
  }
  await addUndoable(batch, dataPath(personalNotesCollection), record, note.title)
}
