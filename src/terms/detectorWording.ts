// The keys of the texts that name what the benefit detector finds.
import type { KodSwiadczenia } from '@/core/terms/benefitCodes'
import type { TextValues } from '@/core/texts/text'

/** What is known of one benefit. */
export type StanSwiadczenia =
  | 'nalezne'
  | 'jesli_wykupiona'
  | 'do_sprawdzenia'
  | 'karencja'
  | 'ponizej_progu'
  | 'wylaczone'
  | 'niewykupione'
  | 'z_polisy'

/**
 * The record covers the whole union, so a new state does not compile until it has a text key here.
 * Whether a state can pay is decided elsewhere: `czyMozliwe` rejects `karencja`, `ponizej_progu`,
 * `wylaczone` and `niewykupione` by a list of its own, and a state added here counts as possible
 * until it is added there too.
 */
export const stanySwiadczen: Readonly<Record<StanSwiadczenia, string>> = {
  nalezne: 'szkody.wykrywacz.stan.nalezne',
  jesli_wykupiona: 'szkody.wykrywacz.stan.jesliWykupiona',
  do_sprawdzenia: 'szkody.wykrywacz.stan.doSprawdzenia',
  karencja: 'szkody.wykrywacz.stan.karencja',
  ponizej_progu: 'szkody.wykrywacz.stan.ponizejProgu',
  wylaczone: 'szkody.wykrywacz.stan.wylaczone',
  niewykupione: 'szkody.wykrywacz.stan.niewykupione',
  z_polisy: 'szkody.wykrywacz.stan.zPolisy',
}

/** What came of looking at one policy. */
export type StanPolisyWykrywacza =
  | 'ok'
  | 'do_sprawdzenia'
  | 'niezweryfikowane'
  | 'brak_produktu'
  | 'nie_obejmuje'
  | 'inna_osoba'
  | 'nieaktywna'

/** In the order in which the policies are shown. */
export const stanyPolisyWykrywacza: Readonly<Record<StanPolisyWykrywacza, string>> = {
  ok: 'szkody.wykrywacz.polisa.ok',
  do_sprawdzenia: 'szkody.wykrywacz.stan.doSprawdzenia',
  niezweryfikowane: 'szkody.wykrywacz.polisa.niezweryfikowane',
  brak_produktu: 'szkody.wykrywacz.polisa.brakProduktu',
  nie_obejmuje: 'szkody.wykrywacz.polisa.nieObejmuje',
  inna_osoba: 'szkody.wykrywacz.polisa.innaOsoba',
  nieaktywna: 'szkody.wykrywacz.polisa.nieaktywna',
}

/**
 * This object is the source of the note names, not a table checked against a union:
 * `UwagaWykrywacza` is taken from its keys. A note is therefore added by one entry here, while
 * renaming or removing a key breaks the compilation of code that still uses the old name.
 */
export const uwagiWykrywacza = {
  wariant: 'szkody.wykrywacz.u.wariant',
  bezSumy: 'szkody.wykrywacz.u.bezSumy',
  bezDni: 'szkody.wykrywacz.u.bezDni',
  bezProcentu: 'szkody.wykrywacz.u.bezProcentu',
  limit: 'szkody.wykrywacz.u.limit',
  limitDni: 'szkody.wykrywacz.u.limitDni',
  poWypadku: 'szkody.wykrywacz.u.poWypadku',
  oiom: 'szkody.wykrywacz.u.oiom',
  tabelaBrak: 'szkody.wykrywacz.u.tabelaBrak',
  rodzina: 'szkody.wykrywacz.u.rodzina',
  osierocenie: 'szkody.wykrywacz.u.osierocenie',
  karencja: 'szkody.wykrywacz.u.karencja',
  karencjaChoroby: 'szkody.wykrywacz.u.karencjaChoroby',
  inneWydanie: 'szkody.wykrywacz.u.inneWydanie',
  inneWydanieBezDnia: 'szkody.wykrywacz.u.inneWydanieBezDnia',
  opcja: 'szkody.wykrywacz.u.opcja',
  niewykupione: 'szkody.wykrywacz.u.niewykupione',
  zPolisy: 'szkody.wykrywacz.u.zPolisy',
  zPolisyProcent: 'szkody.wykrywacz.u.zPolisyProcent',
  uszczerbekRazem: 'szkody.wykrywacz.u.uszczerbekRazem',
} as const

/**
 * Being derived, it cannot name a note that has no text key.
 */
export type UwagaWykrywacza = keyof typeof uwagiWykrywacza

/**
 * A note travels as a name with its values and not as finished text, so whoever shows it has to
 * look the name up in `uwagiWykrywacza` first.
 */
