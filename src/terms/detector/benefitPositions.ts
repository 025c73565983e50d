// The benefits that one product's terms give for an event.
import type { KodSwiadczenia } from '@/core/terms/benefitCodes'
import { foldForMatch } from '@/core/texts/foldText'
import type { PolisaKlienta } from '@/core/policies/policies'
import { parseLooseNumber, readMoney } from '@/core/amounts/readAmounts'
import type { DodatekPolisy } from '@/core/records/policy'
import type { DaneParametrow, PolaOwu, WierszTabeliOwu, ZakresOwu } from '@/core/records/terms'
import { przytnij } from '@/core/texts/textTools'
import { addDaysIso } from '@/core/time/days'
import type { StanSwiadczenia, Uwaga, UwagaWykrywacza } from '../detectorWording'
import { czyStawkaDzienna } from '../policyRiders'
import { wpisyPolaOwu } from '../reportingRules'
import {
  bezKwoty,
  dokladnie,
  type Kwota,
  liczbaZPola,
  procentSumy,
  razyDni,
  wariantZPolisy,
  wierszeWariantu,
  zakresKwot,
  zawezDoWariantu,
} from './amounts'
import {
  bezPowtorzen,
  type CytatOwu,
  cytatOwu,
  czyMozliwe,
  type PozycjaSwiadczenia,
  type WierszSwiadczenia,
  type WzorSwiadczenia,
} from './position'
import {
  czyWypadek,
  czyZdarzenieRodziny,
  kodySwiadczenZdarzenia,
  przyczynaZdarzenia,
  type ZdarzenieKlienta,
} from './zdarzenie'

/**
 * The part of a policy that the reckoning reads. A rider passes its policy here with `suma`
 * blanked, so that the main sum is not taken for its own.
 */
type Polisa = Pick<PolisaKlienta, 'produkt' | 'zakres' | 'od' | 'suma'>

/**
 * What is given here goes before what the policy says: `wariant` before the variant named in its
 * texts, a readable `suma` before its sum, and `stawka` before the daily rates in the terms.
 */
export interface OpcjePozycji {
  wariant?: string
  suma?: string | number | null
  stawka?: number | null
  /** The address of the terms. */
  owuUrl: string
  dodatki?: readonly DodatekPolisy[]
  /** The agent has said that the client has no other riders. */
  zatwierdzone?: boolean
}

export interface PozycjePolisy {
  pozycje: PozycjaSwiadczenia[]
  warianty: string[]
  wariant: string
  suma: number | null
}

/** With what the amounts of one benefit are reckoned. */
interface Basis {
  event: ZdarzenieKlienta
  dane: DaneParametrow
  wariant: string
  suma: number | null
  stawka: number | null
  owuUrl: string
}

/** What reckoning has found. Findings are put together until they make a position. */
interface Findings {
  kwoty: Kwota[]
  uwagi: UwagaWykrywacza[]
  cytaty: (CytatOwu | null)[]
  tabela: WierszSwiadczenia[]
  wzor: WzorSwiadczenia | null
  /** Whether it is paid at all must be looked up in the terms. */
  doSprawdzenia: boolean
  ponizejProgu: boolean
}

/**
 * The arrays here are shared by each spread of `nothing`, so findings must be built with new
 * arrays and not by pushing into these.
 */
const nothing: Findings = {
  kwoty: [],
  uwagi: [],
  cytaty: [],
  tabela: [],
  wzor: null,
  doSprawdzenia: false,
  ponizejProgu: false,
}

/**
 * Lists are joined in the order given and a flag is set if one finding sets it. There is room for
 * one formula only, so the last one found wins. The amounts stay apart here and are not added up.
 */
