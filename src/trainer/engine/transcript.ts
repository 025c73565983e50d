// Who said what, in the order in which it was said.
import { foldHintText } from '@/core/texts/foldText'
import type { Wypowiedz } from './segmenter'

export type Rozmowca = 'agent' | 'klient'

export interface WpisRozmowy extends Wypowiedz {
  kto: Rozmowca
  tekst: string
}

const speakers = { agent: 'Agent', klient: 'Klient' }
const nearMs = 1500
const echoShare = 0.6
const fewestWords = 3

/**
 * Words of one or two letters are left out, since they turn up in almost any sentence and would
 * make strangers look alike.
 */
export function slowaPorownania(text: string): string[] {
  return foldHintText(text)
    .split(' ')
    .filter((word) => word.length > 2)
}

/** Without headphones the microphone also hears the client, and he would be written down as the agent. */
export function jestEchemKlienta(entry: WpisRozmowy, ofClient: readonly WpisRozmowy[]): boolean {
  const words = slowaPorownania(entry.tekst)
  // A short "Tak, dobrze" may well be the agent's own, so it is kept even if the client said the
  // same.
  if (words.length < fewestWords) return false
  // Near means overlapping, or less than 1.5 s apart on either side.
  const near = ofClient.filter(({ start, koniec }) => start < entry.koniec + nearMs && koniec > entry.start - nearMs)
  const heard = new Set(near.flatMap(({ tekst }) => slowaPorownania(tekst)))
  // Of five words, three must also be the client's.
  return words.filter((word) => heard.has(word)).length >= echoShare * words.length
}

export function bezEcha(entries: readonly WpisRozmowy[]): WpisRozmowy[] {
  const ofClient = entries.filter(({ kto }) => kto === 'klient')
  return entries.filter((entry) => entry.kto === 'klient' || !jestEchemKlienta(entry, ofClient))
}

/**
 * Echoes go first, then empty texts; entries with equal starts keep their given order.
 */
export function zlozTranskrypcje(entries: readonly WpisRozmowy[]): string {
  return bezEcha(entries)
    .filter(({ tekst }) => tekst)
    .toSorted((a, b) => a.start - b.start)
    .map(({ kto, tekst }) => `${speakers[kto]}: ${tekst}`)
    .join('\n')
}
