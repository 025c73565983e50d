// How the offices of a structure compare.
import { csvText } from '@/core/texts/csv'
import { kwotaZl } from '@/core/amounts/formatAmounts'
import { section, translate } from '@/core/texts/text'
import { msPerDay } from '@/core/time/days'
import { saveFile } from '@/platform/saveFile'
import { procentZaokraglony } from '../statistics'
import { kolejnoscWag, type WagaSygnalu } from '../team/managerSignals'
import { sumByPlace } from '../team/personResults'
import type { WynikiZespolu } from '../team/teamResults'

const text = section('sek.zespol')

export interface WejscieBiura {
  orgId: string
  nazwa: string
  wynik: WynikiZespolu | null
  celBiura: number | null
  blad: boolean
  /** Whether there is a goal is not known. */
  bladCelow?: boolean
}

/**
 * Plain amounts that can be added up: zsumujStrukture sums each key of this type, so a percentage
 * or an average belongs in the types that extend it.
 */
interface ComparedFigures {
  agenci: number
  /** Active in the last seven days. */
  aktywni: number
  klienci: number
  skladka: number
  polisy: number
  telefony: number
  spotkania: number
  /** Of the previous month; while the month runs, up to the same day. */
  poprzednia: number
  polisyPoprzednio: number
  prognoza: number
}

/**
 * Null means that nothing can be said: there is no goal, or the previous month gives nothing to
 * compare with.
 */
export interface PorownanieBiura extends ComparedFigures {
  cel: number | null
  procentCelu: number | null
  procentPrognozy: number | null
  zmianaProc: number | null
  trend: number[]
}

export interface WierszRankinguBiura extends PorownanieBiura {
  orgId: string
  nazwa: string
  blad: boolean
  /**
   * Tells the zeros of an office without results from the zeros of one that was read and sold
   * nothing.
   */
  wczytane: boolean
  ostatniaAktywnosc: number | null
}

export interface SumyStruktury extends PorownanieBiura {
  biura: number
}

export interface SygnalBiura {
  waga: WagaSygnalu
  typ: 'aktywnosc' | 'spadek' | 'cel'
  orgId: string
  tytul: string
  opis: string
}

/**
 * The ranking and the drop signal both take their base from here, so the percentages they show
 * agree.
 */
function previousOf({ biezacy, razem }: WynikiZespolu) {
  return biezacy ? razem.poprzedniDoDnia : razem.poprzedni
}

/**
 * A goal of 0 stays in `cel` but gets no percentages, and a previous month of 0 gives no change,
 * so nothing is divided by zero.
 */
function comparisons({ skladka, prognoza, poprzednia }: ComparedFigures, cel: number | null) {
  return {
    cel,
    procentCelu: cel ? procentZaokraglony(skladka, cel) : null,
    procentPrognozy: cel ? procentZaokraglony(prognoza, cel) : null,
    zmianaProc: poprzednia > 0 ? Math.round(((skladka - poprzednia) / poprzednia) * 100) : null,
  }
}

/**
 * Null results become zeros, so an office that failed to load can still be ranked and summed.
 * zsumujStrukture also uses this as its blank set of keys.
 */
function figuresOf(results: WynikiZespolu | null): ComparedFigures {
  const razem = results?.razem
  const previous = results && previousOf(results)
  return {
    agenci: results?.lista.length ?? 0,
    aktywni: razem?.aktywniAgenci ?? 0,
    klienci: razem?.klienci ?? 0,
    skladka: razem?.skladka ?? 0,
    polisy: razem?.polisy ?? 0,
    telefony: razem?.telefony ?? 0,
    spotkania: razem?.spotkania ?? 0,
    poprzednia: previous?.skladka ?? 0,
    polisyPoprzednio: previous?.polisy ?? 0,
    prognoza: razem?.prognoza.prognoza ?? 0,
  }
}

/**
 * Polish order puts Ł after L, so "Lublin" comes before "Łódź", and one collator serves all
 * comparisons.
 */
const inPolishOrder = new Intl.Collator('pl')

/** By premium, then by the number of policies. */
export function zbudujRankingBiur(offices: readonly WejscieBiura[]): WierszRankinguBiura[] {
  // The office's own goal goes before `celAgentow`. As `??` tests only for a missing value, an own
  // goal of 0 is kept and does not fall through to the agents' one.
  const rows = offices.map(({ orgId, nazwa, wynik, celBiura, blad }) => {
    const figures = figuresOf(wynik)
    return {
      orgId,
      nazwa: nazwa || orgId,
      blad,
      wczytane: wynik !== null,
      ...figures,
      ...comparisons(figures, celBiura ?? wynik?.razem.celAgentow ?? null),
      trend: wynik?.razem.trend ?? sumByPlace([], 12),
      ostatniaAktywnosc: wynik?.razem.ostatniaAktywnosc ?? null,
    }
  })
  // Sorts the array that map has just built, so the caller's list keeps its order. An office that
  // failed has zeros and lands by name among those without sales.
  return rows.sort(
    (one, other) =>
      other.skladka - one.skladka || other.polisy - one.polisy || inPolishOrder.compare(one.nazwa, other.nazwa),
  )
}

/**
 * Percentages are worked out anew from the sums, not averaged: offices with 100 of 100 and 0 of
 * 300 together reach 25%, not 50%.
 */
export function zsumujStrukture(rows: readonly WierszRankinguBiura[]): SumyStruktury {
  const figures = figuresOf(null)
  // figuresOf names all keys even for null, so a figure added there is summed here without a
  // further change.
  for (const key of Object.keys(figures) as (keyof ComparedFigures)[]) {
    figures[key] = rows.reduce((sum, row) => sum + row[key], 0)
  }
  // Null only when no row has a goal. Otherwise a row without one adds 0 to the goal, while its
  // premium still counts in the sum.
  const cel = rows.some((row) => row.cel !== null) ? rows.reduce((sum, row) => sum + (row.cel ?? 0), 0) : null
  const trend = sumByPlace(
    rows.map((row) => row.trend),
    12,
  )
  return { biura: rows.length, ...figures, ...comparisons(figures, cel), trend }
}