function together(findings: readonly Findings[]): Findings {
  return {
    kwoty: findings.flatMap(({ kwoty }) => kwoty),
    uwagi: findings.flatMap(({ uwagi }) => uwagi),
    cytaty: findings.flatMap(({ cytaty }) => cytaty),
    tabela: findings.flatMap(({ tabela }) => tabela),
    wzor: findings.findLast(({ wzor }) => wzor)?.wzor ?? null,
    doSprawdzenia: findings.some(({ doSprawdzenia }) => doSprawdzenia),
    ponizejProgu: findings.some(({ ponizejProgu }) => ponizejProgu),
  }
}

/**
 * Takes the codes of the event one by one, then settles what depends on several benefits at once:
 * the double payment of hospital days and the days in intensive care. These two steps need the
 * finished positions, so they come last.
 */
export function policzPozycjePolisy(
  event: ZdarzenieKlienta,
  policy: Polisa,
  dane: DaneParametrow,
  options: OpcjePozycji,
): PozycjePolisy {
  // The header's list wins even when it is empty, since `??` passes over null and undefined only.
  const warianty = (dane.naglowek?.warianty ?? dane.warianty ?? []).filter(Boolean)
  const basis: Basis = {
    event,
    dane,
    wariant: options.wariant || wariantZPolisy(warianty, policy),
    suma: readMoney(options.suma) ?? readMoney(policy.suma),
    stawka: options.stawka ?? null,
    owuUrl: options.owuUrl,
  }
  // A code of which the terms say nothing gives null, and `flatMap` drops it.
  const found = kodySwiadczenZdarzenia(event).flatMap((code) => positionOfCode(code, policy.od, basis, options) ?? [])
  // After an accident, the same days are paid by the accident's rate or by the illness's, not by both.
  const isPaidAsAccident = found.some((one) => one.kod === 'pobytWSzpitaluNw' && czyMozliwe(one) && one.kwota.max)
  // The illness benefit stays in the list for the agent to see, but the mark makes `razemPozycji`
  // leave it out of the total.
  const pozycje = found.map((one) =>
    isPaidAsAccident && one.kod === 'pobytWSzpitaluChoroba' ? { ...one, juzPoliczone: true } : one,
  )
  // Intensive care is paid on top of a stay, so it is looked at only if a daily benefit is still
  // possible. A stay of 2 days where the terms want 3 brings nothing for intensive care either.
  const isPaidStay = pozycje.some((benefit) => czyStawkaDzienna(benefit.kod) && czyMozliwe(benefit))
  const care = isPaidStay ? policzOIOM(basis) : null
  return { pozycje: care ? [...pozycje, care] : pozycje, warianty, wariant: basis.wariant, suma: basis.suma }
}

/**
 * Settles one benefit in steps, each of which may end the matter: exclusion, whether a rider is
 * needed and bought, the waiting period, the shortest stay, and only then the amount and its
 * limit. Null means that the terms have no entry for the code.
 */
