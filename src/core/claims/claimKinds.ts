// What the kinds of claim have in common and what tells them apart. Their texts are in `claimWording`.
import type { ClaimDeadlineKind, ClaimKindId, ClaimStatus } from '../records/claim'

/** Decides how a claim is worded and which documents it can have. */
export type GrupaSzkody = 'majatek' | 'zdrowie' | 'zgon' | 'rodzina'

export type StepId =
  | 'administracja'
  | 'aktUrodzenia'
  | 'assistance'
  | 'centrumAlarmowe'
  | 'dniSzpital'
  | 'dokumentacjaMedyczna'
  | 'ksiegowosc'
  | 'leczenie'
  | 'nieWyrzucac'
  | 'ograniczSzkode'
  | 'oswiadczenie'
  | 'policja'
  | 'przewoznik'
  | 'rachunki'
  | 'rolne'
  | 'sasiad'
  | 'swiadkowie'
  | 'uposazeni'
  | 'uszczerbek'
  | 'wszystkiePolisy'
  | 'zdjecia'
  | 'zglosSwiadczenie'
  | 'zglosTU'
  | 'zglosZgon'
  | 'zgodaRodo'

export type DocumentKindId =
  | 'zdjecia'
  | 'faktury'
  | 'kosztorys'
  | 'policja'
  | 'oswiadczenie'
  | 'dowodRej'
  | 'protokolAdm'
  | 'wlasnosc'
  | 'kartaInf'
  | 'wypis'
  | 'wyniki'
  | 'rachunkiLeczenie'
  | 'aktZgonu'
  | 'kartaZgonu'
  | 'dokUposazonego'
  | 'potwierdzeniePrzewoznika'
  | 'ksiegowe'
  | 'decyzjaTU'
  | 'korespondencja'
  | 'aktUrodzenia'
  | 'inne'

export interface RodzajSzkody {
  id: ClaimKindId
  grupa: GrupaSzkody
  /** Its details tell of somebody's health: only the agent sees them, and only with the client's consent. */
  osobowa: boolean
  /** The guide for the first hour. What the terms demand comes after its first step. */
  kroki: readonly StepId[]
  /** What the insurer will ask for. */
  dokumenty: readonly DocumentKindId[]
}

function kind(id: ClaimKindId, grupa: GrupaSzkody, kroki: StepId[], dokumenty: DocumentKindId[]): RodzajSzkody {
  return { id, grupa, osobowa: grupa !== 'majatek', kroki, dokumenty }
}

const otherClaim = kind(
  'inne',
  'majatek',
  ['ograniczSzkode', 'zdjecia', 'policja', 'zglosTU', 'nieWyrzucac', 'rachunki'],
  ['zdjecia', 'faktury'],
)

