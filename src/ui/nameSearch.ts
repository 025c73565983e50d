// Finds people and things by words that are remembered in part, typed without accents or dictated.
import { foldAccents } from '../core/texts/foldText'
import { latinSpellings, withPlainApostrophes } from '../core/texts/latinLetters'
import { phoneDigits, searchedPhoneDigits } from '../core/contact/phoneNumbers'

/** What a search box looks through. Keep it for a record that is searched again at every key. */
export interface Searched {
  text: string
  digits: string
}

/** In capitals "Größmann" is "GRÖSSMANN". Whoever has no Greek keyboard finds "Ηλίας" as "Ilias". In each spelling. */
function foldSearched(text: string): string[] {
  const spellings = new Set(latinSpellings(withPlainApostrophes(text)))
  return [...spellings].map((one) => foldAccents(one).replaceAll("'", '').replaceAll('ß', 'ss'))
}

/** `numbers` are those that people copy or say in their own way: of phones, policies, claims. */
export function searched(texts: readonly unknown[], numbers: readonly unknown[] = []): Searched {
  return {
    text: foldSearched(texts.filter(Boolean).join('\n')).join('\n'),
    digits: numbers.map((number) => phoneDigits(String(number ?? ''))).join('\n'),
  }
}

const fewestDigits = 3

/** What every search box asks: each typed word, in any order and without accents, or the digits of a number. */
export function searchTest(typed: string): (record: Searched) => boolean {
  const spellings = foldSearched(typed).map((one) => one.split(/[\s,;/-]+/).filter(Boolean))
  const digits = /\p{L}/u.test(typed) ? '' : searchedPhoneDigits(typed)
  return (record) =>
    spellings.some((words) => words.every((word) => record.text.includes(word))) ||
    (digits.length >= fewestDigits && record.digits.includes(digits))
}

/** So many letters are compared: Polish declines the ends of words. */
const comparedLetters = 5
const shortestToken = 3
const leastShareOfDictated = 0.5

/** They stand in the names of so many products that they tell none apart. */
const genericWords = ['umowa', 'dodatkowa', 'ubezpieczenie', 'ubezpieczenia', 'wypadek', 'przypadek']

/** "+" belongs to a word, because some products differ in it alone. */
function nameWords(name: unknown): string[] {
  return foldAccents(name)
    .split(/[^a-z0-9+]+/)
    .filter(Boolean)
}

export function tokenyNazwy(name: unknown): string[] {
  return nameWords(name).filter((word) => word.length >= shortestToken && !genericWords.includes(word))
}

/** How many of the tokens begin like one of the words. */
export function countSharedTokens(tokens: readonly string[], words: readonly string[]): number {
  return tokens.filter((token) => words.some((word) => word.startsWith(token.slice(0, comparedLetters)))).length
}

interface Named {
  label: string
  hint?: string
  /** Other names and numbers under which it is found. */
  search?: string
  /** Groups stand in the order in which they fit. */
  group?: string
}

/** The options that the typed text finds: first those that begin with it, then those that have it in their name. */
export function filtrujOpcje<Option extends Named>(options: readonly Option[], typed: string): Option[] {
  const start = foldAccents(typed).trim()
  if (!start) return [...options]
  const isFound = searchTest(typed)
  const words = start.split(/\s+/)
  const [beginning, whole, partly, others]: Option[][] = [[], [], [], []]
  for (const option of options) {
    const { label, hint, search, group } = option
    if (!isFound(searched([label, hint, search], [search]))) continue
    const name = foldAccents(label)
    // "Lisowski" begins like "Lis", which also stands in the "Polisa sprzedana" below many a name.
    if (name.startsWith(start)) beginning.push(option)
    else if (group) others.push(option)
    else if (name.split(' ').includes(start)) whole.push(option)
    else (words.every((word) => name.includes(word)) ? partly : others).push(option)
  }
  return [...beginning, ...whole, ...partly, ...others]
}

/** The option that was meant by a dictated name, or null when none is close enough. */
export function dopasujOpcjeDoTekstu<Option extends Named>(options: readonly Option[], spoken: string): Option | null {
  const tokens = [...tokenyNazwy(spoken), ...nameWords(spoken).filter((word) => word.length === 2)]
  const best = bestOf(options, ({ label }) => countSharedTokens(tokens, nameWords(label)) / tokens.length)
  return best && best.score >= leastShareOfDictated ? best.item : null
}

/** The first of those with the highest score. */
export function bestOf<Item>(items: readonly Item[], scoreOf: (item: Item) => number) {
  let best: { item: Item; score: number } | null = null
  for (const item of items) {
    const score = scoreOf(item)
    if (score > (best?.score ?? 0)) best = { item, score }
  }
  return best
}
