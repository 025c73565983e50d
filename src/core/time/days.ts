// Arithmetic on days written YYYY-MM-DD. It reckons in UTC midnights, so summer time neither loses nor doubles a day.

type DayText = string | null | undefined

export const minutaMs = 60_000
export const msPerDay = 86_400_000

const isoDayForm = /^\d{4}-\d{2}-\d{2}$/
const monthGridLength = 42
const longestRange = 400

/** The UTC midnight of the day that the text begins with; null when it names no day of the calendar. */
export function isoDayMs(value: unknown): number | null {
  const day = String(value).slice(0, 10)
  if (!isoDayForm.test(day)) return null
  const date = new Date(day)
  // Some engines roll 31 February over into March instead of refusing it.
  return date.getUTCDate() === Number(day.slice(8)) ? date.getTime() : null
}

/** A day of the calendar and nothing after it. */
export function isIsoDay(value: unknown): value is string {
  return typeof value === 'string' && value.length === 10 && isoDayMs(value) !== null
}

/** The day on the device's clock, at an hour that no clock change moves into another day. */
export function localNoon(day: string): Date {
  return new Date(`${day}T12:00`)
}

export function msToIsoDay(ms: number): string {
  return new Date(ms).toISOString().slice(0, 10)
}

/** "29802" is 4 August 1981: how spreadsheets count days, and what they give of a date that lost its format. Else empty. */
export function dayOfSerial(text: string | undefined): string {
  return /^[1-6]\d{4}(?:\.0)?$/.test(text ?? '') ? msToIsoDay(Date.UTC(1899, 11, 30) + Number(text) * msPerDay) : ''
}

/** 0 is Sunday; null for a text that is no day. */
export function weekdayOfIso(day: DayText): number | null {
  const ms = isoDayMs(day)
  return ms === null ? null : new Date(ms).getUTCDay()
}

export function addDaysIso(day: DayText, days: number): string {
  const ms = isoDayMs(day)
  return ms === null ? '' : msToIsoDay(ms + days * msPerDay)
}

/** The same day of the month; where the month is shorter, its last day. */
export function calendarAddMonths(day: DayText, months: number): string {
  const ms = isoDayMs(day)
  if (ms === null) return ''
  const date = new Date(ms)
  const year = date.getUTCFullYear()
  const month = date.getUTCMonth() + months
  return msToIsoDay(Math.min(Date.UTC(year, month, date.getUTCDate()), Date.UTC(year, month + 1, 0)))
}

export function addYearsIso(day: DayText, years: number): string {
  return calendarAddMonths(day, years * 12)
}

/** `a` minus `b`; null when either is no day. */
export function daysBetweenIso(a: DayText, b: DayText): number | null {
  const aMs = isoDayMs(a)
  const bMs = isoDayMs(b)
  return aMs === null || bMs === null ? null : Math.round((aMs - bMs) / msPerDay)
}

export function mondayOfWeek(day: DayText): string {
  const weekday = weekdayOfIso(day)
  return weekday === null ? '' : addDaysIso(day, -((weekday + 6) % 7))
}

export function consecutiveDays(first: string, count: number): string[] {
  return Array.from({ length: count }, (_, index) => addDaysIso(first, index))
}

/** The six weeks, Monday first, in which a calendar shows the day's month. */
export function monthGridDays(day: string): string[] {
  return consecutiveDays(mondayOfWeek(`${day.slice(0, 7)}-01`), monthGridLength)
}

/** Both ends included; the first day alone when the last is missing or not later. */
export function dniZakresu(first: DayText, last?: DayText): string[] {
  if (!isIsoDay(first)) return []
  const span = Math.max(daysBetweenIso(last, first) ?? 0, 0)
  return consecutiveDays(first, Math.min(span + 1, longestRange))
}

/** Of deadlines sorted by date: the nearest that is not past, else the latest. */
export function currentDeadline<Deadline extends { data?: DayText }>(
  deadlines: readonly Deadline[] | null | undefined,
  today: string,
): Deadline | null {
  const dated = (deadlines ?? []).filter((deadline) => deadline.data)
  return dated.find((deadline) => (daysBetweenIso(deadline.data, today) ?? 0) >= 0) ?? dated.at(-1) ?? null
}
