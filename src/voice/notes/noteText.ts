// What a model may do to the words of a note: word them better, and nothing else.
import { hiddenWords } from '@/core/ai/aiText'
import { foldAccents, foldForMatch } from '@/core/texts/foldText'
import { isNameHeard, nameTokenMatchScore, nameTokens } from '@/core/leads/leadNames'
import { readMoney } from '@/core/amounts/readAmounts'
import { dateFormat } from '@/core/texts/intlFormats'
import { intlLocale } from '@/core/texts/text'

/** "Nie zapisuj go do newslettera" is no such order. */
const dropOrders = [
  /nie (?:twórz|rób|dodawaj|zapisuj|pisz|sporządzaj) (?:\p{L}+ ){0,2}notat/iu,
  /nie (?:zapisuj|notuj) tego\s*(?:$|[.,;!?])/iu,
  /(?:don['’]t|do not) (?:create|make|save|write|add) (?:an?|any|this|the) note\b/i,
  /keine notiz\b/i,
]

export function ordersNoNote(note: string): boolean {
  return dropOrders.some((order) => order.test(note))
}

const apology =
  /^\W*(?:przepraszam|niestety|nie mog[ęe]|jako (?:asystent|model)|(?:i['’]?m )?sorry|i can(?:['’]t|not)|as an ai)/i

/** Whether a model's text is the note in better words: no apology, no talk of something else, nothing blacked out. */
export function isEditOf(edited: string, note: string): boolean {
  if (edited.includes(hiddenWords) || isApology(edited, note) || changesFacts(edited, note)) return false
  const known = stemsOf(note)
  const said = stemsOf(edited)
  return said.length > 0 && said.filter((stem) => known.includes(stem)).length >= said.length / 3
}

function isApology(answer: string, note: string): boolean {
  return apology.test(answer) && !apology.test(note)
}

/** The model's short name for what was said, or else the words themselves. */
export function titleFor(words: string, given = '', otherwise = words): string {
  return given && !isApology(given, words) && !changesFacts(given, words) ? given : otherwise
}

const commandWords = /^(?:nota|zano|zapi|doda|dopi|kart|klie|now[aeiy]|pros|note|save|writ|przy|zapl|umow|remi)/

/** Whether a part of what was said about this client holds all of it, but for the command and a few words. */
export function isWholeOf(part: string, words: string, clientName = ''): boolean {
  const kept = stemsOf(part)
  const ofName = (stem: string) => nameTokens(clientName).some((token) => nameTokenMatchScore(stem, token) > 0)
  const said = stemsOf(words).filter((stem) => !commandWords.test(stem) && !ofName(stem))
  const hasFigures = figuresIn(words).every((figure) => figuresIn(part).includes(figure))
  return hasFigures && said.filter((stem) => kept.includes(stem)).length >= said.length / 2
}

const termPhrases = [
  /(?<!\p{L})(?:za\s+(?:\d+\s+\p{L}+|\p{L}+\s+(?:dni|tyg|mies|godz|min)\p{L}*)|(?:o|na|od|do|at|um)\s+\d{1,2}(?:[:.]\d\d)?(?![\d.,:]|\s*(?:z[lł]|tys|pln))|\d{1,2}[:.]\d\d(?!\d))/giu,
  /(?<!\p{L})(?:jutro|pojutrze|dzi[sś](?:iaj)?|rano|wieczorem|tydzie[nń]|miesi[aą]c|dni|heute|(?:über)?morgen|uhr|today|tomorrow)(?!\p{L})/giu,
  /(?<!\d)\d{1,2}(?=\.?\s+(?:stycz|lut|mar[cz]|kwie|maj|czerw|lip|sierp|wrze|pa[zź]dz|listop|grud))/giu,
]

function withoutTerms(words: string): string {
  return [...termPhrases, weekdays, months].reduce((text, phrase) => text.replace(phrase, ' '), words)
}

/** Whether the words hold more than this part of them and its term. */
export function leavesOut(part: string, words: string, clientName = ''): boolean {
  return !isWholeOf(part, withoutTerms(words), clientName)
}

/** Without accents. They order a new client's card, address him or announce his number. */
const cardWords = [
  /^(?:doda[cj]|zapisz|wpisz|utworz|zaloz|przypomnij|zaplanuj|umow|prosze|now[aeiy]|nowego|klient|lead|karte|baz[ey])/,
  /^(?:pan|pan[ai]|pania|jej|jego|jest|pod|tel|telefon.*|numer.*|komork.*)$/,
  /^(?:neue?[mnrs]?|kund(?:e|en|in)|bitte|lege?|anlegen|hinzufugen|erinner.*|frau|herrn?|ihre?|seine?|ist|die|der|den)$/,
  /^(?:handy.*|mobil.*|(?:ruf)?nummer|new|client|add|create|save|please|remind|his|her|phone|mobile|number)$/,
]

/** Whether even one word tells more of a new client than his name and what is `known` of him. */
export function tellsMore(words: string, name: string, known: string): boolean {
  const kept = stemsOf(known)
  const said = foldForMatch(withoutTerms(words).replaceAll('ß', 'ss')).split(' ')
  return said.some((word) => {
    if (word.length < 3 || cardWords.some((pattern) => pattern.test(word))) return /\d/.test(word)
    return !kept.some((stem) => word.startsWith(stem)) && !nameTokens(name).some((token) => isNameHeard(token, word))
  })
}

/** "W maju" alone bears out no wedding. */
export function isTermOnly(words: string): boolean {
  return !/\p{L}{3}/u.test(withoutTerms(words))
}

/** No "piątej", which is an hour, and no Marcin. */
const weekdays =
  /(?<!\p{L})(?:niedziel|poniedzia[lł]|wtor[ek]|[sś]rod(?:a|ą|e|ę|y|zie)(?!\p{L})|czwart(?:ek|k)|pi[aą]t(?:ek|k)|sobot)/giu
const months =
  /(?<!\p{L})(?:stycz(?:e[nń]|ni)|lut(?:y|ego|ym)(?!\p{L})|mar(?:zec|c(?:a|u|em))(?!\p{L})|kwie(?:cie|tni)|maj(?:a|u|em)?(?!\p{L})|czerw(?:iec|c)|lip(?:iec|c(?:a|u|em))(?!\p{L})|sierp(?:ie|ni)|wrze[sś](?:ie|ni)|pa[zź]dziernik|listopad|grud(?:zie|ni))/giu

/** Whether a figure, weekday or month is gone, and another stands there: "9 marca" has become "9 maja". */
export function changesFacts(edited: string, note: string): boolean {
  return [figuresIn, namesIn(weekdays), namesIn(months), ownNamesIn('weekday'), ownNamesIn('month')].some((factsIn) => {
    const [said, now] = [factsIn(note), factsIn(edited)]
    return said.some((fact) => !now.includes(fact)) && now.some((fact) => !said.includes(fact))
  })
}

/** "1 200" and "1.200" are 1200, and "09" is 9. */
function figuresIn(text: string): string[] {
  return (joinThousands(text).match(/\d+/g) ?? []).map((figure) => figure.replace(/^0+(?=\d)/, ''))
}

/** Three letters tell them apart in every case form. */
function namesIn(names: RegExp) {
  return (text: string) => (text.match(names) ?? []).map((name) => foldAccents(name).slice(0, 3))
}

const longName = { weekday: dateFormat({ weekday: 'long' }), month: dateFormat({ month: 'long' }) }

/** In the person's language, which may not be Polish. An Austrian's "Jänner" is January too. */
function ownNamesIn(unit: 'weekday' | 'month') {
  // Every month, and every weekday among them.
  const days = Array.from({ length: 12 }, (_, place) => new Date(2026, 0, 1 + place * 31))
  const locales = intlLocale() === 'de' ? ['de', 'de-AT'] : [intlLocale()]
  const names = locales.flatMap((locale) => days.map((day) => longName[unit](locale).format(day).toLowerCase()))
  return (text: string) =>
    (text.toLowerCase().match(/\p{L}+/gu) ?? [])
      .filter((word) => names.includes(word))
      .map((word) => String(names.indexOf(word) % days.length))
}

/** Enough of each word to know it in another case. */
function stemsOf(text: string): string[] {
  const words = foldForMatch(text).split(' ')
  return words.filter((word) => word.length > 2).map((word) => word.slice(0, 4))
}

/** Whether the words name this day's weekday or month, in any case form. */
export function namesPart(words: string, day: Date, unit: 'weekday' | 'month'): boolean {
  const names = ['pl-PL', intlLocale()].map((locale) => longName[unit](locale).format(day)).join(' ')
  return [namesIn(unit === 'month' ? months : weekdays), ownNamesIn(unit)].some((factsIn) =>
    factsIn(words).some((name) => factsIn(names).includes(name)),
  )
}

/** The amount as it was said, or null: "1 200" and "1.200" are 1200, and a model may have left out the grosze. */
export function amountIn(note: string, amount: number): number | null {
  const texts = [note, joinThousands(note)]
  const said = texts.flatMap((text) => [...text.matchAll(/\d+(?:[.,]\d+)*/g)].map(([figure]) => readMoney(figure)))
  return said.find((figure) => figure === amount) ?? said.find((figure) => Math.floor(figure ?? 0) === amount) ?? null
}

/**
 * "180 zł" is no 1800; but "2 tysiące" are 2000, and a model may have reckoned a month's premium from the year's.
 */
export function amountAsSaid(words: string, amount: number): number {
  const [said] = [amount, amount / 10, amount * 10].flatMap((figure) => amountIn(words, figure) ?? [])
  return said ?? amount
}

const streetWords = /(?<!\p{L})(?:ul|al|os|pl|ulica|aleja|osiedle|plac|m|lok)\.?(?!\p{L})/giu

/** Of an address, the parts that were said, words and figures alike. A model adds a town of its own, or a shop's address. */
export function addressIn(note: string, address: string): string {
  const figuresOf = (text: string) => [...text.matchAll(/\d+/g)].map(([figure]) => figure)
  const isSaid = (part: string) => {
    const name = part.replace(streetWords, ' ').replace(/\d/g, ' ')
    const hasFigures = figuresOf(part).every((figure) => figuresOf(note).includes(figure))
    return hasFigures && (nameTokens(name).length === 0 || isNameHeard(name, note))
  }
  const said = address
    .split(',')
    .map((part) => part.trim())
    .filter(isSaid)
    .join(', ')
  return /\d/.test(said) ? said : ''
}

function joinThousands(text: string): string {
  return text.replace(/(?<=\d)[\s.](?=\d{3}(?!\d))/g, '')
}
