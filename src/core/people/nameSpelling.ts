// One way to write names, by which they are compared.
import { inLatinLetters, latinSpellings, withPlainApostrophes } from '../texts/latinLetters'

const dots = '\u0308'
/** Stands between the two spellings of a Cyrillic word. */
const or = '\u034f'
const written: Record<string, string> = { ß: 'ss', ł: 'l', ı: 'i', ø: 'o', đ: 'd', æ: 'ae', œ: 'oe' }

/**
 * In a text with plain apostrophes, "В'ячеслав" and "O'Neill" are one word each. Elsewhere an apostrophe parts two, as in
 * "d'Anna", "Ahmet'i" and "Nowak's".
 */
export const nameWords = /(?:\p{L}|(?<=\p{Script=Cyrillic})'(?=\p{Script=Cyrillic})|(?<=(?<!\p{L})[oO])'(?=\p{L}))+/gu

/**
 * In small Latin letters without accents. What has two spellings tells both, for `spellingsOf`: an umlaut keeps its dots,
 * behind the letter, and behind a Cyrillic word stands its other spelling.
 */
export function foldName(name?: unknown): string {
  const text = withPlainApostrophes(String(name ?? '').toLowerCase())
  if (!/[^ -&(-~]/.test(text)) return text
  const joined = text.includes("'") ? text.replace(nameWords, (word) => word.replaceAll("'", '')) : text
  return inLatinLetters(withBothSpellings(joined))
    .normalize('NFD')
    .replace(/(?<![aou])\u0308|[\u0300-\u0307\u0309-\u034e\u0350-\u036f]/g, '')
    .replace(/[ßłıøđæœ]/g, (letter) => written[letter])
}

function withBothSpellings(text: string): string {
  if (!/\p{Script=Cyrillic}/u.test(text)) return text
  return text.normalize('NFC').replace(/\p{Script=Cyrillic}+/gu, (word) => [...new Set(latinSpellings(word))].join(or))
}

const hasSeveral = (folded: string) => folded.includes(dots) || folded.includes(or)

/** "Müller" is "Mueller" and "Muller" elsewhere, and "Гнатюк" "Hnatiuk" and "Gnatyuk", but Michael is no Michał. */
export function spellingsOf(folded: string): string[] {
  if (!hasSeveral(folded)) return [folded]
  const words = folded.includes(or)
    ? [/\u034f[a-z]+/g, /[a-z]+\u034f/g].map((one) => folded.replace(one, ''))
    : [folded]
  return words.flatMap((one) => (one.includes(dots) ? ['e', ''].map((vowel) => one.replaceAll(dots, vowel)) : one))
}

/** A test of two names that holds for any of their spellings. */
export function inAnySpelling(isSo: (one: string, other: string) => boolean): typeof isSo {
  return (one, other) =>
    hasSeveral(one) || hasSeveral(other)
      ? spellingsOf(one).some((spelling) => spellingsOf(other).some((another) => isSo(spelling, another)))
      : isSo(one, other)
}

export const isSameWord = inAnySpelling((one, other) => one === other)

/** Most pairs differ there, so it is asked first. */
export function mayBeginAlike(one: string, other: string): boolean {
  return one[0] === other[0] || one.includes(or) || other.includes(or)
}
