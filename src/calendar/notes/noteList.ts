import { dateFormat } from '@/core/texts/intlFormats'
import { searched, searchTest } from '@/ui/nameSearch'
import { odczytajCzasMs } from '@/core/time/readTimes'
import type { PersonalNote } from '@/core/records/calendar'
import { intlLocale } from '@/core/texts/text'
import type { NoteFilterId } from './noteTools'

/** A notebook of five years holds thousands. */
export const notesInPortion = 100

const excerptLength = 160
const dayAndMonth = dateFormat({ day: 'numeric', month: 'short' })

export const noteFilterRules: Record<NoteFilterId, (note: PersonalNote) => boolean> = {
  all: () => true,
  pinned: (note) => Boolean(note.isPinned),
  checklists: (note) => Boolean(note.isChecklist),
  notes: (note) => !note.isChecklist,
}

function editedAt({ lastEdit, createdAt }: PersonalNote): number | null {
  return odczytajCzasMs(lastEdit || createdAt)
}

function textOf({ title, content, items }: PersonalNote) {
  return searched([title, content, ...(items ?? []).map((item) => item.text)])
}

/** Pinned notes first, and in each group the one edited last. */
export function visibleNotes<Note extends PersonalNote>(
  notes: readonly Note[],
  search: string,
  filter: NoteFilterId = 'all',
): Note[] {
  const isFound = searchTest(search)
  return notes
    .filter((note) => noteFilterRules[filter](note) && isFound(textOf(note)))
    .toSorted((a, b) => Number(!!b.isPinned) - Number(!!a.isPinned) || (editedAt(b) ?? 0) - (editedAt(a) ?? 0))
}

/** "5 sty" */
export function noteDateLabel(note: PersonalNote): string {
  const time = editedAt(note)
  return time === null ? '' : dayAndMonth(intlLocale()).format(time)
}

export function noteExcerpt(content: string): string {
  return content.length > excerptLength ? `${content.slice(0, excerptLength).trim()}…` : content
}
