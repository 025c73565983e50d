// What the briefing knows for certain about a client. The model interprets these facts and adds none.
import { msPerDay } from '@/core/time/days'
import { lastContactTime, toHistoryArray, wholeDaysSince } from '@/core/leads/leadHistory'
import { odczytajCzasMs } from '@/core/time/readTimes'
import type { HistoryEntry, Lead } from '@/core/records/lead'
import { type BehaviourPhrases, countBehaviour, healthScoreOf } from './leadHealthScore'
import { datedNote, isTellingEntry } from './summarizePortfolio'

export type EventKind = 'phone' | 'signing' | 'offer' | 'meeting'
/**
 * Derived from the function, so a field added to its result reaches the prompt's types without a
 * second declaration.
 */
export type BriefingFacts = ReturnType<typeof briefingFacts>

/**
 * Compared with lower-cased note text, so a phrase written here with a capital would never match.
 */
const phrases: BehaviourPhrases = {
  unanswered: ['brak kontaktu', 'nie odebrał', 'nie odbiera', 'niedostępny', 'poczta głosowa', 'nie odpowiada'],
  callback: ['oddzwoni', 'sam zadzwoni', 'prosi o kontakt'],
  postponed: [
    'zastanowię',
    'przemyślę',
    'za tydzień',
    'za miesiąc',
    'zadzwonić za',
    'nie teraz',
    'muszę przemyśleć',
    'muszę się zastanowić',
  ],
  offerByEmail: ['wyślij ofertę', 'prześlij ofertę', 'wyślij na maila', 'na emaila', 'wyślij mailem'],
  rescheduled: ['przesunięto', 'przesunięte', 'zmieniono termin', 'nowy termin'],
}

/**
 * Affects the choice of `notes` alone. The behaviour counts and the facts read from text use every
 * undeleted entry, routine ones included.
 */
const routineOpenings = [
  'zaktualizowano dane',
  'status zmieniony',
  'przypisano do',
  'zarchiwizowano',
  'zaplanowano spotkanie',
  'zaplanowano rozmowę',
  'spotkanie zostało przesunięte',
  'przypomnienie ustawione',
]

/**
 * The order of the checks decides mixed topics: 'Telefon/Spotkanie' is a phone call, and a signing
 * that mentions an offer stays a signing. An empty or unknown topic counts as a meeting.
 */
export function eventKindOf(topic: string | null | undefined): EventKind {
  const text = topic?.toLowerCase() ?? ''
  if (text.includes('telefon')) return 'phone'
  if (text.includes('podpisanie')) return 'signing'
  return /oferty|email/.test(text) ? 'offer' : 'meeting'
}

/**
 * `now` is a parameter so that tests can fix the day from which silence is measured.
 */
export function briefingFacts(lead: Lead, now = new Date()) {
  const history = toHistoryArray(lead.history).filter(({ deleted }) => !deleted)
  const contents = history.map(({ content }) => content ?? '')
  // An entry counts once per group however many phrases it holds: 'Nie odebrał, poczta głosowa' is
  // one unanswered call. The same entry may still count in several groups.
  const counts = countBehaviour(
    phrases,
    (group) => contents.filter((content) => group.some((phrase) => content.toLowerCase().includes(phrase))).length,
  )
  const timeOf = (entry?: HistoryEntry) => odczytajCzasMs(entry?.date)
  // Relies on the oldest entry standing first. Without a usable date both distances are 0, the
  // same as contact today, so `totalContacts` is what tells an empty history apart.
  const times = {
    daysSinceFirst: wholeDaysSince(timeOf(history.at(0)), now) ?? 0,
    daysSinceLast: wholeDaysSince(lastContactTime(lead) ?? timeOf(history.at(-1)), now) ?? 0,
    totalContacts: history.length,
  }

  return {
    ...times,
    counts,
    score: healthScoreOf(counts, times, lead.status),
    firstContact: history.at(0)?.date,
    averageGap: averageGap(history),
    notes: history
      .filter((entry) => isTellingEntry(entry, 40, routineOpenings))
      .slice(-8)
      .map(datedNote),
    concreteData: [...confirmedFacts(lead), ...factsInNotes(contents.join(' '))],
  }
}

