import { formatDateDMY } from './formatDates'
import type { Moment } from './readTimes'
import { addLocalDays, localDateKey } from './today'

/** Sunday first, each in the nominative and the accusative. */
const weekdayForms = ['niedziel[aę]', 'poniedziałek', 'wtorek', 'środ[aę]', 'czwartek', 'piątek', 'sobot[aę]']

interface Phrase {
  words: string
  date: (today: Date, phrase: string) => Date
  lowerCase?: boolean
  approximate?: boolean
}

function inDays(days: number): Phrase['date'] {
  return (today) => addLocalDays(today, days)
}

/** Never today: "w środę" said on a Wednesday is a week later. */
function onWeekday(weekday: number): Phrase['date'] {
  return (today) => addLocalDays(today, (weekday - today.getDay() + 7) % 7 || 7)
}

const phrases: Phrase[] = [
  { words: 'dziś|dzisiaj', date: inDays(0) },
  { words: 'jutro', date: inDays(1), lowerCase: true },
  { words: 'pojutrze', date: inDays(2), lowerCase: true },
  { words: 'za\\s+\\d+\\s+dni', date: (today, phrase) => addLocalDays(today, Number(phrase.replace(/\D/g, ''))) },
  ...weekdayForms.map((forms, weekday) => ({ words: `we?\\s+${forms}`, date: onWeekday(weekday) })),
  { words: 'w przyszłym tygodniu', date: inDays(7), lowerCase: true, approximate: true },
  { words: 'za tydzień', date: inDays(7), lowerCase: true },
  {
    words: 'za miesiąc',
    date: (today) => new Date(today.getFullYear(), today.getMonth() + 1, today.getDate()),
    lowerCase: true,
  },
]

// \b knows no Polish letters, so it would find no end to "dziś".
const patterns = phrases.map(({ words }) => new RegExp(`(?<![\\p{L}\\w])(?:${words})(?![\\p{L}\\w])`, 'giu'))

/** The days that the text names, `YYYY-MM-DD`, in its order. */
export function daysNamedIn(text: string, now: Moment = Date.now()): string[] {
  const found = phrases.flatMap(({ date }, index) =>
    [...text.matchAll(patterns[index])].map((match) => ({ at: match.index, day: date(new Date(now), match[0]) })),
  )
  return [...new Set(found.toSorted((a, b) => a.at - b.at).map(({ day }) => localDateKey(day)))]
}

/** Writes the date in brackets after "jutro", "w piątek" and the like, so that an AI model need not guess it. */
export function resolveRelativeDates(text: string, now: Moment = Date.now()): string {
  const today = new Date(now)
  return phrases.reduce(
    (resolved, { date, lowerCase, approximate }, index) =>
      resolved.replace(patterns[index], (phrase) => {
        const day = formatDateDMY(date(today, phrase))
        return day ? `${lowerCase ? phrase.toLowerCase() : phrase} (${approximate ? 'ok. ' : ''}${day})` : phrase
      }),
    text,
  )
}
