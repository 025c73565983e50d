// Turns what was spoken into the value of a field.
import { readMoney } from '../amounts/readAmounts'
import { capitalizeFirst } from '../texts/textTools'

export type TrybDyktowania = 'tekst' | 'krotkie' | 'imie' | 'telefon' | 'email' | 'liczba' | 'pesel' | 'nip' | 'kod'

const replacingDictationModes: readonly TrybDyktowania[] = ['telefon', 'email', 'liczba', 'pesel', 'nip', 'kod']

/** Fewer repeated words than this may be what the speaker meant. */
const SHORTEST_ECHO = 3

/** Extends a text without repeating what the recogniser sent twice. */
export function mergeDictatedText(previous: string | null | undefined, spoken: string, separator = ' '): string {
  const before = (previous ?? '').trim()
  const fragment = spoken.trim()
  if (!fragment) return previous ?? ''
  if (!before) return fragment
  const news = withoutEcho(before.toLowerCase(), fragment)
  return news ? before + separator + news : before
}

function withoutEcho(before: string, fragment: string): string {
  const lowerFragment = fragment.toLowerCase()
  if (before.endsWith(lowerFragment) && !isWithinWord(before, before.length - fragment.length)) return ''
  if (lowerFragment.startsWith(before) && !isWithinWord(lowerFragment, before.length))
    return fragment.slice(before.length).trim()

  const earlierWords = before.split(/\s+/)
  const words = fragment.split(/\s+/)
  for (let overlap = Math.min(earlierWords.length, words.length); overlap >= SHORTEST_ECHO; overlap--) {
    const opening = words.slice(0, overlap).join(' ').toLowerCase()
    if (earlierWords.slice(-overlap).join(' ') === opening) return words.slice(overlap).join(' ')
  }
  return fragment
}

/** "nie" is no echo of "ubezpieczenie". */
function isWithinWord(text: string, position: number): boolean {
  return /^[\p{L}\d]{2}$/u.test(text.slice(Math.max(position - 1, 0), position + 1))
}

/** A recogniser writes single digits out. "Ein" and "un" may be an article. */
const dictationNumberWords = [
  ['zero', 'null'],
  ['jeden', 'jedna', 'eins', 'one'],
  ['dwa', 'dwie', 'zwei', 'zwo', 'two'],
  ['trzy', 'drei', 'three'],
  ['cztery', 'vier', 'four'],
  ['pięć', 'piec', 'fünf', 'five'],
  ['sześć', 'szesc', 'sechs', 'six'],
  ['siedem', 'sieben', 'seven'],
  ['osiem', 'acht', 'eight'],
  ['dziewięć', 'dziewiec', 'neun', 'nine'],
]

function spokenDigitsToNumbers(text: string): string {
  return text.toLowerCase().replace(/\p{L}+/gu, (word) => {
    const digit = dictationNumberWords.findIndex((words) => words.includes(word))
    return digit < 0 ? word : String(digit)
  })
}

function spokenDigits(text: string): string {
  return spokenDigitsToNumbers(text).replace(/\D/g, '')
}

function normalizeDictatedPhone(text: string): string {
  const plus = /^(\+|plus(?!\p{L}))/iu.test(text) ? '+' : ''
  const digits = spokenDigits(text)
  const inThrees = (nine: string) => nine.replace(/(...)(...)(...)/, '$1 $2 $3')
  if (plus && /^48\d{9}$/.test(digits)) return `+48 ${inThrees(digits.slice(2))}`
  return digits.length === 9 ? inThrees(digits) : plus + digits
}

const spokenEmailSigns = Object.entries({
  '@': ['małpa', 'malpa', 'małpka', 'at', 'ät', 'klammeraffe'],
  '.': ['kropka', 'dot', 'punkt'],
  _: ['podkreślnik', 'podkreslnik', 'podłoga', 'podloga', 'unterstrich', 'underscore'],
  '-': ['myślnik', 'myslnik', 'minus', 'kreska', 'bindestrich', 'hyphen', 'dash'],
})

/** Only a word that stands alone is a sign, and no second "at": that of "jan@firma.at" is part of the address. */
function normalizeDictatedEmail(text: string): string {
  const signOf = (word: string) => spokenEmailSigns.find(([, words]) => words.includes(withoutEndMarks(word)))?.[0]
  return text
    .toLowerCase()
    .split(/\s+/)
    .reduce((address, word) => {
      const sign = signOf(word) ?? word
      return address + (sign === '@' && address.includes('@') ? word : sign)
    }, '')
    .replace(/[,;:]+$/, '')
    .replace(/\.$/, '')
}

function normalizeDictatedNumber(text: string): string {
  const number = withoutEndMarks(spokenDigitsToNumbers(text).replace(/[^\d.,]/g, ''))
  // "1.200,50": only money has marks between its thousands.
  if (/^\d{1,3}(?:[.,]\d{3})+[.,]\d+$/.test(number)) return String(readMoney(number))
  const [whole, ...fraction] = number.replace(',', '.').replaceAll(',', '').split('.')
  return fraction.length > 0 ? `${whole}.${fraction.join('')}` : whole
}

function normalizeDictatedPostcode(text: string): string {
  const digits = spokenDigits(text).slice(0, 5)
  return digits.length > 2 ? `${digits.slice(0, 2)}-${digits.slice(2)}` : digits
}

function normalizeDictatedName(text: string): string {
  return withoutEndMarks(text)
    .replace(/\s+/g, ' ')
    .replace(/[^ -]+/g, (part) => capitalizeFirst(part))
}

function withoutEndMarks(text: string): string {
  return text.replace(/[.,;:!?]+$/, '').trimEnd()
}

const normalizers: Record<TrybDyktowania, (text: string) => string> = {
  tekst: (text) => text,
  krotkie: (text) => capitalizeFirst(withoutEndMarks(text)),
  imie: normalizeDictatedName,
  telefon: normalizeDictatedPhone,
  email: normalizeDictatedEmail,
  liczba: normalizeDictatedNumber,
  pesel: (text) => spokenDigits(text).slice(0, 11),
  nip: (text) => spokenDigits(text).slice(0, 10),
  kod: normalizeDictatedPostcode,
}

/** Shapes a spoken fragment for its field. A value that is in shape already stays as it is. */
export function normalizeDictation(spoken: string, tryb: TrybDyktowania = 'tekst'): string {
  return normalizers[tryb](spoken.trim())
}

/** The field's value after a fragment was spoken into it. `max` bounds what is added, never what was typed; 0 is no limit. */
export function appendDictation(
  previous: string | null | undefined,
  spoken: string,
  tryb: TrybDyktowania = 'tekst',
  max = 0,
): string {
  const value = normalizeDictation(spoken, tryb)
  if (!value) return previous ?? ''
  const opensSentence = tryb === 'tekst' && /(^|[.!?])$/.test((previous ?? '').trim())
  const result = replacingDictationModes.includes(tryb)
    ? value
    : mergeDictatedText(previous, opensSentence ? capitalizeFirst(value) : value)
  return max > 0 ? result.slice(0, Math.max(max, previous?.length ?? 0)) : result
}

/** Adds a phrase after a blank, with no other change. */
export function appendPhrase(previous: string | null | undefined, phrase: string): string {
  return previous ? `${previous} ${phrase}` : phrase
}