// Signals

const progSpadku = 0.3
const quietDays = 3

/** The most urgent first. */
export function wykryjSygnalyBiur({
  biura,
  teraz = Date.now(),
}: {
  biura: readonly WejscieBiura[]
  teraz?: number
}): SygnalBiura[] {
  // The sort is stable: signals of equal weight stay in the order of the offices, and within one
  // office in the order quiet, drop, goal.
  return biura
    .flatMap((office) => [...quietSignal(office, teraz), ...dropSignal(office), ...goalSignal(office)])
    .sort((one, other) => kolejnoscWag[one.waga] - kolejnoscWag[other.waga])
}

const nameOf = ({ nazwa, orgId }: WejscieBiura) => nazwa || orgId

function quietSignal(office: WejscieBiura, teraz: number): SygnalBiura[] {
  const { orgId, wynik } = office
  // Without agents or clients there is nothing to be active about, so silence is no signal.
  if (!wynik?.lista.length || wynik.razem.klienci === 0) return []
  const nazwa = nameOf(office)
  const last = wynik.razem.ostatniaAktywnosc
  const base = { typ: 'aktywnosc', orgId } as const
  // There are clients but no recorded activity, so no number of days can be named and the weight
  // stays at the middle one.
  if (last === null) {
    return [
      {
        ...base,
        waga: 'srednia',
        tytul: text('biuroBezAktywnosci', { nazwa }),
        opis: text('biuroBezAktywnosciOpis'),
      },
    ]
  }
  // Exactly three days of silence still pass; the signal begins beyond them.
  if (teraz - last <= quietDays * msPerDay) return []
  // Whole days, rounded down: 3.5 days give 3 and "srednia", while 7 full days are the first to
  // give "wysoka".
  const n = Math.floor((teraz - last) / msPerDay)
  return [
    {
      ...base,
      waga: n >= 7 ? 'wysoka' : 'srednia',
      tytul: text('biuroDniBezAktywnosci', { nazwa, n }),
      opis: text('biuroDniBezAktywnosciOpis'),
    },
  ]
}

/** The first days of a month say nothing yet. */
function dropSignal(office: WejscieBiura): SygnalBiura[] {
  const { orgId, wynik } = office
  if (!wynik?.lista.length) return []
  const { razem, biezacy } = wynik
  const before = previousOf(wynik).skladka
  // Applies only to the running month. An unknown number of elapsed days counts as 0 and so as too
  // early.
  const isTooEarly = biezacy && (razem.prognoza.minioneDni ?? 0) < 5
  // With 1000 before, the limit is 700: a premium of 700 raises nothing, 699 does. The test for
  // `before` also protects the division below from zero.
  if (isTooEarly || before <= 0 || razem.skladka >= before * (1 - progSpadku)) return []
  const values = { nazwa: nameOf(office), p: Math.round(((before - razem.skladka) / before) * 100) }
  return [
    {
      waga: 'wysoka',
      typ: 'spadek',
      orgId,
      tytul: biezacy ? text('spadekDoDnia', values) : text('spadek', values),
      opis: text('spadekOpis', { teraz: kwotaZl(razem.skladka), przedtem: kwotaZl(before) }),
    },
  ]
}

function goalSignal(office: WejscieBiura): SygnalBiura[] {
  const { orgId, wynik, celBiura, bladCelow } = office
  // Goals that could not be read prove nothing about a missing goal. A goal of 0 is not null, so
  // it counts as set.
  if (!wynik?.lista.length || bladCelow || (celBiura ?? wynik.razem.celAgentow) !== null) return []
  return [
    {
      waga: 'niska',
      typ: 'cel',
      orgId,
      tytul: text('biuroBezCelu', { nazwa: nameOf(office) }),
      opis: text('biuroBezCeluOpis'),
    },
  ]
}

// Export

function csvRow(nazwa: string, row: PorownanieBiura) {
  // The order must match the names in `strukturaDyrektor.csvKolumny`. Those are split at commas,
  // so no name there may contain one. An unknown value becomes an empty cell, while a real 0 stays
  // 0.
  return [
    nazwa,
    Math.round(row.skladka),
    row.polisy,
    row.telefony,
    row.spotkania,
    row.agenci,
    row.aktywni,
    row.cel === null ? '' : Math.round(row.cel),
    row.procentCelu ?? '',
    Math.round(row.poprzednia),
    row.zmianaProc ?? '',
  ]
}

/**
 * Builds the text without saving it, which lets a test read the lines. The sums go through the
 * same csvRow as the offices, so their columns cannot drift apart.
 */
export function rankingCsv(rows: readonly WierszRankinguBiura[], sums: SumyStruktury): string {
  return csvText([
    translate('strukturaDyrektor.csvKolumny').split(','),
    ...rows.map((row) => csvRow(row.nazwa, row)),
    csvRow(translate('strukturaDyrektor.razem'), sums),
  ])
}

export function eksportujRankingBiurCsv(
  rows: readonly WierszRankinguBiura[],
  sums: SumyStruktury,
  monthLabel: string,
): void {
  // Each run of blanks becomes one underscore: "marzec 2026" ends the name as "marzec_2026".
  const name = `struktura_ranking_biur_${monthLabel.replace(/\s+/g, '_')}.csv`
  saveFile(name, rankingCsv(rows, sums), 'text/csv;charset=utf-8')
}
