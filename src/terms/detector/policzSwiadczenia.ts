// What each of a client's policies may pay for an event.
import type { KodSwiadczenia } from '@/core/terms/benefitCodes'
import { foldAccents } from '@/core/texts/foldText'
import { zaokraglij2 } from '@/core/amounts/formatAmounts'
import { isGroupClient, type PolisaKlienta, polisyKlienta } from '@/core/policies/policies'
import type { Lead } from '@/core/records/lead'
import type { DodatekPolisy } from '@/core/records/policy'
import type { DaneParametrow } from '@/core/records/terms'
import {
  type StanPolisyWykrywacza,
  stanyPolisyWykrywacza,
  uwagaInnegoWydania,
  type UwagaWykrywacza,
} from '../detectorWording'
import { czyStawkaDzienna } from '../policyRiders'
import {
  czyInneWydanie,
  dzienWydania,
  kluczDodatku,
  type ParametryPolis,
  type ReadTerms,
  type WczytaneOwu,
} from '../policyTerms'
import { bezKwoty, dokladnie, type Kwota } from './amounts'
import { policzPozycjePolisy } from './benefitPositions'
import { czyMozliwe, type PozycjaSwiadczenia, type WzorSwiadczenia } from './position'
import { relacjaZOpisu } from './rozpoznajZdarzenie'
import { czyZdarzenieRodziny, kodyRodzinne, kodySwiadczenZdarzenia, type ZdarzenieKlienta } from './zdarzenie'

export interface Razem {
  /** What the terms promise. */
  min: number
  /** With what is only possible. */
  max: number
  /** Some amounts could not be reckoned and are missing here. */
  nieznane: boolean
}

/**
 * One policy's answer. It is filled in even when nothing is paid, so that the reason in `stan` can
 * be shown along with the policy.
 */
export interface WynikPolisyWykrywacza {
  polisa: PolisaKlienta
  produkt: WczytaneOwu['produkt']
  dane: DaneParametrow | null
  /** The terms that were read are not those of the policy. */
  inneWydanie: boolean
  stan: StanPolisyWykrywacza
  /** The state of the policy's own product, when only its riders could be reckoned. */
  glowny?: StanPolisyWykrywacza
  pozycje: PozycjaSwiadczenia[]
  warianty: string[]
  wariant: string
  suma: number | null
  razem: Razem
}

/** What the agent knows better than the policy. */
export interface OpcjePolisy {
  wariant?: string
  suma?: string
}

/**
 * Shared by the results that pay nothing, so it must not be changed in place.
 */
const noTotal: Razem = { min: 0, max: 0, nieznane: false }
/**
 * The order of the keys in `stanyPolisyWykrywacza` is the order of the results; moving a key there
 * changes the sorting here.
 */
const stateOrder = Object.keys(stanyPolisyWykrywacza)

/**
 * Gives one result for each policy, also for those that pay nothing. Results are ordered by state,
 * and within a state by the largest possible total first.
 */
export function policzSwiadczenia(
  lead: Lead,
  event: ZdarzenieKlienta,
  parameters: ParametryPolis,
  options: Partial<Record<string, OpcjePolisy>> = {},
): WynikPolisyWykrywacza[] {
  return polisyKlienta(lead)
    .map((policy) => resultOf(policy, lead, event, parameters, options[policy.klucz]))
    .sort((a, b) => stateOrder.indexOf(a.stan) - stateOrder.indexOf(b.stan) || b.razem.max - a.razem.max)
}

