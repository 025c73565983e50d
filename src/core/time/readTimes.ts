// Reads times and dates as records, imports and people write them.
import { pad2 } from '../texts/textTools'
import { dayOfSerial, isIsoDay } from './days'
import { inFigures } from './daysInWords'

export type Moment = Date | number
type Text = string | null | undefined

const dayFirst = /^(\d{1,2})[./-](\d{1,2})[./-](\d{4})/
const yearFirst = /^(\d{4})[./-](\d{1,2})[./-](\d{1,2})/
const ageLimit = 120

function validMs(date: Date): number | null {
  return Number.isNaN(date.getTime()) ? null : date.getTime()
}

/** Milliseconds of a server time, a date, an ISO text or a number; null when empty or unreadable. */
export function odczytajCzasMs(time: unknown): number | null {
  if (!time) return null
  if (typeof time === 'string' || typeof time === 'number' || time instanceof Date) return validMs(new Date(time))
  const { toMillis, seconds } = time as { toMillis?: unknown; seconds?: unknown }
  if (typeof toMillis === 'function') return odczytajCzasMs(toMillis.call(time))
  return typeof seconds === 'number' ? odczytajCzasMs(seconds * 1000) : null
}

export interface DateParts {
  year: number
  /** January is 1. */
  month: number
  day: number
}

/** The date that a text begins with, year first or day first. Whether the calendar has that day is not tested. */
export function leadingDateParts(text: string): DateParts | null {
  const iso = yearFirst.exec(text)
  if (iso) return { year: Number(iso[1]), month: Number(iso[2]), day: Number(iso[3]) }
  const polish = dayFirst.exec(text)
  return polish && { year: Number(polish[3]), month: Number(polish[2]), day: Number(polish[1]) }
}

/** "3.05.26" with its whole year: the last such one up to the latest. Only lists may shorten it. */
export function withWholeYear(text: string, latest: number): string {
  const shortYear = /^(\d{1,2}[./]\d{1,2}[./])(\d\d)(?!\d)/
  return text.replace(shortYear, (_, day, year) => `${day}${latest - ((latest - Number(year)) % 100)}`)
}

/** How lists write a date of birth, as cards have it. */
export function listedBirthdate(text: string, now: Moment = Date.now()): string {
  return dayOfSerial(text) || withWholeYear(inFigures(text), new Date(now).getFullYear())
}

function birthDateParts(text: Text, now?: Moment): DateParts | null {
  return leadingDateParts(listedBirthdate(text?.trim() ?? '', now))
}

/** When somebody was born, as YYYY-MM-DD, however his card or a list writes it. Empty for a mere year or an age. */
export function birthDay(text: Text, now?: Moment): string {
  const born = birthDateParts(text, now)
  return born ? `${born.year}-${pad2(born.month)}-${pad2(born.day)}` : ''
}

/** A day without a time of day is read as the device's midnight. */
export function parsujDate(value: Text): number | null {
  const text = value?.trim() ?? ''
  const parts = text.length <= 10 || dayFirst.test(text) ? leadingDateParts(text) : null
  if (!parts) return odczytajCzasMs(text)
  return validMs(new Date(`${parts.year}-${pad2(parts.month)}-${pad2(parts.day)}T00:00:00`))
}

/** The last millisecond of that day. */
export function koniecDnia(text: Text): number | null {
  const ms = parsujDate(text)
  return ms === null ? null : new Date(ms).setHours(23, 59, 59, 999)
}

function isoDayOf([, day, month, year]: RegExpExecArray): string {
  return `${year}-${pad2(month)}-${pad2(day)}`
}

/** A typed or pasted date as YYYY-MM-DD. Text that is no such date, as "45 lat", stays. */
export function normalizeDateInput(value: Text): string {
  const typed = value?.trim() ?? ''
  const text = inFigures(typed).replace(/\s/g, '')
  const match = /^(\d{2})(\d{2})(\d{4})$/.exec(text) ?? dayFirst.exec(text)
  if (match?.[0] === text) return isoDayOf(match)
  return isIsoDay(text) ? text : typed
}

/** The date that a text begins with as YYYY-MM-DD, else empty. */
export function dataIsoZTekstu(value: Text): string {
  const text = value?.trim() ?? ''
  const polish = /^(\d{1,2})\.(\d{1,2})\.(\d{4})/.exec(text)
  return polish ? isoDayOf(polish) : (/^\d{4}-\d{2}-\d{2}/.exec(text)?.[0] ?? '')
}

function yearsSince(birth: DateParts | null, now: Moment): number | null {
  if (!birth || birth.month < 1 || birth.month > 12 || birth.day < 1 || birth.day > 31) return null
  const today = new Date(now)
  const month = today.getMonth() + 1
  const birthdayIsAhead = month < birth.month || (month === birth.month && today.getDate() < birth.day)
  return today.getFullYear() - birth.year - (birthdayIsAhead ? 1 : 0)
}

/** A client's age from a free text: a date of birth, a year alone or an age such as "45 lat". */
export function ageFromBirthdate(value: string | number | null | undefined, now: Moment = Date.now()): number | null {
  const text = String(value ?? '').trim()
  const stated = /^(\d{1,3})\s*(?:lata?|l\.?)?$/i.exec(text)
  const birth = /^\d{4}$/.test(text) ? { year: Number(text), month: 6, day: 30 } : birthDateParts(text, now)
  const age = stated ? Number(stated[1]) : yearsSince(birth, now)
  return age !== null && age > 0 && age < ageLimit ? age : null
}

/** The age of an insured person; a baby's is 0. */
export function memberAge(birthDate: Text, now: Moment = Date.now()): number | null {
  return yearsSince(birthDateParts(birthDate, now), now)
}
