/*
 * Settles a note's write against the stored note: the fields named in `over` go through a
 * three-way merge, the others are taken as written.
 */
import { onlyFields, recordsIn } from '../database/storedValues'
import { mergeForm, withRowIds } from './mergeForm'
import { mergeLines } from './mergeLines'
import type { PersonalNote } from '../records/calendar'

/** A note's write as it is to be stored. It may have waited on a device while another one changed the note. */
export function mergedNote({ over, ...written }: PersonalNote, stored: PersonalNote | null): PersonalNote {
  // The destructuring has already taken `over` off, so it is not stored with the note.
  if (!over || !stored) return written
  const [opened, edited, now] = [over, written, stored].map((note) => ofFields(note, Object.keys(over)))
  const { merged } = mergeForm({ opened, edited }, now, ({ before, mine, theirs }, place) => {
    if (place === '/content') return mergeLines(typeof before === 'string' ? before : '', mine, theirs)
    if (place !== '/title' && !place.endsWith('/text')) return mine
    // An empty side drops out, so '' and 'b' give 'b' without a slash.
    return [theirs, mine].filter(Boolean).join(' / ')
  })
  // `merged` comes last, so its fields replace the written ones.
  return { ...written, ...merged }
}

function ofFields(note: Partial<PersonalNote>, names: readonly string[]): Partial<PersonalNote> {
  const fields: Partial<PersonalNote> = onlyFields(note, names)
  return Array.isArray(fields.items) ? { ...fields, items: noteItems(fields) } : fields
}

/**
 * A missing text counts as ''.
 */
export function noteItems({ items }: Partial<PersonalNote>) {
  return withRowIds(recordsIn(items), ({ text }) => String(text ?? ''))
}
