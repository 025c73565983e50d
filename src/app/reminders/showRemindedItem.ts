import type { CalendarItem } from '@/core/records/calendar'
import { openMeetingEdit } from '../handlers/calendarHandlers'
import { navigateToLead } from '../navigation/moves'
import { isAskedFirst } from '../navigation/unsavedTexts'
import type { Root } from '../root'

const settleMs = 300

/** Goes to where the item belongs, and opens it there once that screen stands. */
export function showRemindedItem(root: Root, item: CalendarItem): void {
  if (!item.isVoiceTask && !isAskedFirst(root)) setTimeout(() => openMeetingEdit(root, item), settleMs)
  // The card has his appointments, also a buyer's.
  if (item.leadId) void navigateToLead(root, item.leadId, { view: 'list' })
  else root.beginAt(item.isVoiceTask ? 'tasks' : 'calendar')
}
