// Reads days and times as people type them: with any separator, or with none on a phone's number pad.
import { calendarAddMonths } from '@/core/time/days'
import { earliestYear, inFigures } from '@/core/time/daysInWords'
import { localDateKey } from '@/core/time/today'

const twoDigits = (number: number | string) => String(number).padStart(2, '0')

/** A two-digit year further ahead than this is a year of birth. */
const yearsAhead = 15

/** Around New Year a day without its year is meant in the year that it is nearest to. */
const monthsAround = 9

function fullYear(typed: string, thisYear: number): number {
  if (typed.length === 4) return Number(typed)
  const year = 2000 + Number(typed)
  return year > thisYear + yearsAhead ? year - 100 : year
}

function dayParts(text: string): (string | undefined)[] | undefined {
  const stored = /^(\d{4})-(\d{1,2})-(\d{1,2})$/.exec(text)
  if (stored) return stored.slice(1).reverse()
  const typed = /^(\d{1,2})\D(\d{1,2})(?:\D(\d{4}|\d{2})?)?$/.exec(text) ?? /^(\d{2})(\d{2})(\d{4}|\d{2})?$/.exec(text)
  return typed?.slice(1)
}

function nearestYear(month: number, day: number, now: Date): number {
  const today = localDateKey(now)
  const year = now.getFullYear()
  const meant = dayKey(year, month, day)
  if (meant > calendarAddMonths(today, monthsAround)) return year - 1
  return meant < calendarAddMonths(today, -monthsAround) ? year + 1 : year
}

function dayKey(year: number, month: number, day: number): string {
  return `${year}-${twoDigits(month)}-${twoDigits(day)}`
}

/**
 * `YYYY-MM-DD` from "17.09.2026", "17.9.26", "17092026", "17.9", "17 września" or the stored form; null when it is no day.
 * Where the nearest "17.9" isn't allowed, it is this year's or the last one's.
 */
export function readTypedDay(text: string, now = new Date(), isAllowed = (_day: string) => true): string | null {
  const parts = dayParts(inFigures(text))
  if (!parts) return null
  const [day, month] = [Number(parts[0]), Number(parts[1])]
  const thisYear = now.getFullYear()
  const years = parts[2] ? [fullYear(parts[2], thisYear)] : [nearestYear(month, day, now), thisYear, thisYear - 1]
  const days = years.filter((year) => isDay(year, month, day)).map((year) => dayKey(year, month, day))
  return days.find(isAllowed) ?? days[0] ?? null
}

function isDay(year: number, month: number, day: number): boolean {
  const date = new Date(year, month - 1, day)
  return year >= earliestYear && date.getMonth() === month - 1 && date.getDate() === day
}

/** `HH:mm` from "9", "930", "9.30" or "09:30"; null when it is no time. */
export function readTypedTime(text: string): string | null {
  const [, hours, minutes = '00'] = /^(\d{1,2}?)(?:\D?(\d{2}))?$/.exec(text.trim()) ?? []
  if (!hours || Number(hours) > 23 || Number(minutes) > 59) return null
  return `${twoDigits(hours)}:${minutes}`
}

/** Whether nothing that could follow makes another time of it: so with "930" and "1615", but not with "9" or "103". */
export function isWholeTime(text: string): boolean {
  return text.length > 2 && readTypedTime(text) !== null && readTypedTime(`${text}0`) === null
}

/** `YYYY-MM-DDTHH:mm` from a day and, after a blank, a time. */
export function readTypedMoment(
  text: string,
  timeIfNone: string,
  now = new Date(),
  isAllowed?: (day: string) => boolean,
): string | null {
  const [dayText, timeText] = inFigures(text, 2000).split(/,?\s+|T/)
  const day = readTypedDay(dayText.replace(/,$/, ''), now, isAllowed)
  const time = timeText ? readTypedTime(timeText) : timeIfNone
  return day && time && `${day}T${time}`
}