function positionOfCode(
  kod: KodSwiadczenia,
  policyStart: string,
  basis: Basis,
  { dodatki = [], zatwierdzone }: OpcjePozycji,
): PozycjaSwiadczenia | null {
  const { event, owuUrl } = basis
  const ofCode = (basis.dane.zakresy ?? []).filter((entry) => entry.kod === kod)
  // Where no entry fits the variant, `lista` holds the entries of all variants, so a benefit does
  // not vanish because of a variant written differently.
  const { lista, niepewne } = zawezDoWariantu(ofCode, basis.wariant)
  const paying = lista.filter(({ status }) => status !== 'wylaczone')
  const quotes = (entries: readonly ZakresOwu[]) => entries.map((entry) => cytatOwu(entry, owuUrl))
  // Entries without a single paying one mean an exclusion, and the first of them is quoted as
  // proof.
  if (paying.length === 0) {
    return lista.length > 0 ? position(kod, 'wylaczone', { ...nothing, cytaty: quotes(lista.slice(0, 1)) }) : null
  }

  // A rider with a `produktId` does not settle the matter here; only one without it lends its sum
  // and rate to the product's terms.
  const rider = dodatki.find((other) => other.kod === kod && !other.produktId)
  // One entry with the status `objete` is enough to make the benefit part of the main contract.
  // `paying` is not empty here, so `every` cannot hold for want of entries.
  const tylkoDodatek = paying.every(({ status }) => status !== 'objete')
  // Without a matching rider the benefit is only possible, until the agent confirms that there are
  // no others; then it counts as not bought.
  const state = !tylkoDodatek || rider ? 'nalezne' : zatwierdzone ? 'niewykupione' : 'jesli_wykupiona'

  const waitingUntil = state === 'niewykupione' ? '' : endOfWaiting(policyStart, paying)
  // ISO days compare rightly as text. With a start on 2026-02-18 and 20 days of waiting,
  // `waitingUntil` is 2026-03-10, and an event on that very day is already covered. No day is
  // smaller than the empty text, so without a waiting period this is false.
  const isWaiting = !!event.data && event.data.slice(0, 10) < waitingUntil && !czyWypadek(event)
  // An accident may have caused it, unless we know better.
  const isCauseOpen = isWaiting && kod !== 'urodzenieDziecka' && !przyczynaZdarzenia(event)
  if (isWaiting && !isCauseOpen) {
    // This note carries a date, while `position` makes notes of a bare code only, so `uwagi` is
    // put in after the spread.
    const uwagi: Uwaga[] = [{ uwaga: 'karencja', zmienne: { data: waitingUntil } }]
    const waiting = { ...nothing, kwoty: [dokladnie(0)], cytaty: quotes(paying) }
    return { ...position(kod, 'karencja', waiting), uwagi, tylkoDodatek }
  }

  // The rider's own sum and rate replace those of the policy for this one benefit: 20% of a
  // rider's 10,000 gives 2,000, whatever the main sum is.
  const bought = { ...basis, suma: rider?.suma ?? basis.suma, stawka: rider?.stawka ?? basis.stawka }
  const found = together([
    { ...nothing, uwagi: notesBefore(kod, state, niepewne, event), cytaty: quotes(paying) },
    ...reckon(kod, paying, bought),
  ])
  // The zero must replace the reckoned amounts and not join them, or it would only become the
  // lower end of a range.
  if (found.ponizejProgu) {
    return { ...position(kod, 'ponizej_progu', { ...found, kwoty: [dokladnie(0)] }), tylkoDodatek }
  }
  // Doubt lowers only what would be due; a benefit that hangs on an unconfirmed rider keeps that
  // state, which says more. `osierocenieDziecka` is left to be checked in either case, unless it
  // was not bought.
  const isOpen =
    ((found.doSprawdzenia || isCauseOpen) && state === 'nalezne') ||
    (kod === 'osierocenieDziecka' && state !== 'niewykupione')
  // The limit is applied to the finished range, after the amounts of all entries have been put
  // together.
  const reckoned = { ...limited(position(kod, isOpen ? 'do_sprawdzenia' : state, found), paying), tylkoDodatek }
  if (!isCauseOpen) return reckoned
  return { ...reckoned, uwagi: [{ uwaga: 'karencjaChoroby', zmienne: { data: waitingUntil } }, ...reckoned.uwagi] }
}

/**
 * Several amounts are taken as alternatives and not as parts of a sum: variants of 1,000 and 3,000
 * give a range from 1,000 to 3,000. Null ends are passed over, and without a known amount both
 * ends are null. Repeated notes and quotes are dropped, the first of each staying in its place.
 */
function position(kod: KodSwiadczenia, stan: StanSwiadczenia, found: Findings): PozycjaSwiadczenia {
  const cytaty = found.cytaty.filter((quote) => quote !== null)
  return {
    kod,
    stan,
    kwota: zakresKwot(found.kwoty.flatMap(({ min, max }) => [min, max])),
    wzor: found.wzor,
    uwagi: [...new Set(found.uwagi)].map((uwaga) => ({ uwaga })),
    cytaty: bezPowtorzen(cytaty, ({ cytat, strona }) => `${strona} ${cytat}`),
    tabela: found.tabela,
  }
}

