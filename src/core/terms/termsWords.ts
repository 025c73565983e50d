// The words by which texts of terms and of laws are found.
import { normalizujTekstOwu } from '../texts/foldText'

/** They tell nothing about a text. */
export const spojniki: readonly string[] = (
  'oraz ktory ktora ktore jest dla czy jak gdzie kiedy jesli co gdy ile aby sie to w z na do od pod nad bez po ' +
  'przed i a o'
).split(' ')

const pomijane = new Set([...spojniki, ...'tym tej te sa byc ma nie tak tez juz lub'.split(' ')])

/** Each once, in the order in which they first stand in the text. */
export function extractKeywords(text = ''): string[] {
  const words = normalizujTekstOwu(text).split(' ')
  return [...new Set(words.filter((word) => word.length >= 3 && !pomijane.has(word)))]
}

const startLengths = [6, 7, 8]

/** The beginnings by which a long word is found in its other forms, too. */
export function wordStarts(word: string): string[] {
  return startLengths.filter((length) => word.length >= length).map((length) => word.slice(0, length))
}