function resultOf(
  polisa: PolisaKlienta,
  lead: Lead,
  event: ZdarzenieKlienta,
  parameters: ParametryPolis,
  options: OpcjePolisy | undefined,
): WynikPolisyWykrywacza {
  const terms = parameters[polisa.klucz]
  // A policy with no entry under its key counts as one whose product is unknown.
  const { produkt = null, dane = null, wersjaId, stan = 'brak_produktu' } = terms ?? {}
  const inneWydanie = czyInneWydanie(polisa, { dane, wersjaId })
  // The answer that the early returns share; each adds only its state. The checks go from the
  // policy to the person and then to the terms, so the first reason found is the one given.
  const unpaid = {
    polisa,
    produkt,
    dane,
    inneWydanie,
    pozycje: [],
    warianty: [],
    wariant: '',
    suma: null,
    razem: noTotal,
  }
  if (!polisaAktywnaWDniu(polisa, event.data)) return { ...unpaid, stan: 'nieaktywna' }
  const isInsured = czyZdarzenieRodziny(event)
    ? krewnyNaPolisie(polisa, lead, event)
    : osobaNaPolisie(polisa, lead, event.osoba)
  const hasFamilyBenefit = kodySwiadczenZdarzenia(event).some((code) => kodyRodzinne.includes(code))
  // An uninsured relative ends the matter only if the event has no family benefits. Those belong
  // to the insured client, so they are reckoned even when the relative is not on the policy.
  if (!isInsured && !(czyZdarzenieRodziny(event) && hasFamilyBenefit)) return { ...unpaid, stan: 'inna_osoba' }

  // Riders are reckoned before the product's terms are asked for, since they may pay even when
  // those have not been read.
  const ofRiders = forWhom(event, isInsured, (one) => pozycjeZDodatkow(one, polisa, parameters))
  if (!dane) {
    if (ofRiders.length === 0) return { ...unpaid, stan }
    return { ...unpaid, stan: 'ok', glowny: stan, pozycje: ofRiders, razem: razemPozycji(ofRiders) }
  }

  const reckon = (one: ZdarzenieKlienta) =>
    policzPozycjePolisy(one, polisa, dane, {
      ...options,
      owuUrl: produkt?.owuUrl ?? '',
      dodatki: polisa.owu?.dodatki,
      zatwierdzone: !!polisa.owu?.zatwierdzono,
    })
  const main = forWhom(event, isInsured, (one) => reckon(one).pozycje)
  // The hint about another edition is put on the product's positions alone; those of the riders
  // have already been measured against their own terms.
  const pozycje = withRiders(zWydania(main, polisa, { dane, wersjaId }), ofRiders)
  // `reckon(event)` is spread for the variants, the chosen variant and the sum. Its `pozycje` must
  // be overwritten after it, as they have neither been split by person nor joined with the riders.
  return {
    ...unpaid,
    ...reckon(event),
    pozycje,
    stan: pozycje.length > 0 ? 'ok' : inneWydanie ? 'do_sprawdzenia' : 'nie_obejmuje',
    razem: razemPozycji(pozycje),
  }
}

/** What happens to a relative brings the family's benefits, and his own when he is insured himself. */
function forWhom(
  event: ZdarzenieKlienta,
  isInsured: boolean,
  reckon: (event: ZdarzenieKlienta) => PozycjaSwiadczenia[],
): PozycjaSwiadczenia[] {
  // For a relative the event is reckoned twice, once as his and once as if he were the insured.
  // The first pass keeps only family codes and the second only the others, so no code comes from
  // both.
  if (!czyZdarzenieRodziny(event)) return reckon(event)
  const isOfFamily = ({ kod }: PozycjaSwiadczenia) => kodyRodzinne.includes(kod)
  const own = isInsured ? reckon({ ...event, relacja: 'ubezpieczony' }) : []
  return [...reckon(event).filter(isOfFamily), ...own.filter((benefit) => !isOfFamily(benefit))]
}

/** What another edition says is no more than a hint. Whether the client has bought a rider does not depend on it. */
function zWydania(benefits: PozycjaSwiadczenia[], policy: PolisaKlienta, terms: ReadTerms): PozycjaSwiadczenia[] {
  // A refusal under another edition proves nothing either, so its zero becomes an unknown amount.
  // Where a payment is possible the amount stays as a guide.
  if (!czyInneWydanie(policy, terms)) return benefits
  const note = uwagaInnegoWydania(dzienWydania(terms.dane))
  return benefits.map((benefit) => ({
    ...benefit,
    ...(benefit.stan !== 'niewykupione' && { stan: 'do_sprawdzenia' }),
    ...(!czyMozliwe(benefit) && benefit.stan !== 'niewykupione' && { kwota: bezKwoty }),
    uwagi: [note, ...benefit.uwagi],
  }))
}

