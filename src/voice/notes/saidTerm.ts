// Whether a model has understood when something is to be.
import { intlLocale } from '@/core/texts/text'
import { addYearsIso, daysBetweenIso, localNoon } from '@/core/time/days'
import type { Moment } from '@/core/time/readTimes'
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

const tomorrow = /(?<!\p{L})(?:jutro|pojutrze)(?!\p{L})/iu
/** What may stand for any day: "za dwa tygodnie", "w przyszłym miesiącu", "wczoraj". */
const otherTerm =
  /(?<!\p{L})(?:za\s+(?:\S+\s+)?(?:dni|dzień|tyg|mies|rok|lat|kwarta)|(?:przyszł|następn|kolejn)\p{L}*\s+(?:tyg|mies|rok|kwarta)|(?:przed)?wczoraj)/iu

/** "Jutro" was said, and the day is neither that one nor any other that the words name. */
export function isOtherThanTomorrow(day: string, words: string, saidAt: Moment): boolean {
  if (!day || !tomorrow.test(words) || otherTerm.test(words) || daysNamedIn(words, saidAt).includes(day)) return false
  const date = localNoon(day)
  return (
    !namesPart(words, date, 'weekday') && !namesPart(words, date, 'month') && daysSaidInMonth(date, words).length === 0
  )
}

function daysSaidInMonth(date: Date, words: string): number[] {
  const isOfMonth = (month: string) => namesPart(month, date, 'month') || Number(month) === date.getMonth() + 1
  return datesIn(words).flatMap(({ day, month }) => (isOfMonth(month) ? [day] : []))
}

/** "9 marca" and "9.03". */
function datesIn(words: string): { day: number; month: string }[] {
  const found = [...words.matchAll(/(?<![\d.,:])(\d{1,2})(?:\.?\s+(\p{L}{3,})|\.(\d{1,2})(?!\d))/gu)]
  const isMonth = (word: string) =>
    Array.from({ length: 12 }).some((_, month) => namesPart(word, new Date(2026, month), 'month'))
  return found.flatMap(([, day, word, figure]) =>
    (figure ? Number(figure) > 0 && Number(figure) <= 12 : isMonth(word))
      ? { day: Number(day), month: figure ?? word }
      : [],
  )
}

/** Whether the words hold hours, and not this one: "o 3" may be 15:00, and "za kwadrans 9" is 8:45. */
export function isOtherHour(time: string, words: string): boolean {
  const [hour, minutes] = time.split(':').map(Number)
  const said = [...words.matchAll(/(?<!\d)(\d{1,2})(?:[:.](\d\d))?(?!\d)/g)]
  const isMeant = ([, saidHour, saidMinutes]: RegExpExecArray) => {
    const isBefore = !saidMinutes && minutes > 0 && (Number(saidHour) - 1) % 12 === hour % 12
    return isBefore || (Number(saidHour) % 12 === hour % 12 && (!saidMinutes || Number(saidMinutes) === minutes))
  }
  return time !== '' && said.length > 0 && !said.some(isMeant)
}
