import type { HistoryType } from '@/core/records/lead'
import type { OsobaBiura } from '../statistics'

export interface Sprzedaz {
  skladka: number
  polisy: number
}

/** A policy that ends within thirty days. */
export interface Odnowienie {
  leadId: string
  klient: string
  koniec: number
  skladka: number
  towarzystwo: string
  /** Nobody has spoken to the client for thirty days. */
  bezKontaktu: boolean
}

export interface DzialanieOsoby {
  typ: HistoryType
  opis: string
  /** Empty where the viewer may not read the client's notes. */
  tresc: string
  ms: number
  leadId: string
  klient: string
}

/** What one person did in a month, and how his clients stand now. */
export interface WynikOsoby<P = OsobaBiura> extends Sprzedaz {
  osoba: P
  telefony: number
  spotkania: number
  spotkaniaNieodbyte: number
  emaile: number
  nowi: number
  /** The whole previous month, and the same up to this day of it. */
  poprzedni: Sprzedaz
  poprzedniDoDnia: Sprzedaz
  /** The premiums of twelve months; the last is the month's own. */
  trend: number[]
  /** Leads of ninety days that came at least so far: lead, contact, appointment, meeting, policy. */
  lejek: number[]
  klienci: number
  odnowienia: Odnowienie[]
  odnBezKontaktu: number
  czekaNaKontakt: number
  bezKontaktu30: number
  sprzedaneWszystkie: number
  ostatniaSprzedaz: number | null
  pierwszaSprzedaz: number | null
  /** The month's premium by insurer, with his name as each policy writes it. */
  towarzystwa: Map<string, { nazwy: string[]; skladka: number }>
  /** The month's premium by product. */
  produkty: Map<string, number>
  /** The newest first. */
  dzialania: DzialanieOsoby[]
  ostatniaAktywnosc: number | null
  /** Calls of four weeks: Monday to Friday, from 8:00 to 17:59. */
  godziny: number[][]
  /** Calls and meetings of this week, Monday to Friday. */
  tydzien: number[]

  prowizja: number | null
  cel: number | null
  /** Percent of the goal. */
  realizacja: number | null
  prognoza: number
  sredniaPolisa: number
  /** Policies of leads, as a fraction. */
  skutecznosc: number | null
  dniBezSprzedazy: number | null
  rekord: boolean
  wzrostMiesiecy: number
  pierwszaWMiesiacu: boolean
  podpowiedzCelu: number | null
}

const zeros = (count: number) => Array.from({ length: count }, () => 0)

export function nowyWynikOsoby<P>(osoba: P): WynikOsoby<P> {
  return {
    osoba,
    skladka: 0,
    polisy: 0,
    telefony: 0,
    spotkania: 0,
    spotkaniaNieodbyte: 0,
    emaile: 0,
    nowi: 0,
    poprzedni: { skladka: 0, polisy: 0 },
    poprzedniDoDnia: { skladka: 0, polisy: 0 },
    trend: zeros(12),
    lejek: zeros(5),
    klienci: 0,
    odnowienia: [],
    odnBezKontaktu: 0,
    czekaNaKontakt: 0,
    bezKontaktu30: 0,
    sprzedaneWszystkie: 0,
    ostatniaSprzedaz: null,
    pierwszaSprzedaz: null,
    towarzystwa: new Map(),
    produkty: new Map(),
    dzialania: [],
    ostatniaAktywnosc: null,
    godziny: Array.from({ length: 5 }, () => zeros(10)),
    tydzien: zeros(5),
    prowizja: null,
    cel: null,
    realizacja: null,
    prognoza: 0,
    sredniaPolisa: 0,
    skutecznosc: null,
    dniBezSprzedazy: null,
    rekord: false,
    wzrostMiesiecy: 0,
    pierwszaWMiesiacu: false,
    podpowiedzCelu: null,
  }
}

export function sumByPlace(lists: readonly (readonly number[])[], length: number): number[] {
  return zeros(length).map((_, place) => lists.reduce((sum, list) => sum + list[place], 0))
}

/** A goal a little above the mean of the last three months; null when nothing was sold in them. */
export function obliczPodpowiedzCelu(trend: readonly number[], isCurrentMonth = true): number | null {
  const months = isCurrentMonth ? trend.slice(8, 11) : trend.slice(9, 12)
  const mean = months.reduce((sum, premium) => sum + premium, 0) / 3
  return mean === 0 ? null : Math.max(500, Math.round((mean * 1.05) / 500) * 500)
}
