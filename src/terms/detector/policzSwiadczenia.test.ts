/*
 * Checks the whole reckoning from a client's record to the list of positions, their states and the
 * totals. Most cases build one policy with its terms through `resultOf`, changing only what the
 * case is about, and compare each position as one line of text made by `brief`. The amounts follow
 * from small round numbers in the shared terms, so a changed number there shifts many expected
 * lines. The last test feeds made-up positions straight into the totals.
 */
import { expect, test } from 'vitest'
import type { Lead } from '@/core/records/lead'
import type { DodatekPolisy, Policy } from '@/core/records/policy'
import type { DaneParametrow, ZakresOwu } from '@/core/records/terms'
import { nowyDodatekPolisy } from '../policyRiders'
import type { WczytaneOwu } from '../policyTerms'
import type { PozycjaSwiadczenia } from './position'
import { type OpcjePolisy, policzSwiadczenia, razemPozycji, sumaWynikowWykrywacza } from './policzSwiadczenia'
import type { ZdarzenieKlienta } from './zdarzenie'

/**
 * The event that cases start from: a hospital stay of unknown length and cause. Cases lay their
 * own fields over it, so a field left out means unknown and not zero.
 */
const event: ZdarzenieKlienta = {
  opis: '',
  data: '2026-03-10',
  osoba: 'Anna Lis',
  rodzaje: ['szpital'],
  przyczyna: '',
  relacja: 'ubezpieczony',
  dni: null,
  dniOIOM: null,
  procentUszczerbku: '',
}

/**
 * `dane` left out means that the terms were not read, which gives the state `niezweryfikowane` in
 * place of `ok`.
 */
interface Case {
  event?: Partial<ZdarzenieKlienta>
  policy?: Partial<Policy>
  dane?: DaneParametrow
  riders?: DodatekPolisy[]
  options?: OpcjePolisy
  wersjaId?: string
}

/**
 * Makes a client with one policy and returns its only result. Both the terms and the options are
 * stored under the policy's key, `p0:1`; under another key the policy would be reckoned as one
 * without a product.
 */
function resultOf({ event: said, policy, dane, riders, options, wersjaId }: Case) {
  const owu = { ...policy?.owu, dodatki: riders }
  // `owu` is put in after the spread of `policy`, so that the riders are added to what the case
  // sets there and do not get lost.
  const policies = [{ insurer: 'PZU', number: '1', startDate: '2020-01-01', ...policy, owu }]
  const terms: WczytaneOwu = {
    produkt: { id: 'p', name: 'Życie', owuUrl: 'https://tu.example/owu.pdf' },
    dane: dane ?? null,
    wersjaId,
    stan: dane ? 'ok' : 'niezweryfikowane',
  }
  const lead = { id: 'lead', name: 'Anna Lis', policies } as Lead
  return policzSwiadczenia(lead, { ...event, ...said }, { 'p0:1': terms }, options && { 'p0:1': options })[0]
}

/**
 * An unknown amount is null, which `join` writes as nothing. That is why some expected lines hold
 * several spaces in a row or end in spaces; they must not be tidied.
 */
const brief = ({ kod, stan, kwota: { min, max }, uwagi }: PozycjaSwiadczenia) =>
  [kod, stan, min, max, ...uwagi.map(({ uwaga }) => uwaga)].join(' ')
const positionsOf = (said: Case) => resultOf(said).pozycje.map(brief)

const pays = (kod: string, more: Partial<ZakresOwu> = {}): ZakresOwu => ({ kod, status: 'objete', ...more })
/**
 * A field of the terms with one entry. The blank variant holds for all variants.
 */
const number = (liczba: number, wariant = '') => ({ wpisy: [{ liczba, wariant }] })
const illness = pays('pobytWSzpitaluChoroba')
/**
 * Day 2 is the first paid day, so a stay of 10 days pays 9 times 100. The shortest paid stay is 3
 * days, the longest paid time 90 days, and intensive care adds 150 a day.
 */
const hospital: DaneParametrow = {
  zakresy: [illness],
  zycieZdrowie: {
    pola: {
      szpitalStawkaDzien: number(100),
      szpitalMinPobytDni: number(3),
      szpitalOdDnia: number(2),
      szpitalLimitDniPobyt: number(90),
      szpitalStawkaOIOM: number(150),
    },
  },
}

