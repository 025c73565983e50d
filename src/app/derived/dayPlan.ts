import { hasPassed, porownajTerminy } from '@/core/leads/leadMeetings'
import type { CalendarItem, DayPlan } from '@/core/records/calendar'
import { addLocalDays, localDateKey } from '@/core/time/today'

/** By the device's day, as the calendar; what has an hour, by its hour. An entry of several days is today's while it lasts. */
export function dayPlanOf(items: readonly CalendarItem[], now = new Date()): DayPlan {
  const day = localDateKey(now)
  // In Warsaw it may have come already.
  const nextDay = localDateKey(addLocalDays(now, 1))
  const plan: DayPlan = { overdue: [], today: [] }
  for (const item of items) {
    if (item.completed || !item.date || item.date > nextDay) continue
    const isOver = hasPassed(item, now)
    if (!isOver && item.date > day) continue
    if (!isOver) plan.today.push(item)
    // Reserved time, an invitation or a sample client's meeting is nothing one could catch up on.
    else if (!item._rodoBusy && !item.isInvitation && !item.isSample) plan.overdue.push(item)
  }
  return plan
}

/** A task without a day waits in today's plan until it is done. */
export function withVoiceTasks(plan: DayPlan, tasks: readonly CalendarItem[], now = new Date()): DayPlan {
  if (tasks.length === 0) return plan
  const due = dayPlanOf(tasks, now)
  const undated = tasks.filter(({ date }) => !date)
  return {
    overdue: [...plan.overdue, ...due.overdue].sort(porownajTerminy),
    today: [...plan.today, ...due.today, ...undated].sort(porownajTerminy),
  }
}
