// Amounts in złoty that the terms leave between two ends, and the variants on which they depend.
import { foldForMatch } from '@/core/texts/foldText'
import { zaokraglij2 } from '@/core/amounts/formatAmounts'
import type { PoleOwu, WpisPolaOwu } from '@/core/records/terms'
import { wpisyPolaOwu } from '../reportingRules'

/** Null where an amount cannot be reckoned. */
export interface Kwota {
  min: number | null
  max: number | null
}

export const bezKwoty: Kwota = { min: null, max: null }

export function dokladnie(amount: number | null): Kwota {
  return { min: zaokraglij2(amount), max: zaokraglij2(amount) }
}

export function procentSumy(percent: number, sum: number): number {
  return zaokraglij2((percent * sum) / 100)
}

export function zakresKwot(values: readonly (number | null | undefined)[]): Kwota {
  const known = values.filter((value) => typeof value === 'number' && Number.isFinite(value)) as number[]
  if (known.length === 0) return bezKwoty
  return { min: zaokraglij2(Math.min(...known)), max: zaokraglij2(Math.max(...known)) }
}

export function razyDni({ min, max }: Kwota, days: number): Kwota {
  return { min: min === null ? null : zaokraglij2(min * days), max: max === null ? null : zaokraglij2(max * days) }
}

function wordsOf(text: string | undefined): string[] {
  return foldForMatch(text).split(' ').filter(Boolean)
}

function holdsAll(words: readonly string[], wanted: readonly string[]): boolean {
  return wanted.length > 0 && wanted.every((word) => words.includes(word))
}

/** "Komfort" is the same variant as "Wariant Komfort". What is said of no variant holds for all. */
function pasujeWariant(entry: string | undefined, chosen: string): boolean {
  if (!entry || !chosen) return true
  const [a, b] = [wordsOf(entry), wordsOf(chosen)]
  return a.length <= b.length ? holdsAll(b, a) : holdsAll(a, b)
}

export interface Zawezone<Entry> {
  lista: readonly Entry[]
  /** Several variants are left, so that an amount may be any of theirs. */
  niepewne: boolean
}

export function zawezDoWariantu<Entry extends { wariant?: string }>(
  entries: readonly Entry[],
  variant: string,
): Zawezone<Entry> {
  const fitting = entries.filter((entry) => pasujeWariant(entry.wariant, variant))
  const lista = fitting.length > 0 ? fitting : entries
  return { lista, niepewne: new Set(lista.map(({ wariant }) => wariant ?? '')).size > 1 }
}

export function wierszeWariantu<Row extends { wariant?: string }>(rows: readonly Row[], variant: string): Row[] {
  return rows.filter((row) => pasujeWariant(row.wariant, variant))
}

/** The only variant that the policy's own texts name. */
export function wariantZPolisy(variants: readonly string[], policy: { produkt: string; zakres: string }): string {
  const words = wordsOf(`${policy.produkt} ${policy.zakres}`)
  const named = variants.filter((variant) => holdsAll(words, wordsOf(variant)))
  return named.length === 1 ? named[0] : ''
}

/** The first number that the terms give for the variant, and where they give it. */
export function liczbaZPola(pole: PoleOwu | undefined, variant: string): { liczba: number; wpis: WpisPolaOwu } | null {
  for (const wpis of zawezDoWariantu(wpisyPolaOwu(pole), variant).lista)
    if (typeof wpis.liczba === 'number') return { liczba: wpis.liczba, wpis }
  return null
}
