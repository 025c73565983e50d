import { minutaMs } from '@/core/time/days'
import { toLowerTrimmed } from '@/core/contact/emails'
import { startOf } from '@/core/leads/leadMeetings'
import type { CalendarItem } from '@/core/records/calendar'

/** Wide enough for the late checks of a busy page or a tab in the background. */
const reminderWindowMs = 3 * minutaMs

export function minutesAheadOf({ reminderMinutes }: CalendarItem): number {
  return Number(reminderMinutes) || 0
}

/** Reserved time is somebody else's to remember. */
function isAwaited({ completed, time, _rodoBusy }: CalendarItem): boolean {
  return !completed && !!time && !_rodoBusy
}

/** The items whose reminder time has just come, and those whose time is about to. */
export function dueReminders(items: readonly CalendarItem[], now = Date.now()) {
  const due: CalendarItem[] = []
  const coming: CalendarItem[] = []
  for (const item of items.filter(isAwaited)) {
    const aheadMs = minutesAheadOf(item) * minutaMs
    const sinceMs = now + aheadMs - startOf(item, now + aheadMs)
    if (Math.abs(sinceMs) <= reminderWindowMs) (sinceMs < 0 ? coming : due).push(item)
  }
  return { due, coming }
}

/** The person's own item that starts in this very minute. */
export function itemStartingNow(items: readonly CalendarItem[], email: string, now = Date.now()) {
  const thisMinute = now - (now % minutaMs)
  return items.find(
    (item) => isAwaited(item) && toLowerTrimmed(item.user) === email && startOf(item, now) === thisMinute,
  )
}
