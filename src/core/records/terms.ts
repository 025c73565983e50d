// The library of insurers' general terms (OWU) and of legal acts.
import type { ServerTime } from '../database/documents'

/** A product and the state of its terms. Ids that begin with "_" belong to no product. */
export interface ProduktOwu {
  name: string
  company: string
  category?: 'life' | 'group'
  /** From the base of group insurance; missing counts as false. */
  grupowy?: boolean
  /** One of `segmentyOwu`. */
  segment?: string
  /** Missing reads as "w_sprzedazy". */
  status_sprzedazy?: string
  /** "reczne" on products that were made in the console. */
  pewnosc?: string
  createdAt?: ServerTime
  /** The symbol or code printed on the terms. */
  symbol?: string
  /** The PDF of the terms in force. */
  owu_url?: string
  aktualnaWersjaId?: string
  /** The new PDF waits to be fetched and indexed. */
  do_wgrania?: boolean
  parametry_stan?: 'do_weryfikacji' | 'zweryfikowane' | 'odrzucone' | null
  /** Why the parameters should be read out (again), or could not be. */
  parametry_powod?: PowodOdczytu | null
  /** When the console last asked to have them read. */
  parametry_zlecono?: ServerTime
}

export const powodyOdczytu = ['w_toku', 'brak_tekstu', 'brak_ai', 'blad', 'nowy_tekst'] as const
export type PowodOdczytu = (typeof powodyOdczytu)[number]

export interface PozycjaKatalogu {
  id: string
  name: string
  company: string
  segment: string
  grupowy: boolean
  status: string
  /** The text of the terms can be searched. */
  tresc: boolean
}

/** All products in one document, `owu_products/_katalog`. */
export interface KatalogOwu {
  produkty: PozycjaKatalogu[]
  updatedAt: ServerTime
}

/** What the monitoring found on an insurer's site. */
export interface ZmianaOwu {
  typ: 'martwy_link' | 'plik_zmieniony' | 'nowy_pdf'
  prodId: string
  company: string
  name: string
  szczegoly?: string
  url_stary?: string
  kandydaci?: string[]
  wykryto: ServerTime
  status: 'nowa' | 'zatwierdzona' | 'odrzucona'
  decyzjaAt?: ServerTime
  nowaWersjaId?: string
  url_nowy?: string
}

/** Under the id `v<number>`. Its dates are `YYYY-MM-DD` or dd.mm.yyyy. */
export interface WersjaOwu {
  owu_url: string
  ipid_url: string
  kod_owu: string
  data_od: string
  /** Empty while it is in force. */
  data_do: string
  status: 'aktualna' | 'poprzednia'
  hash: string
  zindeksowana: boolean
  zrodlo: string
  zmianaId?: string
  createdAt: ServerTime
}

/** `cytat` is always a literal quotation, and `strona` its page in the PDF. */
interface Quoted {
  cytat?: string
  strona?: number
}

export interface WpisPolaOwu extends Quoted {
  /** The variant to which it applies; empty for all. */
  wariant?: string
  wartosc?: string
  liczba?: number | null
  jednostka?: string
}

export interface PoleOwu {
  /** The terms say nothing about it. */
  brak?: boolean
  wpisy?: WpisPolaOwu[]
}

export type PolaOwu = Record<string, PoleOwu>

export interface WierszTabeliOwu extends Quoted {
  kod?: string
  nazwa?: string
  opis?: string
  procent?: number | null
  procentOd?: number | null
  procentDo?: number | null
  /** Percent of the sum insured. */
  procentSumy?: number | null
  kwota?: number | null
  karencjaDni?: number | null
  okresPrzezyciaDni?: number | null
  wariant?: string
  definicjaSkrot?: string
}

export interface ZakresOwu extends Quoted {
  /** A benefit code. */
  kod: string
  status: 'objete' | 'opcja_za_doplata' | 'umowa_dodatkowa' | 'wylaczone'
  wariant?: string
  swiadczenie?: string
  procentSumy?: number | null
  kwota?: number | null
  limit?: string | number | null
  karencjaDni?: number | null
  warunki?: string
  wylaczenia?: string
}

export interface WylaczenieOwu extends Quoted {
  kategoria?: string
  opis?: string
}

/** One area of cover. */
export interface BlokOwu {
  pola?: PolaOwu
}

export interface BlokZycieZdrowie extends BlokOwu {
  operacjeTabela?: WierszTabeliOwu[]
  powazneZachorowania?: WierszTabeliOwu[]
  zlamaniaTabela?: WierszTabeliOwu[]
  uszczerbekTabela?: WierszTabeliOwu[]
}

/** What was read out of the terms, in the form with `formatWersja` 2. */
export interface DaneParametrow {
  nazwaZDokumentu?: string
  wersjaOwu?: { kod?: string; dataOd?: string; uchwala?: string }
  warianty?: string[]
  naglowek?: { warianty?: string[] }
  uwagi?: string
  wspolne?: PolaOwu
  zycieZdrowie?: BlokZycieZdrowie
  majatek?: BlokOwu
  komunikacja?: BlokOwu
  podroz?: BlokOwu
  zakresy?: ZakresOwu[]
  wylaczenia?: WylaczenieOwu[]
}

/** Only the verification reads `dane` that are older or not verified yet. */
export interface ParametryOwu {
  formatWersja?: number | string
  dane: DaneParametrow | Record<string, unknown>
  /** Missing until a person has decided. */
  status?: 'zweryfikowane' | 'do_ponownej_ekstrakcji' | 'odrzucone'
  zweryfikowal?: string | null
  zweryfikowanoAt?: ServerTime
  /** The edition from which they were read. */
  wersjaId?: string
}

/** A PDF that was uploaded by hand. */
export interface PlikOwu {
  label: string
  url: string
  totalPages: number
  addedAt: ServerTime
  /** The texts of all its pages are stored, so that it can be indexed. */
  wczytany?: boolean
  /** How many pages hold text. Missing where they were read before words parted at a line's end were joined. */
  stronyZTekstem?: number
  /** It goes beside the terms in force, and is no edition of its own. */
  aneks?: boolean
}

export interface StronaPlikuOwu {
  pageNumber: number
  content: string
}

export type KotwicaOwu =
  | 'definitions'
  | 'exclusions'
  | 'obligations'
  | 'table'
  | 'waiting_period'
  | 'critical_illness'
  | 'benefits'

/** A piece of the terms, as the search finds it. */
export interface FragmentOwu {
  text: string
  /** `text` in the form of `normalizujTekstOwu`. */
  norm?: string
  anchors?: KotwicaOwu[]
  pageNumber: number
}

export interface AktPrawny {
  name: string
  /** Such as "KC". */
  shortCode: string
  sourceUrl: string | null
  articleCount: number
  createdAt: ServerTime
  /** `YYYY-MM-DD` */
  validAsOf?: string | null
  ingestedAt?: ServerTime
  ingestedBy?: string | null
}

/** Under the id `art-<number>`. */
export interface ArtykulAktu {
  articleLabel: string
  text: string
  norm: string
}