/**
 * The order of these lines is the order in which the notes are shown, ahead of those that the
 * reckoning adds.
 */
function notesBefore(
  code: KodSwiadczenia,
  state: StanSwiadczenia,
  isUncertain: boolean,
  event: ZdarzenieKlienta,
): UwagaWykrywacza[] {
  const notes: UwagaWykrywacza[] = []
  if (isUncertain) notes.push('wariant')
  if (state === 'jesli_wykupiona') notes.push('opcja')
  if (state === 'niewykupione') notes.push('niewykupione')
  if (czyZdarzenieRodziny(event)) notes.push('rodzina')
  if (code === 'osierocenieDziecka') notes.push('osierocenie')
  return notes
}

/** The first day on which an illness counts; empty without a waiting period. */
function endOfWaiting(policyStart: string, entries: readonly ZakresOwu[]): string {
  // Where entries differ, the longest waiting period is taken, so the state errs towards waiting.
  const days = Math.max(...entries.map(({ karencjaDni }) => karencjaDni ?? 0))
  return days > 0 ? addDaysIso(policyStart, days) : ''
}

/** Only whole amounts count: a limit may also be told in days or times a year. */
function amountLimit({ limit }: ZakresOwu): number | null {
  // "30 000 zł" matches and is read as money, while "2 razy w roku" does not and gives null;
  // otherwise its 2 might pass for an amount.
  return typeof limit === 'string' && !/^[\d\s.,]+(zł|pln)?$/i.test(limit.trim()) ? null : readMoney(limit)
}

/**
 * The lowest of the limits applies. A range from 1,000 to 50,000 under a limit of 30,000 becomes
 * 1,000 to 30,000, with a note; an amount equal to the limit is left as it is.
 */
function limited(benefit: PozycjaSwiadczenia, entries: readonly ZakresOwu[]): PozycjaSwiadczenia {
  const { min: limit } = zakresKwot(entries.map(amountLimit))
  const { min, max } = benefit.kwota
  if (limit === null || max === null || max <= limit) return benefit
  return {
    ...benefit,
    kwota: { min: min === null ? null : Math.min(min, limit), max: limit },
    uwagi: [...benefit.uwagi, { uwaga: 'limit' }],
  }
}

// Reckoning

const illnessTableCodes: readonly KodSwiadczenia[] = [
  'powazneZachorowanie',
  'nowotworZlosliwy',
  'zawalSerca',
  'udarMozgu',
  'nowotworWczesneStadium',
  'chorobyKardiologiczne',
]

/**
 * The order of the cases matters. Daily benefits go first, then those with tables. For operations
 * and fractures a table that has rows replaces the entry's own amount even if no row matches, but
 * for illnesses the entry's amount is used when none does.
 */
function reckon(code: KodSwiadczenia, entries: readonly ZakresOwu[], basis: Basis): Findings[] {
  const { operacjeTabela, powazneZachorowania, zlamaniaTabela } = basis.dane.zycieZdrowie ?? {}
  // A function, so that the entries' own amounts are reckoned only where no table decides.
  const own = () => entries.map((entry) => kwotaZakresu(entry, basis))
  if (czyStawkaDzienna(code)) return entries.map((entry) => policzPobytWSzpitalu(code, entry, basis))
  if (code === 'operacje' && operacjeTabela?.length) return [policzZTabeli(operacjeTabela, basis, operationRows)]
  if (code === 'zlamaniaOparzenia' && zlamaniaTabela?.length) return [policzZTabeli(zlamaniaTabela, basis, injuryRows)]
  if (code === 'trwalyUszczerbekNw') return [policzUszczerbek(basis)]
  if (illnessTableCodes.includes(code) && powazneZachorowania?.length) {
    const rows = withoutNotes(policzZTabeli(powazneZachorowania, basis, operationRows))
    return rows.tabela.length > 0 ? [rows] : own()
  }
  return own()
}

