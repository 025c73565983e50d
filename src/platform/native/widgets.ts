// Feeds the calendar and notes widgets of the phone's home screen.
import { languageOf } from '@/core/texts/languages'
import type { PersonalNote } from '@/core/records/calendar'
import { nowIso } from '@/core/time/today'
import { isNativeApp } from '../device'
import { removePreference, writePreference } from './preferences'
import { askPlugin, shellPlugin } from './shell'

export interface WidgetAction {
  action: string
  date?: string
  hour?: string | number
  leadId?: string
}

interface WidgetPlugin {
  refresh(): Promise<void>
  getPendingAction(): Promise<WidgetAction | undefined>
}

type WidgetNote = Partial<PersonalNote> & { id: string; deleted?: boolean }

interface NoteLabels {
  checklist?: string
  untitled?: string
}

const keys = { calendar: 'calendar_widget_data', updated: 'calendar_widget_updated', notes: 'notes_widget_data' }
const SHOWN_NOTES = 10
const TITLE_LENGTH = 80

const widgets = () => shellPlugin<WidgetPlugin>('CalendarWidgetSync')
const refreshWidgets = () => askPlugin(widgets(), (plugin) => plugin.refresh())

export async function writeWidgetData(feed: object): Promise<void> {
  if (!isNativeApp()) return
  await writePreference(keys.calendar, JSON.stringify(feed))
  await writePreference(keys.updated, nowIso())
  await refreshWidgets()
}

/** What the person chose on a widget while the app was away. */
export async function takePendingWidgetAction(): Promise<WidgetAction | null> {
  const pending = await askPlugin(widgets(), (plugin) => plugin.getPendingAction())
  return pending?.action ? pending : null
}

export async function writeNotesWidgetData(
  notes: readonly WidgetNote[],
  { lang = 'pl', ...labels }: NoteLabels & { lang?: string } = {},
): Promise<void> {
  if (!isNativeApp()) return
  const formatter = new Intl.DateTimeFormat(languageOf(lang).locale, { day: 'numeric', month: 'long' })
  const kept = notes.filter((note) => !note.deleted)
  const newest = kept
    .toSorted((a, b) => editedAt(b) - editedAt(a))
    .slice(0, SHOWN_NOTES)
    .map((note) => ({
      id: note.id,
      title: noteWidgetTitle(note, labels).replace(/\s+/g, ' ').slice(0, TITLE_LENGTH),
      date: noteWidgetDate(note, formatter),
    }))
  await writePreference(keys.notes, JSON.stringify({ count: kept.length, notes: newest }))
  await refreshWidgets()
}

/** 0 for a note without a readable time. */
function editedAt({ lastEdit, createdAt }: Partial<PersonalNote>): number {
  return Date.parse(lastEdit || createdAt || '') || 0
}

export function noteWidgetTitle({ title, content, items }: Partial<PersonalNote>, labels: NoteLabels): string {
  const candidates = [title, ...(content ?? '').split('\n'), ...(items ?? []).map((item) => item.text)]
  const firstWords = candidates.map((text) => text?.trim()).find(Boolean)
  return firstWords ?? (items?.length ? labels.checklist || 'To-do list' : labels.untitled || 'Untitled')
}

export function noteWidgetDate(note: Partial<PersonalNote>, formatter: Intl.DateTimeFormat): string {
  const time = editedAt(note)
  return time ? formatter.format(time) : ''
}

export async function clearWidgetData(): Promise<void> {
  await Promise.all(Object.values(keys).map(removePreference))
  await refreshWidgets()
}
