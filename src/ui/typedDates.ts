// Reads days and times as people type them: with any separator, or with none on a phone's number pad.
import { foldAccents } from '@/core/texts/foldText'
import { dateFormat } from '@/core/texts/intlFormats'
import { intlLocale } from '@/core/texts/text'
import { calendarAddMonths } from '@/core/time/days'
import { localDateKey } from '@/core/time/today'

const twoDigits = (number: number | string) => String(number).padStart(2, '0')

/** A two-digit year further ahead than this is a year of birth. */
const yearsAhead = 15

const earliestYear = 1900

/** Around New Year a day without its year is meant in the year that it is nearest to. */
const monthsAround = 9

function fullYear(typed: string, thisYear: number): number {
  if (typed.length === 4) return Number(typed)
  const year = 2000 + Number(typed)
  return year > thisYear + yearsAhead ? year - 100 : year
}

/** Many languages bend a month's name after a day. */
const monthFormats = [
  dateFormat({ month: 'long', timeZone: 'UTC' }),
  dateFormat({ day: 'numeric', month: 'long', timeZone: 'UTC' }),
]

function monthNames(locale: string): string[][] {
  return Array.from({ length: 12 }, (_, month) =>
    monthFormats.map((format) => {
      const parts = format(locale).formatToParts(Date.UTC(2026, month, 15))
      return foldAccents(parts.find(({ type }) => type === 'month')?.value)
    }),
  )
}

/** By its name or the beginning of it, in the person's language or in Polish. "Jui" in French may be two, so it is none. */
function monthNumber(word: string): number | undefined {
  if (/\d/.test(word)) return Number(word)
  const typed = foldAccents(word)
  for (const locale of [intlLocale(), 'pl-PL']) {
    const months = monthNames(locale)
    const begun = months.filter((names) => names.some((name) => name.startsWith(typed)))
    const meant = months.find((names) => names.includes(typed)) ?? (begun.length === 1 && begun[0])
    if (meant) return months.indexOf(meant) + 1
  }
}

const weekday = String.raw`(?:\p{L}+[.,]*\s+)?`
const dayOfMonth = String.raw`(\d{1,2})(?!\d)\.?\s*`
const month = String.raw`(\p{L}{3,}|(?<=\s)\d{1,2}(?=\.(?:\s|$)))\.?`
const yearIfAny = String.raw`(?:,?\s+(?:de\s+)?(\d{4})(?!\d))?`
/** "5 stycznia 2027", "wtorek, 5 stycznia", "5 de enero de 2027" and the Czech "5. 1. 2027". */
const dayAndMonth = new RegExp(String.raw`^${weekday}${dayOfMonth}(?:de\s+)?${month}${yearIfAny}`, 'u')
/** Hungarian: "2027. január 5." */
const monthAndDay = /^(?:(\d{4})\.\s*)?(\p{L}{3,})\.?\s+(\d{1,2})\.(?!\d)/u

/** A day as letters and policies have it, in figures alone. What is too low for a year is an hour: "5 stycznia 1630". */
function inFigures(text: string, firstYear: number): string {
  function write(all: string, day: string, name: string, year = '') {
    const month = monthNumber(name)
    return month ? `${day}.${month}.${year && Number(year) < firstYear ? ' ' : ''}${year}` : all
  }
  return text
    .trim()
    .replace(dayAndMonth, write)
    .replace(monthAndDay, (all, year, name, day) => write(all, day, name, year))
    .replace(/(\d{4})\s*[rг]\.?(?=[\s,]|$)/, '$1')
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
  const parts = dayParts(inFigures(text, earliestYear))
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