/**
 * Drops the note that no row was found, for callers that have another way to an amount.
 */
function withoutNotes(findings: Findings): Findings {
  return { ...findings, uwagi: [] }
}

/**
 * A fixed amount goes before a percentage, and zero counts as not given. A percentage without a
 * known sum gives a note in place of an amount; with neither, the amount stays unknown.
 */
function kwotaZakresu({ kwota, procentSumy: percent }: ZakresOwu, { suma }: Basis): Findings {
  if (kwota) return { ...nothing, kwoty: [dokladnie(kwota)] }
  if (!percent) return nothing
  if (suma === null) return { ...nothing, uwagi: ['bezSumy'] }
  return { ...nothing, kwoty: [dokladnie(procentSumy(percent, suma))], wzor: { procent: percent, suma } }
}

/** What the terms pay for a day, and where they say so. */
function dailyRate(code: KodSwiadczenia, entry: ZakresOwu, { event, dane, wariant, stawka, owuUrl }: Basis) {
  // A rate from the agent or the rider, or an amount in the entry itself, makes the fields of the
  // terms needless, so neither their quotes nor a doubt about the variant is added.
  const given = stawka ?? entry.kwota
  if (given) return { rate: dokladnie(given), findings: nothing }
  const fields: PolaOwu = dane.zycieZdrowie?.pola ?? {}
  const afterAccident = wpisyPolaOwu(fields.szpitalStawkaPoWypadku)
  // The higher-level accident field is used only for the accident benefit after an accident, and
  // only if it has entries; otherwise the general daily rate applies.
  const isAccidentRate = czyWypadek(event) && code === 'pobytWSzpitaluNw' && afterAccident.length > 0
  const entries = isAccidentRate ? afterAccident : wpisyPolaOwu(fields.szpitalStawkaDzien)
  const { lista, niepewne } = zawezDoWariantu(entries, wariant)
  const findings: Findings = {
    ...nothing,
    uwagi: niepewne ? ['wariant'] : [],
    cytaty: lista.map((other) => cytatOwu(other, owuUrl)),
  }
  // With several variants left the rate is a range, and the days are later multiplied at both
  // ends.
  return { rate: zakresKwot(lista.map(({ liczba }) => liczba)), findings }
}

/**
 * Turns the length of the stay into paid days and multiplies them by the rate. The quotes of the
 * rules are kept even when the days are unknown, so that the agent can see what matters.
 */
function policzPobytWSzpitalu(code: KodSwiadczenia, entry: ZakresOwu, basis: Basis): Findings {
  const { event, dane, wariant, owuUrl } = basis
  const fields: PolaOwu = dane.zycieZdrowie?.pola ?? {}
  const [shortest, firstDay, mostDays] = [
    fields.szpitalMinPobytDni,
    fields.szpitalOdDnia,
    fields.szpitalLimitDniPobyt,
  ].map((field) => liczbaZPola(field, wariant))
  const { rate, findings } = dailyRate(code, entry, basis)
  const rules: Findings = {
    ...nothing,
    cytaty: [shortest, firstDay, mostDays].map((rule) => rule && cytatOwu(rule.wpis, owuUrl)),
  }
  // Whether terms that speak of illness also pay after an accident is left open: the amount is
  // reckoned, but marked for checking.
  const isForIllness = czyWypadek(event) && code === 'pobytWSzpitaluChoroba'
  const doubt: Findings = isForIllness ? { ...nothing, uwagi: ['poWypadku'], doSprawdzenia: true } : nothing

  const stay = event.dni ?? 0
  if (stay <= 0) return together([findings, rules, doubt, { ...nothing, uwagi: ['bezDni'] }])
  // A stay just as long as the shortest one is paid: with a threshold of 3, 3 days count and 2 do
  // not.
  const ponizejProgu = shortest !== null && stay < shortest.liczba
  // `firstDay` is the first paid day, so one less is taken off: from day 2 on, 10 days leave 9.
  // Without such a rule it is 1 and nothing is taken off. Both `Math.max` calls keep odd or late
  // first days from adding days or going below zero.
  const counted = ponizejProgu ? 0 : Math.max(0, stay - Math.max(0, (firstDay?.liczba ?? 1) - 1))
  // The limit is applied after the unpaid days are taken off: 120 days leave 119, and a limit of
  // 90 pays 90.
  const dni = Math.min(counted, mostDays?.liczba ?? counted)
  return together([
    findings,
    rules,
    doubt,
    {
      ...nothing,
      kwoty: [razyDni(rate, dni)],
      uwagi: dni < counted ? ['limitDni'] : [],
      wzor: { dni, stawkaMin: rate.min, stawkaMax: rate.max },
      ponizejProgu,
    },
  ])
}

