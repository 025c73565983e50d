// Takes from a model's answer only what the terms bear out.
import { rodzajeSzkod } from '@/core/claims/claimKinds'
import { normalizujTekstOwu } from '@/core/texts/foldText'
import type { PolisaKlienta } from '@/core/policies/policies'
import type { ObowiazekOwu } from '@/core/claims/caseRecord'
import type { ClaimKindId, CytatOwu, OcenaPokrycia } from '@/core/records/claim'
import { przytnij } from '@/core/texts/textTools'
import type { PolisaZFragmentami } from './promptOcenyPolis'

export interface OcenionaPolisa extends PolisaKlienta {
  ocena: OcenaPokrycia
  cytat: CytatOwu | null
  uzasadnienie: string
  /** To report the event to this insurer; 0 when the policy's terms do not say. */
  dniNaZgloszenie: number
  obowiazki: ObowiazekOwu[]
}

/**
 * Holds one entry for each policy asked about, in the order asked, whatever the model left out,
 * repeated or added.
 */
export interface OcenaPokryciaSzkody {
  /** Empty when none was recognised. */
  rodzaj: ClaimKindId | ''
  ocKomunikacyjne: boolean
  polisy: OcenionaPolisa[]
}

const longestText = 1200
const mostDuties = 5
const mostDays = 365

const shortestQuote = 15
const comparedStart = 120
const leastWords = 4
const leastShareOfWords = 0.85

/** Whether the quote stands in the texts, but for a few words that a model got wrong. */
export function cytatWiarygodny(quote: string, texts: readonly string[]): boolean {
  const wanted = normalizujTekstOwu(quote)
  if (wanted.length < shortestQuote) return false
  // Joined, so that a quote running from one passage into the next is found too.
  const text = texts.map(normalizujTekstOwu).join(' ')
  if (text.includes(wanted.slice(0, comparedStart))) return true
  // Shorter words occur in nearly any text and prove nothing. Of five or six longer words all must
  // be found, since 5 of 6 is only 0.83; of seven, one may be wrong, as 6 of 7 is 0.857.
  const words = wanted.split(' ').filter((word) => word.length >= 4)
  const found = words.filter((word) => text.includes(word))
  return words.length >= leastWords && found.length / words.length >= leastShareOfWords
}

type Said = Record<string, unknown>

function asObject(value: unknown): Said {
  return typeof value === 'object' && value !== null ? (value as Said) : {}
}

function objectsIn(value: unknown): Said[] {
  return Array.isArray(value) ? value.map(asObject) : []
}

function textIn(value: unknown, limit: number): string {
  return typeof value === 'string' ? przytnij(value, limit) : ''
}

/** Null for what is no JSON. */
export function odczytajOdpowiedz(answer: string | null): Said | null {
  try {
    // Valid JSON that is no object, such as a bare number, becomes an empty answer; null is left
    // for silence and broken JSON.
    return answer === null ? null : asObject(JSON.parse(answer))
  } catch {
    return null
  }
}

export function parsujOceneAI(answer: Said | null, policies: readonly PolisaZFragmentami[]): OcenaPokryciaSzkody {
  const { rodzaj, ocKomunikacyjne, polisy } = answer ?? {}
  const judged = objectsIn(polisy)
  return {
    rodzaj: rodzajeSzkod.find(({ id }) => id === rodzaj)?.id ?? '',
    ocKomunikacyjne: ocKomunikacyjne === true,
    polisy: policies.map((policy) => judge(policy, judged.find(({ klucz }) => klucz === policy.klucz) ?? {})),
  }
}

function judge(
  { fragmenty, dokument, inneWydanie, dniWlasnegoWydania, ...policy }: PolisaZFragmentami,
  said: Said,
): OcenionaPolisa {
  // Used where the passages cannot decide: the days then come from the policy's own edition and
  // not from the model.
  const unknown = { ...policy, cytat: null, dniNaZgloszenie: dniWlasnegoWydania, obowiazki: [] }
  const uzasadnienie = textIn(said.uzasadnienie, longestText)
  if (fragmenty.length === 0) return { ...unknown, ocena: 'brak_owu', uzasadnienie: '' }
  // Another edition neither proves the cover nor excludes it.
  if (inneWydanie) {
    const reasons = [inneWydanie, uzasadnienie].filter(Boolean).join(' ')
    return { ...unknown, ocena: 'mozliwe', uzasadnienie: przytnij(reasons, longestText) }
  }

  const texts = fragmenty.map(({ text }) => text)
  const quoteIn = (value: unknown, limit = longestText): CytatOwu | null => {
    const tekst = textIn(value, limit)
    // The page is that of the first passage that bears the quote alone. A quote proved only by the
    // passages together keeps page 0.
    const page = fragmenty.find(({ text }) => cytatWiarygodny(tekst, [text]))?.pageNumber
    return cytatWiarygodny(tekst, texts) ? { tekst, dokument, strona: Number(page) || 0 } : null
  }
  const cytat = quoteIn(said.cytat)
  // A missing or wordy value becomes NaN, which fails both comparisons below and ends as 0, as do
  // 400 and 0.4.
  const days = Math.round(Number(said.dniNaZgloszenie))
  // "nieobjete" stands without a quote, "objete" falls back to "mozliwe" without one, and so does
  // a policy that the model passed over. Duties are filtered before they are cut to five, so
  // unproved ones take no place from the others.
  return {
    ...policy,
    // Cover that no passage proves is only possible.
    ocena: said.ocena === 'nieobjete' ? 'nieobjete' : said.ocena === 'objete' && cytat ? 'objete' : 'mozliwe',
    cytat,
    uzasadnienie,
    dniNaZgloszenie: days > 0 && days <= mostDays ? days : 0,
    obowiazki: objectsIn(said.obowiazki)
      .map((duty) => ({ tekst: textIn(duty.tekst, 300), dokument, cytat: quoteIn(duty.cytat, 300) }))
      .filter(({ tekst, cytat: passage }) => tekst && passage)
      .slice(0, mostDuties),
  }
}
