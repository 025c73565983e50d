import { minutaMs, msPerDay } from '@/core/time/days'
import { toLowerTrimmed } from '@/core/contact/emails'
import { meetingTimestamp } from '@/core/leads/leadMeetings'
import type { CalendarItem } from '@/core/records/calendar'
import { warsawMoment } from '@/core/time/warsawMoment'

/** Wide enough for the late checks of a busy page or a tab in the background. */
const reminderWindowMs = 3 * minutaMs

export function minutesAheadOf({ reminderMinutes }: CalendarItem): number {
  return Number(reminderMinutes) || 0
}

/** Reserved time is somebody else's to remember. */
function isAwaited({ completed, time, _rodoBusy }: CalendarItem): boolean {
  return !completed && !!time && !_rodoBusy
}

/** By Warsaw's clock, as on the phone that gets a push, wherever this device is. Far-off items need no exact answer. */
function startOf(item: CalendarItem, now: number): number {
  const start = meetingTimestamp(item)
  const isNear = Math.abs(start - minutesAheadOf(item) * minutaMs - now) < 2 * msPerDay
  return isNear ? warsawMoment(start - new Date(start).getTimezoneOffset() * minutaMs) : start
}

/** The items whose reminder time has just come, and those whose time is about to. */
export function dueReminders(items: readonly CalendarItem[], now = Date.now()) {
  const due: CalendarItem[] = []
  const coming: CalendarItem[] = []
  for (const item of items.filter(isAwaited)) {
    const sinceMs = now - startOf(item, now) + minutesAheadOf(item) * minutaMs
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