/**
 * Pays the rate for each day in intensive care, without the shortest stay, first day or limit of
 * the ordinary stay: 2 days at 150 give 300. Since those rules are not looked at, the state is
 * always `do_sprawdzenia`.
 */
function policzOIOM({ event, dane, wariant, owuUrl }: Basis): PozycjaSwiadczenia | null {
  const dni = event.rodzaje.includes('szpital') ? (event.dniOIOM ?? 0) : 0
  const { lista, niepewne } = zawezDoWariantu(wpisyPolaOwu(dane.zycieZdrowie?.pola?.szpitalStawkaOIOM), wariant)
  const rate = zakresKwot(lista.map(({ liczba }) => liczba))
  if (dni <= 0 || rate.max === null) return null
  return position('szpitalOIOM', 'do_sprawdzenia', {
    ...nothing,
    kwoty: [razyDni(rate, dni)],
    uwagi: niepewne ? ['oiom', 'wariant'] : ['oiom'],
    cytaty: lista.map((entry) => cytatOwu(entry, owuUrl)),
    wzor: { dni, stawkaMin: rate.min, stawkaMax: rate.max },
  })
}

/** The injury percentage is the insurer's doctor's to say; until then the table shows what it may come to. */
function policzUszczerbek(basis: Basis): Findings {
  const { event, dane, suma, owuUrl } = basis
  const table = dane.zycieZdrowie?.uszczerbekTabela ?? []
  const rows = withoutNotes(policzZTabeli(table, basis, injuryRows))
  const rule: Findings = {
    ...nothing,
    cytaty: wpisyPolaOwu(dane.zycieZdrowie?.pola?.uszczerbekSposobLiczenia).map((entry) => cytatOwu(entry, owuUrl)),
  }
  // A fracture may be paid from its own table as well, so this benefit is marked for checking.
  const fracture: Findings = { ...nothing, uwagi: ['uszczerbekRazem'], doSprawdzenia: true }
  const known = event.rodzaje.includes('zlamanie') ? [rows, rule, fracture] : [rows, rule]

  // The percentage is typed in as text and may have a comma: "2,5" of 40,000 gives 1,000.
  const procent = parseLooseNumber(event.procentUszczerbku)
  if (procent !== null && suma !== null) {
    const wzor = { procent, suma }
    return together([...known, { ...nothing, kwoty: [dokladnie(procentSumy(procent, suma))], wzor }])
  }
  // One note is enough. Without a percentage and without a matching row the percentage is missing
  // first of all; otherwise only the sum can be.
  const isUnknown = procent === null && rows.tabela.length === 0
  if (!isUnknown && suma !== null) return together(known)
  return together([...known, { ...nothing, uwagi: [isUnknown ? 'bezProcentu' : 'bezSumy'] }])
}

// Tables

interface RowFields {
  name: 'nazwa' | 'opis'
  percent: 'procentSumy' | 'procent'
}

