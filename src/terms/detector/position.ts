import type { KodSwiadczenia } from '@/core/terms/benefitCodes'
import { przytnij } from '@/core/texts/textTools'
import type { StanSwiadczenia, Uwaga } from '../detectorWording'
import { linkDoStronyOwu } from '../reportingRules'
import type { Kwota } from './amounts'

export interface CytatOwu {
  cytat: string
  strona: number | null
  /** Empty when the address of the terms is not known. */
  link: string
}

/** How the amount came about. */
export type WzorSwiadczenia =
  | { dni: number; stawkaMin: number | null; stawkaMax: number | null }
  | { procent: number; suma: number }

export interface WierszSwiadczenia {
  nazwa: string
  procent: number | null
  procentOd: number | null
  procentDo: number | null
  kwota: Kwota
  cytat: CytatOwu | null
}

/** One benefit found on one policy. */
export interface PozycjaSwiadczenia {
  kod: KodSwiadczenia
  stan: StanSwiadczenia
  kwota: Kwota
  wzor: WzorSwiadczenia | null
  uwagi: readonly Uwaga[]
  cytaty: readonly CytatOwu[]
  /** The rows of the terms' tables that fit the description. */
  tabela: readonly WierszSwiadczenia[]
  /** The rider from which it comes. */
  zrodlo?: string
  /** Only riders and options pay it. */
  tylkoDodatek?: boolean
  /** Another position stands for the same money, so the total has it already. */
  juzPoliczone?: boolean
}

const unpaidStates: readonly StanSwiadczenia[] = ['wylaczone', 'karencja', 'ponizej_progu', 'niewykupione']

/** Whether the client may get it at all. */
export function czyMozliwe({ stan }: Pick<PozycjaSwiadczenia, 'stan'>): boolean {
  return !unpaidStates.includes(stan)
}

const longestQuote = 300

export function cytatOwu(entry: { cytat?: string; strona?: number | null }, owuUrl: string): CytatOwu | null {
  if (!entry.cytat && !entry.strona) return null
  const strona = entry.strona || null
  return { cytat: przytnij(entry.cytat, longestQuote), strona, link: linkDoStronyOwu(owuUrl, strona) }
}

/** Of equal items the first stays. */
export function bezPowtorzen<Item>(items: readonly Item[], keyOf: (item: Item) => string): Item[] {
  return items.filter((item, index) => items.findIndex((other) => keyOf(other) === keyOf(item)) === index)
}