/** By its dates alone: also a policy that was given up later may owe something. */
export function polisaAktywnaWDniu(policy: PolisaKlienta, day: string): boolean {
  // Without a day of the event only the policy's present state can tell. With one, both the first
  // and the last day count as covered, and a missing end leaves that side open.
  if (!day) return policy.aktywna
  return !(policy.od && policy.od.slice(0, 10) > day) && !(policy.do && policy.do.slice(0, 10) < day)
}

function osobaNaPolisie({ osoby }: PolisaKlienta, lead: Lead, person: string): boolean {
  const fold = (name: string | undefined) => foldAccents(name).trim()
  // The client's own name stands in only where the policy lists nobody; a list without him means
  // that he is not insured.
  const insured = osoby.length > 0 ? osoby.map(({ imie }) => imie) : [lead.name]
  // Without a name given the person is taken to be insured. Accents and outer spaces are passed
  // over.
  return !fold(person) || insured.some((name) => fold(name) === fold(person))
}

/** A relative counts as insured by what he is to the client, or as the person whom the agent has chosen. */
function krewnyNaPolisie({ osoby }: PolisaKlienta, lead: Lead, { relacja, osoba }: ZdarzenieKlienta): boolean {
  const fold = (name: string | undefined) => foldAccents(name).trim()
  // For a group client a matching name is not enough, and only the stated relation counts.
  const isChosen = (name: string) => !isGroupClient(lead) && fold(name) === fold(osoba)
  // The client himself is left out first, so that he is not taken for his own relative.
  return osoby
    .filter(({ imie }) => fold(imie) !== fold(lead.name))
    .some((person) => relacjaZOpisu(person.relacja) === relacja || isChosen(person.imie))
}

/** Where the rider itself was found, the product's terms need not wonder whether the client has it. */
function withRiders(main: PozycjaSwiadczenia[], ofRiders: PozycjaSwiadczenia[]): PozycjaSwiadczenia[] {
  // Joins two views of the same rider. A mere "if bought" gives way to the rider's own position.
  // If the product's terms have reckoned an amount from the rider, both lines stay, but the
  // rider's is marked so that the total counts it once.
  const found = new Set(ofRiders.map(({ kod }) => kod))
  const isAnswered = ({ kod, stan }: PozycjaSwiadczenia) =>
    (stan === 'jesli_wykupiona' || stan === 'niewykupione') && found.has(kod)
  const ofTerms = main.filter((benefit) => !isAnswered(benefit))
  // A position without an amount does not count as reckoned, for then the rider's own sum is the
  // only one there is.
  const reckoned = new Set(
    ofTerms.filter(({ tylkoDodatek, kwota }) => tylkoDodatek && kwota.max !== null).map(({ kod }) => kod),
  )
  return [
    ...ofTerms,
    ...ofRiders.map((benefit) =>
      benefit.stan === 'z_polisy' && reckoned.has(benefit.kod) ? { ...benefit, juzPoliczone: true } : benefit,
    ),
  ]
}

// Riders

/** Of these a rider pays its whole sum; of all others a part that its terms tell. */
const kodyKwotyStalej: readonly KodSwiadczenia[] = [
  'smierc',
  'smiercNw',
  'smiercWypadekKomunikacyjny',
  'smiercZawalUdar',
  'smiercMalzonka',
  'smiercRodzica',
  'smiercDziecka',
  'powazneZachorowanie',
  'nowotworZlosliwy',
  'zawalSerca',
  'udarMozgu',
  'urodzenieDziecka',
  'osierocenieDziecka',
  'niezdolnoscDoPracyTrwala',
  'niezdolnoscSamodzielnejEgzystencji',
]

