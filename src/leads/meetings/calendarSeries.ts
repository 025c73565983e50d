import { addDaysIso, calendarAddMonths, daysBetweenIso } from '@/core/time/days'
import type { Recurrence } from '@/core/records/calendar'

export interface EntryDays {
  date: string
  /** Empty for an entry of one day. */
  endDate: string
}

const seriesRules: Record<Recurrence, { count: number; dayAt: (first: string, place: number) => string }> = {
  none: { count: 1, dayAt: (first) => first },
  weekly: { count: 12, dayAt: (first, place) => addDaysIso(first, 7 * place) },
  biweekly: { count: 6, dayAt: (first, place) => addDaysIso(first, 14 * place) },
  monthly: { count: 6, dayAt: calendarAddMonths },
}

/** An entry of several days keeps its length. */
export function movedToDay(entry: Partial<EntryDays>, date: string): EntryDays {
  return { date, endDate: addDaysIso(entry.endDate, daysBetweenIso(date, entry.date) ?? 0) }
}

export function seriesOf(first: EntryDays, recurrence: Recurrence): EntryDays[] {
  const { count, dayAt } = seriesRules[recurrence]
  return Array.from({ length: count }, (_, place) => movedToDay(first, dayAt(first.date, place)))
}
