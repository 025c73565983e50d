// What the calendar, the home screen, the task centre and the morning briefing share about an item of a day.
import { translateMask } from '../leads/maskLead'
import type { CalendarItem } from '../records/calendar'
import { translate } from '../texts/text'

/** What can be done with one item. What is missing gets no button. */
export interface DayItemActions {
  onOpen?: () => void
  onEdit?: () => void
  onDone?: () => unknown
  onRetry?: () => unknown
  onDelete?: () => unknown
}

export type ActionsFor = (item: CalendarItem) => DayItemActions

/** A meeting's id is unique only within its lead. */
export function dayItemKey({ leadId, user = '', id }: CalendarItem): string {
  return `${leadId ?? user}/${id}`
}

/** Without the mark that the AI puts before its own. */
export function noteOf({ notes }: CalendarItem): string {
  return translateMask(notes?.replace('🤖 ', '').trim() ?? '')
}

/** Empty when there is none. */
export function quotedNoteOf(item: CalendarItem): string {
  const note = noteOf(item)
  return note && translate('common.quoted', { text: note })
}
