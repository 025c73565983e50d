import { addDaysIso, daysBetweenIso, weekdayOfIso } from './days'
import { getPublicHolidays } from './holidays'
import type { Moment } from './readTimes'
import { localDateKey } from './today'

/** 0 is Sunday. */
export const workingDays: readonly number[] = [1, 2, 3, 4, 5]
export const workingHours = { start: '09:00', end: '17:00' } as const

const holidaysByYear = new Map<number, ReadonlySet<string>>()

/** The days, as YYYY-MM-DD, on which no statutory deadline ends. */
export function polishHolidaySet(year: number): ReadonlySet<string> {
  const known = holidaysByYear.get(year)
  if (known) return known
  const days = new Set(getPublicHolidays('pl', year).map(({ date }) => date))
  holidaysByYear.set(year, days)
  return days
}

/** Neither a weekend nor a public holiday in Poland. */
export function isWorkingDay(day: string): boolean {
  const weekday = weekdayOfIso(day)
  return weekday !== null && workingDays.includes(weekday) && !polishHolidaySet(Number(day.slice(0, 4))).has(day)
}

/** The day itself when it is a working day in Poland; empty for a text that is no day. */
export function nextWorkingDayIso(from: string | null | undefined): string {
  let day = addDaysIso(from, 0)
  while (day && !isWorkingDay(day)) day = addDaysIso(day, 1)
  return day
}

/** Mondays to Fridays, both ends included. Holidays count as working days here. */
export function dniRoboczeMiedzy(from: Moment, to: Moment): number {
  const span = daysBetweenIso(localDateKey(to), localDateKey(from)) ?? -1
  const firstWeekday = new Date(from).getDay()
  let count = 0
  for (let offset = 0; offset <= span; offset++) {
    if (workingDays.includes((firstWeekday + offset) % 7)) count++
  }
  return count
}