// In the long stay 120 days lose the first one and are then cut to 90, hence 9,000 and the note.
// The two waiting cases start on 2026-02-18 with the event on 2026-03-10: 30 days last until
// 2026-03-20 and refuse the benefit, while 20 days end on the day of the event, which is therefore
// paid.
test.each<[string, Case, string[]]>([
  ['a stay, less the first day', { event: { dni: 10 } }, ['pobytWSzpitaluChoroba nalezne 900 900']],
  ['the shortest stay that is paid', { event: { dni: 3 } }, ['pobytWSzpitaluChoroba nalezne 200 200']],
  ['a stay too short', { event: { dni: 2, dniOIOM: 1 } }, ['pobytWSzpitaluChoroba ponizej_progu 0 0']],
  ['a stay beyond the limit', { event: { dni: 120 } }, ['pobytWSzpitaluChoroba nalezne 9000 9000 limitDni']],
  ['an unknown stay', {}, ['pobytWSzpitaluChoroba nalezne   bezDni']],
  [
    'an accident where the terms speak of illness',
    { event: { dni: 3, przyczyna: 'wypadek' } },
    ['pobytWSzpitaluChoroba do_sprawdzenia 200 200 poWypadku'],
  ],
  [
    'days in intensive care',
    { event: { dni: 3, dniOIOM: 2 } },
    ['pobytWSzpitaluChoroba nalezne 200 200', 'szpitalOIOM do_sprawdzenia 300 300 oiom'],
  ],
  [
    'a waiting period',
    {
      event: { dni: 3, dniOIOM: 2, przyczyna: 'choroba' },
      policy: { startDate: '2026-02-18' },
      dane: { ...hospital, zakresy: [{ ...illness, karencjaDni: 30 }] },
    },
    ['pobytWSzpitaluChoroba karencja 0 0 karencja'],
  ],
  [
    'its last day over',
    {
      event: { dni: 3 },
      policy: { startDate: '2026-02-18' },
      dane: { ...hospital, zakresy: [{ ...illness, karencjaDni: 20 }] },
    },
    ['pobytWSzpitaluChoroba nalezne 200 200'],
  ],
])('hospital: %s', (_what, said, positions) => expect(positionsOf({ dane: hospital, ...said })).toEqual(positions))

/**
 * A policy that names the edition of the terms under which it was sold.
 */
const soldUnder = (id: string): Partial<Policy> => ({ owu: { wersja: { id, kod: '', dataOd: '', url: '' } } })
// Both rows reckon 9 days at 100. Only the state and the note differ: under another edition the
// amount stays, but as a hint to be checked.
test.each([
  ['new', 'pobytWSzpitaluChoroba do_sprawdzenia 900 900 inneWydanie'],
  ['old', 'pobytWSzpitaluChoroba nalezne 900 900'],
])('a policy sold under the %s edition, while the parameters are those of the old one', (id, position) => {
  const dane = { ...hospital, wersjaOwu: { dataOd: '2019-01-01' } }
  expect(positionsOf({ dane, wersjaId: 'old', event: { dni: 10 }, policy: soldUnder(id) })).toEqual([position])
})

const operation: Partial<ZdarzenieKlienta> = { rodzaje: ['operacja'] }
/**
 * The benefit exists only as a rider here and pays 20% of a sum, so the result shows which sum was
 * taken.
 */
const asRider = { zakresy: [pays('operacje', { status: 'umowa_dodatkowa', procentSumy: 20 })] }
/**
 * Its sum differs from the 40,000 of other cases: 20% of it is 2,000, while the policy's sum would
 * give 8,000.
 */
const bought = nowyDodatekPolisy({ kod: 'operacje', nazwa: 'Operacje', suma: 10_000 })
/**
 * The agent's confirmation that the policy has no other riders, which turns "if bought" into "not
 * bought".
 */
const confirmed = { owu: { zatwierdzono: '2026-01-01' } }
/**
 * The entries say "Komfort" where the header says "Wariant Komfort", so the cases also check that
 * both are taken for one variant.
 */
const variants = {
  naglowek: { warianty: ['Wariant Komfort', 'Wariant Max'] },
  zakresy: [pays('operacje', { kwota: 1000, wariant: 'Komfort' }), pays('operacje', { kwota: 3000, wariant: 'Max' })],
}
/**
 * One row has a single percentage and the other a range, to try both ways of reckoning a row.
 */
const table = {
  zakresy: [pays('operacje')],
  zycieZdrowie: {
    operacjeTabela: [
      { nazwa: 'Wycięcie wyrostka', procentSumy: 20 },
      { nazwa: 'Przeszczep', procentOd: 10, procentDo: 25 },
    ],
  },
}

