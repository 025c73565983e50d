// An adviser's order to his secretariat. He writes it himself, or the server does by a template.
import { toLowerTrimmed } from './emails'
import type { RecurringTaskTemplate } from './records/office'
import type { OfficeTask } from './records/secretariat'
import { nextWorkingDayIso } from './time/workingDays'
import { weekdayOfIso } from './time/days'
import type { Moment } from './time/readTimes'
import { nowIso, warsawDateInDays, warsawToday } from './time/today'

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

/** The task that a template orders today. */
export function taskFromTemplate(template: RecurringTaskTemplate, now: Moment = Date.now()): OfficeTask {
  return newOfficeTask({ ...template, dueDate: warsawDateInDays(template.leadDays, now) }, now)
}

function lastDayOfMonth(day: string): number {
  const [year, month] = day.split('-').map(Number)
  return new Date(Date.UTC(year, month, 0)).getUTCDate()
}

/** Daily means working days. A day that the month lacks is its last. */
export function isRecurringDue(
  { active, pattern, weekday, dayOfMonth, lastRunDate }: RecurringTaskTemplate,
  now: Moment = Date.now(),
): boolean {
  const today = warsawToday(now)
  if (!active || lastRunDate === today) return false
  if (pattern === 'daily') return nextWorkingDayIso(today) === today
  if (pattern === 'weekly') return weekdayOfIso(today) === weekday
  return Number(today.slice(8)) === Math.min(dayOfMonth, lastDayOfMonth(today))
}