export interface Uwaga {
  /**
   * The short name, such as `limit`, and not the text key `szkody.wykrywacz.u.limit`.
   */
  uwaga: UwagaWykrywacza
  /**
   * Left out when the note has nothing to fill in. The type is the same for every note, so the
   * compiler does not notice values that belong to another one.
   */
  zmienne?: TextValues
}

/** The terms that were read hold since that day, and the policy has others. */
export function uwagaInnegoWydania(dataOd: string): Uwaga {
  // An empty string is falsy and picks the note without a day, which carries no values. Any other
  // string is passed on as `data` just as it came, with no check or formatting here.
  return dataOd ? { uwaga: 'inneWydanie', zmienne: { data: dataOd } } : { uwaga: 'inneWydanieBezDnia' }
}

/** Under every total. */
export const szacunekWykrywacza = 'szkody.wykrywacz.szacunek'

/**
 * Every benefit code must have an entry, so a code added to `KodSwiadczenia` fails to compile
 * until it is named here. The table stays private because its type admits known codes only; other
 * files ask `etykietaSwiadczenia`, which takes any string.
 */
const benefitLabels: Readonly<Record<KodSwiadczenia, string>> = {
  pobytWSzpitaluChoroba: 'szkody.wykrywacz.kod.pobytWSzpitaluChoroba',
  pobytWSzpitaluNw: 'szkody.wykrywacz.kod.pobytWSzpitaluNw',
  szpitalOIOM: 'szkody.wykrywacz.kod.szpitalOIOM',
  operacje: 'szkody.wykrywacz.kod.operacje',
  zlamaniaOparzenia: 'szkody.wykrywacz.kod.zlamaniaOparzenia',
  trwalyUszczerbekNw: 'szkody.wykrywacz.kod.trwalyUszczerbekNw',
  trwaleInwalidztwo: 'szkody.wykrywacz.kod.trwaleInwalidztwo',
  niezdolnoscDoPracyTrwala: 'szkody.wykrywacz.kod.niezdolnoscDoPracyTrwala',
  niezdolnoscDoPracyCzasowa: 'szkody.wykrywacz.kod.niezdolnoscDoPracyCzasowa',
  niezdolnoscSamodzielnejEgzystencji: 'szkody.wykrywacz.kod.niezdolnoscSamodzielnejEgzystencji',
  zwolnienieZeSkladek: 'szkody.wykrywacz.kod.zwolnienieZeSkladek',
  urodzenieDziecka: 'szkody.wykrywacz.kod.urodzenieDziecka',
  powazneZachorowanie: 'szkody.wykrywacz.kod.powazneZachorowanie',
  nowotworZlosliwy: 'szkody.wykrywacz.kod.nowotworZlosliwy',
  nowotworWczesneStadium: 'szkody.wykrywacz.kod.nowotworWczesneStadium',
  nowotworNawrot: 'szkody.wykrywacz.kod.nowotworNawrot',
  terapieOnkologiczne: 'szkody.wykrywacz.kod.terapieOnkologiczne',
  nowotworDziecka: 'szkody.wykrywacz.kod.nowotworDziecka',
  nowotworMalzonka: 'szkody.wykrywacz.kod.nowotworMalzonka',
  zawalSerca: 'szkody.wykrywacz.kod.zawalSerca',
  chorobyKardiologiczne: 'szkody.wykrywacz.kod.chorobyKardiologiczne',
  udarMozgu: 'szkody.wykrywacz.kod.udarMozgu',
  smierc: 'szkody.wykrywacz.kod.smierc',
  smiercNw: 'szkody.wykrywacz.kod.smiercNw',
  smiercWypadekKomunikacyjny: 'szkody.wykrywacz.kod.smiercWypadekKomunikacyjny',
  smiercZawalUdar: 'szkody.wykrywacz.kod.smiercZawalUdar',
  smiercMalzonka: 'szkody.wykrywacz.kod.smiercMalzonka',
  smiercRodzica: 'szkody.wykrywacz.kod.smiercRodzica',
  smiercDziecka: 'szkody.wykrywacz.kod.smiercDziecka',
  osierocenieDziecka: 'szkody.wykrywacz.kod.osierocenieDziecka',
  drugaOpiniaMedyczna: 'szkody.wykrywacz.kod.drugaOpiniaMedyczna',
}

/** A code that terms use and we have no name for is its own label. */
export function etykietaSwiadczenia(code: string): string {
  // The cast allows a lookup by any string and makes a missing entry show in the type as
  // undefined, which the fallback then handles. `smierc` gives `szkody.wykrywacz.kod.smierc`,
  // while an unlisted code such as `abc` comes back as `abc`. The caller thus gets either a text
  // key or a bare code.
  return (benefitLabels as Partial<Record<string, string>>)[code] ?? code
}