// In the case shown twice, the product's terms give the amount and the rider on the policy adds a
// second line without one, since its part of the sum is unknown. With the variant unsettled, both
// amounts make a range; a variant from the product's name or from the agent picks one.
// "przeszczepiono" finds "Przeszczep" by its first five letters.
test.each<[string, Case, string[]]>([
  [
    'a rider that may be there',
    { dane: asRider, options: { suma: '40 000' } },
    ['operacje jesli_wykupiona 8000 8000 opcja'],
  ],
  ['one that is not', { dane: asRider, policy: confirmed }, ['operacje niewykupione   niewykupione bezSumy']],
  [
    'one that is, shown twice',
    { dane: asRider, riders: [bought] },
    ['operacje nalezne 2000 2000', 'operacje z_polisy   zPolisy zPolisyProcent'],
  ],
  ['an amount by variant', { dane: variants }, ['operacje nalezne 1000 3000 wariant']],
  [
    'the variant of the policy',
    { dane: variants, policy: { product: 'Życie, wariant max' } },
    ['operacje nalezne 3000 3000'],
  ],
  [
    'the variant of the agent',
    { dane: variants, options: { wariant: 'Wariant Komfort' } },
    ['operacje nalezne 1000 1000'],
  ],
  [
    'an amount above the limit',
    { dane: { zakresy: [pays('operacje', { kwota: 50_000, limit: '30 000 zł' })] } },
    ['operacje nalezne 30000 30000 limit'],
  ],
  [
    'a limit that is no amount',
    { dane: { zakresy: [pays('operacje', { kwota: 500, limit: '2 razy w roku' })] } },
    ['operacje nalezne 500 500'],
  ],
  [
    'what the terms exclude',
    { dane: { zakresy: [pays('operacje', { status: 'wylaczone' })] } },
    ['operacje wylaczone  '],
  ],
  [
    'a row of the table',
    { dane: table, event: { opis: 'wyrostek' }, options: { suma: '40000' } },
    ['operacje nalezne 8000 8000'],
  ],
  [
    'a range in the table',
    { dane: table, event: { opis: 'przeszczepiono' }, options: { suma: '40000' } },
    ['operacje nalezne 4000 10000'],
  ],
  ['nothing in the table', { dane: table }, ['operacje nalezne   tabelaBrak']],
])('an operation: %s', (_what, said, positions) => {
  // The case's event is laid over `operation`, so a case that gives only a description is still
  // about an operation.
  expect(positionsOf({ ...said, event: { ...operation, ...said.event } })).toEqual(positions)
})

// The description gives the stems "zlama" and "stop". The row about the foot holds both and comes
// first, two rows hold one and keep their order in the table, and the burn holds none and is left
// out.
test('the rows of a table that fit a description best come first', () => {
  const rows = ['Złamanie żeber', 'Złamanie kości stopy', 'Złamanie ręki', 'Oparzenie'].map((opis) => ({ opis }))
  const dane = { zakresy: [pays('zlamaniaOparzenia')], zycieZdrowie: { zlamaniaTabela: rows } }
  const { pozycje } = resultOf({ dane, event: { rodzaje: ['zlamanie'], opis: 'złamała stopę' } })
  expect(pozycje[0].tabela.map(({ nazwa }) => nazwa)).toEqual([
    'Złamanie kości stopy',
    'Złamanie żeber',
    'Złamanie ręki',
  ])
})

// The same row with its name and percentage in different columns, once with a zero that must not
// hide the 12.
test.each([
  { opis: 'Złamanie podudzia', procent: 12 },
  { nazwa: 'Złamanie podudzia', procent: 12 },
  { nazwa: 'Złamanie podudzia', procent: 0, procentSumy: 12 },
])('a fracture is found in the table, however its row was read: %j', (row) => {
  const dane = { zakresy: [pays('zlamaniaOparzenia')], zycieZdrowie: { zlamaniaTabela: [row] } }
  const fracture = { rodzaje: ['zlamanie' as const], opis: 'złamał lewe podudzie' }
  const [found] = resultOf({ dane, event: fracture, policy: { sumInsured: '50 000' } }).pozycje
  // 12% of 50,000 is 6,000. The name and the percentage must come out alike from each form of the
  // row.
  expect(found).toMatchObject({ kwota: { max: 6000 }, tabela: [{ nazwa: 'Złamanie podudzia', procent: 12 }] })
})