/** In the order in which they are offered. */
export const rodzajeSzkod: readonly RodzajSzkody[] = [
  kind(
    'komunikacja',
    'majatek',
    ['zdjecia', 'oswiadczenie', 'policja', 'swiadkowie', 'assistance', 'zglosTU', 'rachunki'],
    ['zdjecia', 'oswiadczenie', 'dowodRej', 'faktury'],
  ),
  kind(
    'mieszkanie_dom',
    'majatek',
    ['ograniczSzkode', 'zdjecia', 'sasiad', 'administracja', 'policja', 'zglosTU', 'nieWyrzucac', 'rachunki'],
    ['zdjecia', 'protokolAdm', 'wlasnosc', 'faktury'],
  ),
  kind(
    'nnw',
    'zdrowie',
    ['zgodaRodo', 'dokumentacjaMedyczna', 'policja', 'wszystkiePolisy', 'zglosSwiadczenie', 'leczenie', 'uszczerbek'],
    ['kartaInf', 'wyniki', 'rachunkiLeczenie'],
  ),
  kind(
    'zdrowie_szpital',
    'zdrowie',
    ['zgodaRodo', 'dniSzpital', 'dokumentacjaMedyczna', 'wszystkiePolisy', 'zglosSwiadczenie'],
    ['wypis', 'wyniki'],
  ),
  kind(
    'powazne_zachorowanie',
    'zdrowie',
    ['zgodaRodo', 'dokumentacjaMedyczna', 'wszystkiePolisy', 'zglosSwiadczenie'],
    ['kartaInf', 'wyniki'],
  ),
  kind(
    'zgon',
    'zgon',
    ['uposazeni', 'wszystkiePolisy', 'zgodaRodo', 'zglosZgon'],
    ['aktZgonu', 'kartaZgonu', 'dokUposazonego'],
  ),
  kind('zycie_zdarzenie', 'rodzina', ['aktUrodzenia', 'wszystkiePolisy', 'zglosSwiadczenie'], ['aktUrodzenia']),
  kind(
    'podroz',
    'majatek',
    ['przewoznik', 'zdjecia', 'policja', 'zglosTU', 'rachunki'],
    ['potwierdzeniePrzewoznika', 'wlasnosc', 'faktury'],
  ),
  kind(
    'leczenie_za_granica',
    'zdrowie',
    ['centrumAlarmowe', 'zgodaRodo', 'dokumentacjaMedyczna', 'zglosSwiadczenie', 'leczenie'],
    ['kartaInf', 'rachunkiLeczenie'],
  ),
  kind(
    'oc_prywatne',
    'majatek',
    ['ograniczSzkode', 'zdjecia', 'swiadkowie', 'zglosTU', 'nieWyrzucac', 'rachunki'],
    ['zdjecia', 'kosztorys'],
  ),
  kind(
    'firma',
    'majatek',
    ['ograniczSzkode', 'zdjecia', 'policja', 'zglosTU', 'nieWyrzucac', 'ksiegowosc', 'rachunki'],
    ['zdjecia', 'wlasnosc', 'ksiegowe', 'faktury'],
  ),
  kind('rolne', 'majatek', ['rolne', 'zdjecia', 'zglosTU', 'nieWyrzucac', 'rachunki'], ['zdjecia', 'wlasnosc']),
  otherClaim,
]

/** The kind with that id; what is unknown counts as another claim. */
export function rodzajSzkody(id: string | null | undefined): RodzajSzkody {
  return rodzajeSzkod.find((known) => known.id === id) ?? otherClaim
}

export function czyOsobowa(id: string | null | undefined): boolean {
  return rodzajSzkody(id).osobowa
}

export function grupaRodzaju(id: string | null | undefined): GrupaSzkody {
  return rodzajSzkody(id).grupa
}

const documentsOfGroups: Record<GrupaSzkody, readonly DocumentKindId[]> = {
  majatek: [
    'zdjecia',
    'faktury',
    'kosztorys',
    'policja',
    'oswiadczenie',
    'dowodRej',
    'protokolAdm',
    'wlasnosc',
    'ksiegowe',
    'potwierdzeniePrzewoznika',
    'decyzjaTU',
    'korespondencja',
    'inne',
  ],
  zdrowie: ['kartaInf', 'wypis', 'wyniki', 'rachunkiLeczenie', 'policja', 'decyzjaTU', 'korespondencja', 'inne'],
  zgon: ['aktZgonu', 'kartaZgonu', 'dokUposazonego', 'policja', 'decyzjaTU', 'korespondencja', 'inne'],
  rodzina: ['aktUrodzenia', 'decyzjaTU', 'korespondencja', 'inne'],
}

/** The document kinds that a claim of this kind can have, medical ones among them. */
export function dokumentyRodzaju(id: string | null | undefined): readonly DocumentKindId[] {
  return documentsOfGroups[grupaRodzaju(id)]
}

/** Files of these kinds pass only through the server, which gives them to the claim's agent alone. */
export const rodzajeMedyczne = [
  'kartaInf',
  'wypis',
  'wyniki',
  'rachunkiLeczenie',
  'kartaZgonu',
] as const satisfies readonly DocumentKindId[]

export function isMedicalDocumentKind(kind: string): boolean {
  return rodzajeMedyczne.some((medical) => medical === kind)
}

export function isClosed({ status, deleted }: { status: ClaimStatus; deleted?: boolean }): boolean {
  return status === 'zamknieta' || deleted === true
}

/** How long a closed personal claim is kept. */
export const lataPrzechowaniaDanych = 6

export const claimDeadlineKinds: readonly ClaimDeadlineKind[] = [
  'zgloszenie_tu',
  'informacja_tu',
  'wyplata_30',
  'wyplata_po_wyjasnieniu',
  'bezsporna_30',
  'oc_90',
  'reklamacja_30',
  'przedawnienie',
]
