import type { CalendarItem } from '@/core/records/calendar'
import { openMeetingEdit } from '../handlers/calendarHandlers'
import { navigateToLead } from '../navigation/moves'
import { hasTypedWindow, isAskedFirst } from '../navigation/unsavedTexts'
import type { Root } from '../root'
import { remindedItems } from './remindedItems'

const settleMs = 300

/** Goes to where the item belongs, and opens it there once that screen stands. */
export function showRemindedItem(root: Root, item: CalendarItem): void {
  // The browser's notification can be pressed over a window that he is writing in: the reminder waits beside it.
  if (hasTypedWindow()) return root.setOwnReminders((old) => [...old, item])
  // It may have been changed since it rang.
  const current = remindedItems(root).find(({ id }) => id === item.id) ?? item
  if (!item.isVoiceTask && !isAskedFirst(root)) setTimeout(() => openMeetingEdit(root, current), settleMs)
  // The card has his appointments, also a buyer's.
  if (item.leadId) void navigateToLead(root, item.leadId, { view: 'list' })
  else root.beginAt(item.isVoiceTask ? 'tasks' : 'calendar')
}