// The fixed 500 for the fracture does not depend on the percentage, so only the second position
// changes when it becomes known.
test('a fracture may be paid as an injury too, and the doctor’s percentage gives the amount', () => {
  const dane = { zakresy: [pays('zlamaniaOparzenia', { kwota: 500 }), pays('trwalyUszczerbekNw')] }
  const fracture: Partial<ZdarzenieKlienta> = { rodzaje: ['zlamanie'] }
  const policy = { sumInsured: '40 000' }
  expect(positionsOf({ dane, policy, event: fracture })).toEqual([
    'zlamaniaOparzenia nalezne 500 500',
    'trwalyUszczerbekNw do_sprawdzenia   uszczerbekRazem bezProcentu',
  ])
  // 2.5% of 40,000 is 1,000. The note on the missing percentage goes, but the doubt about being
  // paid twice for one fracture stays.
  expect(positionsOf({ dane, policy, event: { ...fracture, procentUszczerbku: '2,5' } })[1]).toBe(
    'trwalyUszczerbekNw do_sprawdzenia 1000 1000 uszczerbekRazem',
  )
})

// With terms, the product's own entry pays 100% of the rider's 50,000 and the line for the rider
// is not added again, or the total would be 100,000.
test('a rider counts once, though two benefits show it', () => {
  const death: Case = { event: { rodzaje: ['zgon'] }, riders: [nowyDodatekPolisy({ kod: 'smierc', suma: 50_000 })] }
  const dane = { zakresy: [pays('smierc', { status: 'umowa_dodatkowa', procentSumy: 100 })] }
  expect(resultOf({ ...death, dane }).razem).toEqual({ min: 50_000, max: 50_000, nieznane: false })
  // Without terms only the rider is left. Its sum raises the upper end alone, as nothing confirms
  // that it is due, and `glowny` keeps the state of the product itself.
  expect(resultOf(death)).toMatchObject({ stan: 'ok', glowny: 'niezweryfikowane', razem: { min: 0, max: 50_000 } })
})

// The last days of a policy are tried from both sides. Dates with dots must have been put into ISO
// form before they are compared, since as plain text "31.12.2025" would come after the event. A
// resigned policy is still `ok`, because the dates decide.
test.each<[string, Case]>([
  ['nieaktywna', { policy: { startDate: '2026-03-11' } }],
  ['nieaktywna', { policy: { endDate: '2026-03-09' } }],
  ['ok', { policy: { startDate: '31.12.2025', endDate: '01.04.2026' } }],
  ['inna_osoba', { policy: { members: [{ name: 'Jan Lis' }] } }],
  ['inna_osoba', { event: { relacja: 'malzonek' } }],
  ['ok', { policy: { members: [{ name: 'Jan Lis', relation: 'Mąż' }] }, event: { relacja: 'malzonek' } }],
  ['ok', { policy: { members: [{ name: ' ANNA LIS' }], policyStatus: 'resignation' } }],
  ['nie_obejmuje', { event: { rodzaje: ['urodzenie'] } }],
  ['niezweryfikowane', { dane: undefined }],
])('a policy is %s with %j', (state, said) => expect(resultOf({ dane: hospital, ...said }).stan).toBe(state))

// Only the 900 is promised. The upper end adds what is possible, 900 + 2,000 + 300 = 3,200, and
// the 5,000 of a rider not bought stays out.
test('the total tells what is due from what is possible', () => {
  const benefit = (stan: PozycjaSwiadczenia['stan'], amount: number | null) =>
    ({ stan, kwota: { min: amount, max: amount } }) as PozycjaSwiadczenia
  const benefits = [
    benefit('nalezne', 900),
    benefit('jesli_wykupiona', 2000),
    benefit('do_sprawdzenia', 300),
    benefit('karencja', 0),
    benefit('niewykupione', 5000),
  ]
  const razem = razemPozycji(benefits)
  expect(razem).toEqual({ min: 900, max: 3200, nieznane: false })
  // An unknown amount changes neither end; it only sets the flag that something is missing.
  expect(razemPozycji([...benefits, benefit('nalezne', null)])).toEqual({ ...razem, nieznane: true })
  // A policy without terms or riders has a zero total and leaves the sum as it was.
  expect(sumaWynikowWykrywacza([{ ...resultOf({}), razem }, resultOf({})])).toEqual(razem)
})
