// Reads days and times as people type them: with any separator, or with none on a phone's number pad.

const twoDigits = (number: number | string) => String(number).padStart(2, '0')

/** A two-digit year further ahead than this is a year of birth. */
const yearsAhead = 15

function fullYear(typed: string | undefined, thisYear: number): number {
  if (!typed) return thisYear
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

/** `YYYY-MM-DD` from "17.09.2026", "17.9.26", "17092026", "17.9" or the stored form; null when it is no day. */
export function readTypedDay(text: string, now = new Date()): string | null {
  const parts = dayParts(text.trim())
  if (!parts) return null
  const [day, month, year] = [Number(parts[0]), Number(parts[1]), fullYear(parts[2], now.getFullYear())]
  const date = new Date(year, month - 1, day)
  if (year < 1900 || date.getMonth() !== month - 1 || date.getDate() !== day) return null
  return `${year}-${twoDigits(month)}-${twoDigits(day)}`
}

/** `HH:mm` from "9", "930", "9.30" or "09:30"; null when it is no time. */
export function readTypedTime(text: string): string | null {
  const [, hours, minutes = '00'] = /^(\d{1,2}?)(?:\D?(\d{2}))?$/.exec(text.trim()) ?? []
  if (!hours || Number(hours) > 23 || Number(minutes) > 59) return null
  return `${twoDigits(hours)}:${minutes}`
}

/** `YYYY-MM-DDTHH:mm` from a day and, after a blank, a time. */
export function readTypedMoment(text: string, timeIfNone: string, now = new Date()): string | null {
  const [dayText, timeText] = text.trim().split(/,?\s+|T/)
  const day = readTypedDay(dayText.replace(/,$/, ''), now)
  const time = timeText ? readTypedTime(timeText) : timeIfNone
  return day && time && `${day}T${time}`
}
