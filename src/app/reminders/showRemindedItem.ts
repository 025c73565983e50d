import type { CalendarItem } from '@/core/records/calendar'
import { openMeetingEdit } from '../handlers/calendarHandlers'
import { moveOrAsk } from '../navigation/unsavedTexts'
import type { Root } from '../root'

const settleMs = 300

/** Goes to where the item belongs, and opens it there once that screen stands. */
export function showRemindedItem(root: Root, item: CalendarItem): void {
  if (item.leadId) moveOrAsk(root, { type: 'show_lead', target: item.leadId })
  else root.handleViewChange(item.isVoiceTask ? 'tasks' : 'calendar')
  if (!item.isVoiceTask) setTimeout(() => openMeetingEdit(root, item), settleMs)
}