/**
 * Says which column is read first. `nameOf` and `percentOf` turn to the other columns when it is
 * empty, so a row filled in differently is still found.
 */
const operationRows: RowFields = { name: 'nazwa', percent: 'procentSumy' }
const injuryRows: RowFields = { name: 'opis', percent: 'procent' }

/** A model fills the rows of all tables alike. */
const nameOf = (row: WierszTabeliOwu, { name }: RowFields) => row[name] || row.opis || row.nazwa || ''
/**
 * Zero counts as empty here, so a row with `procent` 0 and `procentSumy` 12 gives 12.
 */
const percentOf = (row: WierszTabeliOwu, { percent }: RowFields) =>
  row[percent] || row.procent || row.procentSumy || null

const mostRows = 3
/**
 * Serves twice: shorter words are left out of the match, and no stem is cut below this length.
 */
const shortestWord = 3
const longestStem = 5
const longestRowName = 160

function wordsOf(text: string): string[] {
  return foldForMatch(text)
    .split(' ')
    .filter((word) => word.length >= shortestWord)
}

/** What stays when a word is declined: "stopę" finds "stopy". */
function stemOf(word: string): string {
  // Cuts the last letter and keeps at most five: "wyrostek" becomes "wyros", which also begins
  // "wyrostka". Longer stems would miss more declined forms, shorter ones would match unrelated
  // words.
  return word.slice(0, Math.min(longestStem, Math.max(shortestWord, word.length - 1)))
}

/** The rows that share most words with the description. */
function dopasujWierszeTabeli(description: string, rows: readonly WierszTabeliOwu[], fields: RowFields) {
  const wanted = wordsOf(description).map(stemOf)
  return rows
    .map((row) => {
      const words = wordsOf(`${nameOf(row, fields)} ${row.definicjaSkrot ?? ''} ${row.kod ?? ''}`)
      // Counts the words of the description that begin some word of the row. The sort is stable,
      // so rows with equal counts keep the order of the table. An empty description matches
      // nothing.
      return { row, shared: wanted.filter((start) => words.some((word) => word.startsWith(start))).length }
    })
    .filter(({ shared }) => shared > 0)
    .sort((a, b) => b.shared - a.shared)
    .slice(0, mostRows)
    .map(({ row }) => row)
}

function policzZTabeli(table: readonly WierszTabeliOwu[], basis: Basis, fields: RowFields): Findings {
  // Unlike entries, rows have no fallback to other variants: where none fits, the table gives
  // neither amounts nor a note.
  const rows = wierszeWariantu(table, basis.wariant)
  const tabela = dopasujWierszeTabeli(basis.event.opis, rows, fields).map((row) => ({
    nazwa: przytnij(nameOf(row, fields), longestRowName),
    procent: percentOf(row, fields),
    procentOd: row.procentOd ?? null,
    procentDo: row.procentDo ?? null,
    kwota: kwotaWiersza(row, percentOf(row, fields), basis.suma),
    cytat: cytatOwu(row, basis.owuUrl),
  }))
  const isUnmatched = rows.length > 0 && tabela.length === 0
  return { ...nothing, kwoty: tabela.map(({ kwota }) => kwota), uwagi: isUnmatched ? ['tabelaBrak'] : [], tabela }
}

/**
 * A fixed amount needs no sum, so it is tried before the sum is asked for. One percentage goes
 * before a range; 10 to 25% of 40,000 gives 4,000 to 10,000. Half a range counts as unknown.
 */
function kwotaWiersza(
  { kwota, procentOd, procentDo }: WierszTabeliOwu,
  percent: number | null,
  sum: number | null,
): Kwota {
  if (kwota) return dokladnie(kwota)
  if (sum === null) return bezKwoty
  if (percent) return dokladnie(procentSumy(percent, sum))
  return procentOd && procentDo ? { min: procentSumy(procentOd, sum), max: procentSumy(procentDo, sum) } : bezKwoty
}