/**
 * Mean days between neighbouring entries, rounded: 5, 8 and 20 March give gaps of 3 and 12, so 7.5
 * becomes 8. Negative gaps and unreadable dates (NaN) fail the filter.
 */
function averageGap(history: readonly HistoryEntry[]): number {
  const gaps = history
    .slice(1)
    .map((entry, place) => Math.floor((Date.parse(entry.date) - Date.parse(history[place].date)) / msPerDay))
    .filter((days) => days >= 0)
  // The length check also protects `reduce`, which throws on an empty array when it has no
  // starting value.
  return gaps.length > 0 ? Math.round(gaps.reduce((sum, days) => sum + days) / gaps.length) : 0
}

/**
 * Dismissed and blank facts go before the cut, so they take none of the fifteen places.
 */
function confirmedFacts({ lifeProfile }: Lead): string[] {
  return (lifeProfile?.facts ?? [])
    .filter(({ dismissed, label }) => !dismissed && label?.trim())
    .slice(0, 15)
    .map(({ label }) => label.trim())
}

/**
 * The separator groups let '300 000' and '1,5' be read as one amount.
 */
const amount = String.raw`\d{1,12}(?:[\s.,]\d{1,3}){0,4}`
const currency = 'złotych|zł|PLN'
/**
 * The lookbehind stops a match from starting inside a word or number; `\b` would not do, as it
 * takes Polish letters for word boundaries. No `g` flag, so these shared patterns carry no
 * position from one text to the next.
 */
const pattern = (source: string) => new RegExp(String.raw`(?<![\p{L}\d])(?:${source})`, 'iu')
/**
 * Also forbids a letter afterwards, which keeps 'żonaty' from meaning a wife and 'synowa' from
 * meaning a son.
 */
const wholeWord = (source: string) => pattern(String.raw`(?:${source})(?!\p{L})`)

const namedPremium = pattern(String.raw`składk[ąę]\s+(?:do\s+)?(${amount}\s*(?:${currency}))`)
const spendingLimit = pattern(String.raw`(?:do|max|maksymalnie|około)\s+(${amount})\s*(?:${currency})`)
const namedSum = pattern(
  String.raw`(?:sum[aę]?|na)\s+ubezpieczenia\s+(${amount}\s*(?:(${currency})|milion(?:a|y|ów)?|mln|tys(?:ięcy|iące|\.)?))`,
)
const millions = pattern(String.raw`(${amount})\s*(?:milion|mln)`)
const birthDates = /urodził?\s+się\s+\d{1,2}\s+[a-z]+\s+\d{4}/gi

const familyFacts: [RegExp, string][] = [
  [wholeWord('żon(?:a|y|ie|ę|ą)'), 'Ma żonę'],
  [wholeWord('mąż|męż(?:a|em|owi)'), 'Ma męża'],
  [wholeWord('dzieci|dzieck(?:o|iem|a)|córk[aięą]|córek|syn(?:a|em|owie|ów)?'), 'Ma dzieci'],
  [pattern(String.raw`kredyt\p{L}*\s+hipoteczn`), 'Ma kredyt hipoteczny'],
]

export function factsInNotes(text: string): string[] {
  // A named premium beats a general limit. The first captures its currency and the second does
  // not: 'składkę do 300 zł' gives '300 zł', 'maksymalnie 300 zł' gives '300'.
  const budget = (namedPremium.exec(text) ?? spendingLimit.exec(text))?.[1]
  const sum = sumInsured(text)
  return [
    ...(budget ? [`Budżet składki: do ${budget}`] : []),
    ...(sum ? [`Suma ubezpieczenia: ${sum}`] : []),
    ...(text.match(birthDates) ?? []),
    ...familyFacts.filter(([words]) => words.test(text)).map(([, fact]) => fact),
  ]
}

/**
 * A sum named as insurance comes first, then a bare amount in millions. '500 tys.' has no currency
 * and gets 'zł' added, '300 000 zł' stays as written, and a lone '1,5 mln' becomes '1,5 mln zł'.
 */
function sumInsured(text: string): string | undefined {
  const [, sum, namedCurrency] = namedSum.exec(text) ?? []
  if (sum) return namedCurrency ? sum : `${sum} zł`
  const number = millions.exec(text)?.[1]
  return number && `${number} mln zł`
}
