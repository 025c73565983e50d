// Days, weeks and months on the device's calendar.
import { addDaysIso, daysBetweenIso, mondayOfWeek } from './days'
import type { Moment } from './readTimes'
import { pad2 } from '../texts/textTools'
import { addLocalDays, localDateKey } from './today'

export function poczatekDnia(moment: Moment = Date.now()): number {
  return new Date(moment).setHours(0, 0, 0, 0)
}

/** Monday 00:00. */
export function poczatekTygodnia(moment: Moment = Date.now()): number {
  const daysSinceMonday = (new Date(moment).getDay() + 6) % 7
  return poczatekDnia(addLocalDays(moment, -daysSinceMonday))
}

/** The first and the last millisecond of the month that lies `offset` months from the moment's. */
export function zakresMiesiaca(moment: Moment, offset = 0): { od: number; do: number } {
  const date = new Date(moment)
  const startOf = (months: number) => new Date(date.getFullYear(), date.getMonth() + months).getTime()
  return { od: startOf(offset), do: startOf(offset + 1) - 1 }
}

/** `month` is YYYY-MM; any other text gives an invalid date. */
export function monthStart(month: string): Date {
  return new Date(/^\d{4}-\d{2}$/.test(month) ? `${month}-01T00:00:00` : NaN)
}

/** 23:59:59.000 of the month's last day. */
export function monthEnd(month: string): Date {
  const start = monthStart(month)
  return new Date(start.getFullYear(), start.getMonth() + 1, 0, 23, 59, 59)
}

/** YYYY-MM. */
export function kluczMiesiaca(moment: Moment = Date.now()): string {
  return localDateKey(moment).slice(0, 7)
}

/** The days of the moment's month for "month", else of its week from Monday to Sunday. */
export function goalPeriodRange(period: string | undefined, now: Moment = Date.now()): { from: string; to: string } {
  if (period === 'month') {
    const month = zakresMiesiaca(now)
    return { from: localDateKey(month.od), to: localDateKey(month.do) }
  }
  const monday = mondayOfWeek(localDateKey(now))
  return { from: monday, to: addDaysIso(monday, 6) }
}

/** The ISO week whose summary is due, as "2026-W07": from Friday on this week, before that the last one. */
export function tydzienPodsumowania(now: Moment = Date.now()): string {
  const fourDaysAgo = localDateKey(addLocalDays(now, -4))
  const thursday = addDaysIso(mondayOfWeek(fourDaysAgo), 3)
  const year = thursday.slice(0, 4)
  const dayOfYear = daysBetweenIso(thursday, `${year}-01-01`) ?? 0
  return `${year}-W${pad2(Math.floor(dayOfYear / 7) + 1)}`
}
