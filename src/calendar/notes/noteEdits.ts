// Each change gives a new note and leaves the old one as it was.
import { mergeDictatedText } from '@/core/ai/dictatedText'
import { makeItemId } from '@/core/database/ids'
import { noteItems } from '@/core/merging/mergeNote'
import type { ChecklistItem, PersonalNote } from '@/core/records/calendar'
import { translate } from '@/core/texts/text'
import { nowIso } from '@/core/time/today'
import { dropEmptyItems, emptyNote } from './noteTools'

export function newItem(text = ''): ChecklistItem {
  return { id: makeItemId(), text, completed: false }
}

/** The fields that a person edits, with whatever the stored note lacks filled in. */
export function editableNote({
  title,
  content,
  color,
  isChecklist,
  isPinned,
  items,
}: Partial<PersonalNote>): PersonalNote {
  return {
    title: title ?? '',
    content: content ?? '',
    color: color ?? emptyNote.color,
    isChecklist: Boolean(isChecklist),
    isPinned: Boolean(isPinned),
    items: noteItems({ items }).map(({ id, text, completed }) => ({
      id,
      text: text ?? '',
      completed: Boolean(completed),
    })),
  }
}

export function noteToStore(note: PersonalNote, now = nowIso()): PersonalNote {
  return { ...note, title: note.title.trim(), items: dropEmptyItems(note.items), lastEdit: now }
}

export function duplicateOf(note: PersonalNote, now = nowIso()): PersonalNote {
  const title = note.title ? `${note.title} ${translate('notes.duplicateSuffix')}` : translate('notes.duplicateDefault')
  return { ...editableNote(note), title, isPinned: false, lastEdit: now }
}

/** Lines become items and items become lines; what was ticked is forgotten. */
export function switchNoteKind(note: PersonalNote): PersonalNote {
  if (note.isChecklist) {
    const lines = dropEmptyItems(note.items).map((item) => item.text)
    return { ...note, isChecklist: false, content: lines.join('\n'), items: [] }
  }
  const items = dropEmptyItems(note.content.split('\n').map((line) => newItem(line.trim())))
  return { ...note, isChecklist: true, content: '', items: items.length > 0 ? items : [newItem()] }
}

export function withDictatedText(note: PersonalNote, spoken: string): PersonalNote {
  const text = spoken.trim()
  if (!text) return note
  if (note.isChecklist) return { ...note, items: [...note.items, newItem(text)] }
  return { ...note, content: mergeDictatedText(note.content, text) }
}
