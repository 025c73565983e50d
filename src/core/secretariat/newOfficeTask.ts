// An adviser's order to his secretariat. He writes it himself, or the server does by a template.
import { toLowerTrimmed } from '../contact/emails'
import type { RecurringTaskTemplate } from '../records/office'
import type { OfficeTask } from '../records/secretariat'
import { addDaysIso, weekdayOfIso } from '../time/days'
import type { Moment } from '../time/readTimes'
import { nowIso, warsawDateInDays, warsawToday } from '../time/today'
import { nextWorkingDayIso, polishHolidaySet } from '../time/workingDays'

/** What an order is called once its client was forgotten. It can still be closed, but takes no text that could name him. */
export const emptiedOrderTitle = 'Zlecenie dotyczyło klienta, którego dane usunięto.'

export const officeTaskCancelReasons = ['Nieaktualne', 'Zmiana planów', 'Załatwione inaczej', 'Pomyłka'] as const

type Ordered = Pick<OfficeTask, 'orgId' | 'bossUid' | 'bossEmail' | 'title'>
type MayBeOrdered = Pick<
  OfficeTask,
  | 'bossName'
  | 'assistantUid'
  | 'assistantEmail'
  | 'assistantName'
  | 'details'
  | 'dueDate'
  | 'dueTime'
  | 'priority'
  | 'leadId'
  | 'leadName'
>
export type TaskOrder = Ordered & Partial<MayBeOrdered>

export function newOfficeTask(order: TaskOrder, now: Moment = Date.now()): OfficeTask {
  const bossEmail = toLowerTrimmed(order.bossEmail)
  return {
    orgId: order.orgId,
    bossUid: order.bossUid,
    bossEmail,
    bossName: order.bossName ?? '',
    assistantUid: order.assistantUid || null,
    assistantEmail: toLowerTrimmed(order.assistantEmail) || null,
    assistantName: order.assistantName ?? '',
    title: order.title.trim(),
    details: (order.details ?? '').trim(),
    dueDate: order.dueDate || null,
    dueTime: order.dueTime || null,
    priority: order.priority ?? 'normal',
    leadId: order.leadId || null,
    leadName: order.leadName ?? '',
    status: 'open',
    createdAt: nowIso(now),
    createdBy: bossEmail,
    seenAt: null,
    notifiedAt: null,
    doneAt: null,
    doneBy: null,
    doneNote: '',
    messages: [],
    unreadForBoss: false,
    unreadForAssistant: false,
    claimedBy: null,
    claimedByName: '',
    claimedAt: null,
    readByBoss: false,
  }
}

function afterHoliday(day: string): string {
  return polishHolidaySet(Number(day.slice(0, 4))).has(day) ? nextWorkingDayIso(day) : day
}

/** The task that a template orders today. */
export function taskFromTemplate(template: RecurringTaskTemplate, now: Moment = Date.now()): OfficeTask {
  return newOfficeTask({ ...template, dueDate: afterHoliday(warsawDateInDays(template.leadDays, now)) }, now)
}

function lastDayOfMonth(day: string): number {
  const [year, month] = day.split('-').map(Number)
  return new Date(Date.UTC(year, month, 0)).getUTCDate()
}

/** No holidays with the weekend between them last longer. */
const longestPause = 6

/** Daily means working days. What falls on a holiday comes after it. A day that the month lacks is its last. */
export function isRecurringDue(template: RecurringTaskTemplate, now: Moment = Date.now()): boolean {
  const { active, pattern, weekday, dayOfMonth, lastRunDate } = template
  const today = warsawToday(now)
  if (!active || lastRunDate === today) return false
  if (pattern === 'daily') return nextWorkingDayIso(today) === today
  const isItsDay = (day: string) =>
    pattern === 'weekly'
      ? weekdayOfIso(day) === weekday
      : Number(day.slice(8)) === Math.min(dayOfMonth, lastDayOfMonth(day))
  const lately = Array.from({ length: longestPause + 1 }, (_, n) => addDaysIso(today, -n))
  return lately.some((day) => isItsDay(day) && afterHoliday(day) === today)
}
