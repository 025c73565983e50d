// Whether the sources really say what is quoted from them. Endings of words may differ.
import { foldForMatch } from '../texts/foldText'
import { kwotyWTekscie } from '../amounts/readAmounts'
import { hiddenWords } from './aiText'

const wordsOf = (text: string, shortest: number) =>
  foldForMatch(text)
    .split(' ')
    .filter((word) => word.length >= shortest)

/**
 * A rough stem: up to six letters keep the first four, longer words the first five, so "polisa"
 * and "polisy" both become "poli".
 */
const rdzenSlowa = (word: string) => word.slice(0, word.length <= 6 ? 4 : 5)

function rdzenieTekstu(text: string): Set<string> {
  return new Set(wordsOf(text, 3).map(rdzenSlowa))
}

/**
 * The added blanks let a phrase match at either end of the text too, while "dom" is not found in
 * "domek".
 */
const isWholeWords = (phrase: string, text: string) => ` ${text} `.includes(` ${phrase} `)

/**
 * Goes from strict to loose: whole words, then a long phrase even inside a word, then stems.
 */
export function frazaWystepuje(phrase: unknown, text: string): boolean {
  const [wanted, source] = [foldForMatch(phrase), foldForMatch(text)]
  if (wanted.length < 3) return false
  if (isWholeWords(wanted, source) || (wanted.length >= 8 && source.includes(wanted))) return true
  const words = wordsOf(wanted, 3)
  if (words.length === 1) {
    const [word] = words
    const isSame = (other: string) =>
      other.startsWith(word) || (other.length >= 4 && rdzenSlowa(other) === rdzenSlowa(word))
    return source.split(' ').some(isSame)
  }
  const stems = rdzenieTekstu(source)
  const known = words.filter((word) => stems.has(rdzenSlowa(word)))
  // Four known words of five are enough, three of four are not. Without the length check a phrase
  // of only short words would pass, as 0 >= 0.
  return words.length > 0 && known.length >= words.length * 0.8
}

/**
 * The pattern sees the folded quote, so it has to be written for folded text.
 */
export function evidenceMatches(quote: unknown, pattern: RegExp | undefined, sources: string): boolean {
  return !!pattern && frazaWystepuje(quote, sources) && pattern.test(foldForMatch(quote))
}

/** Drops sentences whose longer words mostly do not occur in the sources, and those with words blacked out. */
export function keepSentencesFromSources(text: unknown, sources: string): { tekst: string; odrzucone: string[] } {
  const stems = rdzenieTekstu(sources)
  const isSupported = (sentence: string) => {
    // A sentence without any word of five letters passes, since nothing in it can be checked.
    const words = wordsOf(sentence, 5)
    const known = words.filter((word) => stems.has(rdzenSlowa(word)))
    return !sentence.includes(hiddenWords) && known.length >= words.length / 2
  }
  // Splits only where a blank follows the mark, so "1.5" stays whole.
  const sentences = String(text ?? '')
    .split(/(?<=[.!?;])\s+/)
    .map((sentence) => sentence.trim())
    .filter(Boolean)
  return {
    tekst: sentences.filter(isSupported).join(' '),
    odrzucone: sentences.filter((sentence) => !isSupported(sentence)),
  }
}

/**
 * Compares numbers, not spelling: "300 tys." is borne out by "300 000 zł". A value that names no
 * amount counts as confirmed.
 */
export function kwotyPotwierdzone(value: unknown, sources: string): boolean {
  const known = new Set(kwotyWTekscie(sources))
  return kwotyWTekscie(String(value ?? '')).every((amount) => known.has(amount))
}
