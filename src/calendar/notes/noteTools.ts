// What the notes screens of the desk and the phone share.
import { ListChecks, type LucideIcon, Pin, StickyNote } from 'lucide-react'
import type { ChecklistItem, PersonalNote } from '@/core/records/calendar'

interface NoteColor {
  id: string
  nameKey: string
  /** Classes for the ground and the border of a note's card. */
  card: string
  /** The class for the ring around the chosen swatch or the note being edited. */
  ring: string
}

/** In the order of the colour picker. */
export const noteColors: readonly NoteColor[] = [
  { id: 'white', nameKey: 'sek.NotePalette.bialy', card: 'border-line bg-surface', ring: 'ring-line-field' },
  { id: 'red', nameKey: 'sek.NotePalette.czerwony', card: 'border-danger/30 bg-danger/10', ring: 'ring-danger' },
  {
    id: 'orange',
    nameKey: 'sek.NotePalette.pomaranczowy',
    card: 'border-nocontact-dot/40 bg-nocontact-dot/15',
    ring: 'ring-nocontact-dot',
  },
  {
    id: 'yellow',
    nameKey: 'sek.NotePalette.zolty',
    card: 'border-meeting-dot/50 bg-meeting-dot/15',
    ring: 'ring-meeting-dot',
  },
  { id: 'green', nameKey: 'sek.NotePalette.zielony', card: 'border-chart-7/35 bg-chart-7/15', ring: 'ring-chart-7' },
  { id: 'teal', nameKey: 'sek.NotePalette.turkusowy', card: 'border-chart-2/30 bg-chart-2/10', ring: 'ring-chart-2' },
  { id: 'blue', nameKey: 'sek.NotePalette.niebieski', card: 'border-chart-6/35 bg-chart-6/15', ring: 'ring-chart-6' },
  {
    id: 'darkblue',
    nameKey: 'sek.NotePalette.granatowy',
    card: 'border-met-dot/30 bg-met-dot/15',
    ring: 'ring-met-dot',
  },
  {
    id: 'purple',
    nameKey: 'sek.NotePalette.fioletowy',
    card: 'border-lost-dot/40 bg-lost-dot/15',
    ring: 'ring-lost-dot',
  },
  { id: 'pink', nameKey: 'sek.NotePalette.rozowy', card: 'border-chart-5/30 bg-chart-5/10', ring: 'ring-chart-5' },
]

export function noteColor(id: string | null | undefined): NoteColor {
  return noteColors.find((color) => color.id === id) ?? noteColors[0]
}

export const emptyNote: Readonly<PersonalNote> = {
  title: '',
  content: '',
  color: 'white',
  isChecklist: false,
  items: [],
}

export type NoteFilterId = 'all' | 'pinned' | 'checklists' | 'notes'

export const noteFilters: readonly { id: NoteFilterId; labelKey: string; icon: LucideIcon }[] = [
  { id: 'all', labelKey: 'notes.filterAll', icon: StickyNote },
  { id: 'pinned', labelKey: 'notes.filterPinned', icon: Pin },
  { id: 'checklists', labelKey: 'notes.filterChecklists', icon: ListChecks },
  { id: 'notes', labelKey: 'notes.filterNotes', icon: StickyNote },
]

type Items = readonly ChecklistItem[] | null | undefined

/** The open items first, each group in its former order. */
export function sortChecklistItems(items: Items): ChecklistItem[] {
  return (items ?? []).toSorted((a, b) => Number(!!a.completed) - Number(!!b.completed))
}

function countCompletedItems(items: Items): number {
  return (items ?? []).filter((item) => item.completed).length
}

/** "2/5" */
export function checklistProgress(items: Items): string {
  return `${countCompletedItems(items)}/${items?.length ?? 0}`
}

export function dropEmptyItems(items: Items): ChecklistItem[] {
  return (items ?? []).filter((item) => item.text?.trim() !== '')
}

export function noteHasContent({ title, content, items = [] }: Partial<PersonalNote>): boolean {
  return [title, content, ...items.map((item) => item.text)].some((text) => text?.trim())
}
