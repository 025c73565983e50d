// One way to write names, by which they are compared.
import { inLatinLetters } from '../texts/latinLetters'

const dots = '\u0308'
const written: Record<string, string> = { ß: 'ss', ł: 'l', ı: 'i', ø: 'o', đ: 'd', æ: 'ae', œ: 'oe' }

/** In small Latin letters without accents. Only an umlaut keeps its dots, behind the letter: it has two spellings. */
export function foldName(name?: unknown): string {
  const text = String(name ?? '').toLowerCase()
  if (!/[^ -~]/.test(text)) return text
  return inLatinLetters(text)
    .normalize('NFD')
    .replace(/(?<![aou])\u0308|[\u0300-\u0307\u0309-\u036f]/g, '')
    .replace(/[ßłıøđæœ]/g, (letter) => written[letter])
}

/** "Müller" is "Mueller" and "Muller" elsewhere, but Michael is no Michał. */
export function spellingsOf(folded: string): string[] {
  return folded.includes(dots) ? ['e', ''].map((vowel) => folded.replaceAll(dots, vowel)) : [folded]
}

/** A test of two names that holds for any of their spellings. */
export function inAnySpelling(isSo: (one: string, other: string) => boolean): typeof isSo {
  return (one, other) =>
    one.includes(dots) || other.includes(dots)
      ? spellingsOf(one).some((spelling) => spellingsOf(other).some((another) => isSo(spelling, another)))
      : isSo(one, other)
}

export const isSameWord = inAnySpelling((one, other) => one === other)
