// Whether a model has understood when something is to be.
import { intlLocale } from '@/core/texts/text'
import { addYearsIso, daysBetweenIso, localNoon } from '@/core/time/days'
import type { Moment } from '@/core/time/readTimes'
import { addLocalDays, localDateKey } from '@/core/time/today'
import { daysNamedIn } from '@/core/time/resolveRelativeDates'
import { changesFacts, namesPart } from './noteText'

/** The day that was said, where the model has named another, and the words name no more than one. */
export function dayAsSaid(day: string, words: string, saidAt: Moment = Date.now()): string {
  const named = daysNamedIn(words, saidAt)
  return named.length === 1 && datesIn(words).length === 0 && isUnsureDay(day, words, saidAt) ? named[0] : day
}

const halfYear = 183

/**
 * In December a model may put "5 stycznia" into the year that is ending. What was in autumn has passed, and a day that
 * nobody said was made up.
 */
export function inYearAhead(day: string, words: string, today: string): string {
  const isSaid = () => daysSaidInMonth(localNoon(day), words).includes(localNoon(day).getDate())
  if (!day || day >= today || !isSaid()) return day
  const years = Number(today.slice(0, 4)) - Number(day.slice(0, 4))
  const next = [years, years + 1].map((count) => addYearsIso(day, count)).find((later) => later >= today)
  return next && daysBetweenIso(next, today)! < halfYear ? next : day
}

/** The words name another day, weekday or month, which may belong to something else in them. */
export function isUnsureDay(day: string, words: string, saidAt: Moment = Date.now()): boolean {
  if (!day || daysNamedIn(words, saidAt).includes(day)) return false
  const date = localNoon(day)
  const ofMonth = daysSaidInMonth(date, words)
  if (ofMonth.length > 0) return !ofMonth.includes(date.getDate())
  if (namesPart(words, date, 'weekday')) return false
  const names = ['pl-PL', intlLocale()].map((locale) =>
    date.toLocaleDateString(locale, { weekday: 'long', month: 'long' }),
  )
  return changesFacts(names.join(' '), words)
}

/** In Polish and in the person's own language. */
const spokenIn = () =>
  [...new Set(['pl', intlLocale()])].map((locale) => new Intl.RelativeTimeFormat(locale, { numeric: 'auto' }))

const holdsPhrase = (words: string, phrase: string) =>
  new RegExp(String.raw`(?<![\p{L}-])${phrase}(?!\p{L})`, 'iu').test(words)

/** "Heute Morgen", "am Dienstag Morgen" and "por la mañana" say when on a day. */
const partsOfDay = /(?<!\p{L})(?:heute|gestern|am|jeden|guten|la|\p{L}+tag|mittwoch)\s+(?:morgen|mañana)(?!\p{L})/giu

/** "Morgen" and "übermorgen", where they were said, as days from then. */
function nextDaysIn(words: string): number[] {
  const text = words.replace(partsOfDay, ' ')
  if (/day after tomorrow/i.test(text)) return [2]
  return [1, 2].filter((days) => spokenIn().some((said) => holdsPhrase(text, said.format(days, 'day'))))
}

/** Of "in 3 Wochen" any number and case form. */
function inAnyForm(phrase: string): string {
  const formsOf = (word: string) => (/\d/.test(word) ? String.raw`\S+` : String.raw`${word.slice(0, 4)}\p{L}*`)
  return phrase
    .split(' ')
    .map(formsOf)
    .join(String.raw`\s+`)
}

/** "In zwei Wochen", "nächsten Monat" and "gestern" in the person's own language. */
function namesOwnTerm(words: string): boolean {
  const units = ['week', 'month', 'quarter', 'year'] as const
  return spokenIn().some((said) =>
    [
      said.format(-1, 'day'),
      said.format(3, 'day'),
      ...units.flatMap((unit) => [said.format(1, unit), said.format(3, unit)]),
    ].some((phrase) => holdsPhrase(words, inAnyForm(phrase))),
  )
}

/** What may stand for any day: "za dwa tygodnie", "w przyszłym miesiącu", "wczoraj". */
const otherTerm =
  /(?<!\p{L})(?:za\s+(?:\S+\s+)?(?:dni|dzień|tyg|mies|rok|lat|kwarta)|(?:przyszł|następn|kolejn)\p{L}*\s+(?:tyg|mies|rok|kwarta)|(?:przed)?wczoraj)/iu

/** "Jutro" or "morgen" was said, and the day is neither that one nor any other that the words name. */
export function isOtherThanTomorrow(day: string, words: string, saidAt: Moment): boolean {
  const next = nextDaysIn(words).map((days) => localDateKey(addLocalDays(new Date(saidAt), days)))
  if (!day || next.length === 0 || next.includes(day) || daysNamedIn(words, saidAt).includes(day)) return false
  if (otherTerm.test(words) || namesOwnTerm(words)) return false
  const date = localNoon(day)
  return (
    !namesPart(words, date, 'weekday') && !namesPart(words, date, 'month') && daysSaidInMonth(date, words).length === 0
  )
}

function daysSaidInMonth(date: Date, words: string): number[] {
  const isOfMonth = (month: string) => namesPart(month, date, 'month') || Number(month) === date.getMonth() + 1
  return datesIn(words).flatMap(({ day, month }) => (isOfMonth(month) ? [day] : []))
}

/** "9 marca", "9.03", "9th of March" and "March 9th". */
function datesIn(words: string): { day: number; month: string }[] {
  const isMonth = (word: string) =>
    Array.from({ length: 12 }).some((_, month) => namesPart(word, new Date(2026, month), 'month'))
  const dayFirst = words.matchAll(
    /(?<![\d.,:])(?<day>\d{1,2})(?:(?:\.|st|nd|rd|th)?\s+(?:of\s+)?(?<month>\p{L}{3,})|\.(?<figure>\d{1,2})(?!\d))/gu,
  )
  const monthFirst = words.matchAll(
    /(?<month>\p{L}{3,})\s+(?<day>\d{1,2})(?:st|nd|rd|th|-\p{L}n|(?=\s*(?:$|[.,;]\D|at\s)))/gu,
  )
  return [...dayFirst, ...monthFirst].flatMap(({ groups }) => {
    const { day, month, figure } = groups!
    const isDate = figure ? Number(figure) > 0 && Number(figure) <= 12 : isMonth(month)
    return isDate ? { day: Number(day), month: figure ?? month } : []
  })
}

const hoursIn = (words: string) => [...words.matchAll(/(?<!\d)(\d{1,2})(?:[:.](\d\d))?(?!\d)/g)]

/** "O 3" may be 15:00, and "za kwadrans 9" is 8:45. */
export function namesHour(time: string, words: string): boolean {
  const [hour, minutes] = time.split(':').map(Number)
  const isMeant = ([, saidHour, saidMinutes]: RegExpExecArray) => {
    const isBefore = !saidMinutes && minutes > 0 && (Number(saidHour) - 1) % 12 === hour % 12
    return isBefore || (Number(saidHour) % 12 === hour % 12 && (!saidMinutes || Number(saidMinutes) === minutes))
  }
  return time !== '' && hoursIn(words).some(isMeant)
}

/** Whether the words hold hours, and not this one. */
export function isOtherHour(time: string, words: string): boolean {
  return time !== '' && hoursIn(words).length > 0 && !namesHour(time, words)
}