/**
 * A rider whose terms were read is reckoned like a policy of its own, with its own sum and rate.
 * Any other is reckoned from what the policy says, and only if its code belongs to the event.
 */
function pozycjeZDodatkow(
  event: ZdarzenieKlienta,
  policy: PolisaKlienta,
  parameters: ParametryPolis,
): PozycjaSwiadczenia[] {
  const codes = kodySwiadczenZdarzenia(event)
  return (policy.owu?.dodatki ?? []).flatMap((rider) => {
    const terms = parameters[kluczDodatku(policy.klucz, rider.id)]
    if (terms?.dane) {
      const { pozycje } = policzPozycjePolisy(event, { ...policy, suma: '' }, terms.dane, {
        suma: rider.suma,
        stawka: rider.stawka,
        owuUrl: terms.produkt?.owuUrl ?? '',
      })
      // `owu` is set to null so that the edition noted for the main product is not compared with
      // the rider's terms.
      return zWydania(pozycje, { ...policy, owu: null }, terms).map((benefit) => ({
        ...benefit,
        zrodlo: rider.nazwa,
      }))
    }
    const code = codes.find((other) => other === rider.kod)
    return code ? [zSumyNaPolisie(code, rider, event.dni ?? 0)] : []
  })
}

function zSumyNaPolisie(kod: KodSwiadczenia, { nazwa, suma, stawka }: DodatekPolisy, dni: number): PozycjaSwiadczenia {
  const [kwota, note, wzor] = reckonRider(kod, suma, stawka, dni)
  const uwagi = [{ uwaga: 'zPolisy' as const }, ...(note ? [{ uwaga: note }] : [])]
  return { kod, stan: 'z_polisy', kwota, wzor, uwagi, cytaty: [], tabela: [], zrodlo: nazwa }
}

/**
 * Gives the amount, a note where it is missing, and the formula. A daily rate is multiplied by all
 * days of the stay, as there are no terms here to tell of unpaid days or limits.
 */
function reckonRider(
  code: KodSwiadczenia,
  sum: number | null,
  rate: number | null,
  days: number,
): [Kwota, UwagaWykrywacza | null, WzorSwiadczenia | null] {
  if (czyStawkaDzienna(code) && rate) {
    if (days <= 0) return [bezKwoty, 'bezDni', null]
    return [dokladnie(rate * days), null, { dni: days, stawkaMin: rate, stawkaMax: rate }]
  }
  if (!sum) return [bezKwoty, 'bezSumy', null]
  // Outside the list the sum is only the base of an unknown percentage, so showing it as the
  // amount would promise too much.
  return kodyKwotyStalej.includes(code) ? [dokladnie(sum), null, null] : [bezKwoty, 'zPolisyProcent', null]
}

// Totals

export function razemPozycji(benefits: readonly PozycjaSwiadczenia[]): Razem {
  // Positions marked `juzPoliczone` are shown but skipped here, or the same money would be counted
  // twice.
  const counted = benefits.filter((benefit) => czyMozliwe(benefit) && !benefit.juzPoliczone)
  return sumOf(
    counted.map(({ stan, kwota: { min, max } }) => ({
      min: stan === 'nalezne' && max !== null ? (min ?? 0) : 0,
      max: max ?? 0,
      nieznane: max === null,
    })),
  )
}

/**
 * Adds the policies' totals, so one unknown amount in one policy marks the whole sum as
 * incomplete.
 */
export function sumaWynikowWykrywacza(results: readonly WynikPolisyWykrywacza[]): Razem {
  return sumOf(results.map(({ razem }) => razem))
}

/**
 * An empty list gives zeros and no unknown amounts. Rounding comes after the adding, which clears
 * the small errors of decimal fractions.
 */
function sumOf(totals: readonly Razem[]): Razem {
  return {
    min: zaokraglij2(totals.reduce((sum, { min }) => sum + min, 0)),
    max: zaokraglij2(totals.reduce((sum, { max }) => sum + max, 0)),
    nieznane: totals.some(({ nieznane }) => nieznane),
  }
}
