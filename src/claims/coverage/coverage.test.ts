/*
 * Follows a description of a loss from the masking of names and addresses, through the ranking of
 * passages of the terms and a model's answer, to the days and duties that a new claim takes over.
 * No database and no model is asked: both reads are mocked, and zapytajAI is a function that
 * returns a prepared answer as JSON. A test that runs the whole check must therefore set readList
 * before it calls sprawdzPokrycieSzkody, as the helper for a single catalogue product does by
 * itself. The later cases vary only policies, editions and ticks, so that a different verdict
 * comes from the code and not from the model.
 */
import { expect, test, vi } from 'vitest'
import { termsProductPath } from '@/core/database/paths'
import { polisyKlienta } from '@/core/policies/policies'
import type { Policy } from '@/core/records/policy'
import type { FragmentOwu, WersjaOwu } from '@/core/records/terms'
import { readDocument, readList } from '@/platform/database'
import type { ProduktKatalogu } from '@/terms/catalogue'
import { claimFacts, newClaimDraft, newClaimOf } from '../wizard/claimDraft'
import { anonimizujOpis } from './anonimizujOpis'
import { parsujOceneAI } from './parsujOceneAI'
import { sprawdzPokrycieSzkody } from './sprawdzPokrycieSzkody'
import { punktyFragmentu, slowaZapytania } from './szukajFragmentowOwu'

// Vitest lifts this call above the imports, so the code under test gets the mocked reads too. What
// else the module exports stays real.
vi.mock('@/platform/database', async (original) => ({
  ...(await original<object>()),
  readList: vi.fn(),
  readDocument: vi.fn(),
}))

// A masked word takes its punctuation along, since whole runs without a space are replaced:
// "Kowalska-Lis," becomes "[osoba]" and the comma is gone. An address ends before its comma, and
// "180/120" stays because no capitalised word after "na", "przy" or "mieszka" stands before it.
test.each([
  ['Zadzwoń: +48 601-234-567 lub 61 852 12 34', 'Zadzwoń: [telefon] lub [telefon]'],
  ['PESEL 85010112345, a.lis@wp.pl', 'PESEL [PESEL], [e-mail]'],
  ['Zalało ul. Jana Pawła II 12a / 5, 60-101 Poznań', 'Zalało [adres], [kod pocztowy] Poznań'],
  ['Pani Kowalska-Lis, mama Anny, złamała rękę', 'Pani [osoba] mama [osoba] złamała rękę'],
  ['mieszka na ulicy Lipowej 12 mieszkania 4, po zawale', 'mieszka na [adres], po zawale'],
  ['ulica lipowa 12 m. 4, al. Gen. Andersa 5, w Alejach Jerozolimskich 12/3', '[adres], [adres], w [adres]'],
  ['na osiedlu Kopernika 7 lok. 2', 'na [adres]'],
  ['mieszka na Lipowej 12/4 i ma ciśnienie 180/120', 'mieszka na [adres] i ma ciśnienie 180/120'],
  ['mieszka przy Długiej 7, adres: Lipowa 12 m 4', 'mieszka przy [adres], adres: [adres]'],
  ['klientka ur. 12 marca 1980 upadła', 'klientka [data urodzenia] upadła'],
  ['u Gołębia na Lipowej 12 mieszkania 4, ul.Długa 3', 'u [osoba] na [adres], [adres]'],
  ['Η κυρία Παπαδοπούλου έσπασε το χέρι της', 'Η κυρία [osoba] έσπασε το χέρι της'],
])('"%s" leaves as "%s"', (description, sent) => {
  expect(anonimizujOpis(description, ['Anna Nowak', 'Jan Kowalski', 'Ewa Gołąb', 'Ελένη Παπαδοπούλου'])).toBe(sent)
})

// Numbers that are an hour, a day, a span of years or a sum must not pass for a house number:
// "Lipowej 12 maja" stays whole because a month follows the 12.
test.each([
  'Na ulicy potrącił go samochód 12 maja o 14:30',
  'Upadł na ulicy około 12, na ulicy Lipowej 12 maja',
  'Mieszka w Krakowie 12 lat, na Lipowej od 2 lat',
  'Na ulicy Lipowej ukradli mu rower 2500 zł wart',
  'Po kolizji w maju policja spisała notatkę, połamała rękę, kamień na terenie dla dorosłych',
])('"%s" leaves as it is', (description) => {
  // These names are picked because their stems begin ordinary words. Kamila has six letters and is
  // cut to "kami", which also begins "kamień"; a stem under five letters counts only in a
  // capitalised word, so the small "kamień" stays.
  expect(anonimizujOpis(description, ['Pola Maj', 'Kamila Kot', 'Teresa Lis', 'Dorota'])).toBe(description)
})

const query = 'zalanie kuchni  zgłoszenie obowiązki wyłączenia'
const duty: FragmentOwu = {
  text: 'O zalaniu należy zawiadomić ubezpieczyciela niezwłocznie, nie później niż w ciągu 3 dni.',
  anchors: ['obligations'],
  pageNumber: 7,
}
const exclusion: FragmentOwu = {
  text: 'Ubezpieczyciel nie odpowiada za szkody wyrządzone dziecku.',
  anchors: ['exclusions', 'definitions'],
  pageNumber: 9,
}

test('passages are found by what an event is called in terms, and ranked by how much they say of it', () => {
  const words = slowaZapytania(query)
  expect(words).toHaveLength(37)
  // The words come folded and the longer ones first, here from ten letters down to eight.
  // "instalacj" is not in the query: slowaZapytania adds such words itself, so a change to what it
  // adds shifts these numbers and the scores below.
  expect(words.slice(0, 12).join(' ')).toBe(
    'zgloszenie wylaczenia obowiazki instalacj niezwlocz zgloszen obowiazk wylaczen instalac zawiadom niezwloc powiadom',
  )
  // The duty must outrank the exclusion, and the exact scores also catch a change of weights that
  // would leave the order as it is.
  expect([duty, exclusion].map((chunk) => punktyFragmentu(chunk, words, query))).toEqual([155, 31])
})

/**
 * Only the PZU policy finds its terms here. The Warta one has no product in the catalogue and
 * stands for a policy that cannot be judged.
 */
const catalogue = [{ id: 'home', name: 'Dom', company: 'PZU', symbol: 'D/1' }] as ProduktKatalogu[]
const polisy = polisyKlienta({
  policies: [
    { insurer: 'PZU', product: 'Dom', number: '1' },
    { insurer: 'Warta', product: 'Dom', number: '2' },
  ],
})

/**
 * A null answer reaches the code as null and not as the text "null", which is how a silent model
 * is played.
 */
function check(answer: object | null, opis = 'Zalało kuchnię Anny') {
  // Paths are compared as joined text, since two arrays with the same parts are not equal by ===.
  // Any path but that of the passages gets a bare one-item list.
  const chunksPath = termsProductPath('home', 'chunks').join()
  vi.mocked(readList).mockImplementation(async (_db, path) =>
    path.join() === chunksPath
      ? [
          { ...duty, id: 'a' },
          { ...exclusion, id: 'b' },
        ]
      : [{ id: 'a' }],
  )
  const zapytajAI = vi.fn(async (_prompt: string) => answer && JSON.stringify(answer))
  const asked = { opis, osoby: ['Anna Lis'], rodzaj: '', polisy, biblioteka: catalogue }
  return { zapytajAI, result: sprawdzPokrycieSzkody({ db: {} as never, zapytajAI }, asked) }
}

test('a verdict stands on a passage of the terms', async () => {
  // Stands word for word in the duty passage, from which the result must take page 7.
  const cytat = 'zawiadomić ubezpieczyciela niezwłocznie'
  const { zapytajAI, result } = check({
    rodzaj: 'mieszkanie_dom',
    polisy: [{ klucz: 'p0:1', ocena: 'objete', cytat, dniNaZgloszenie: 2.6 }],
  })
  // The 2.6 days of the answer are rounded to 3. The second policy gets its verdict without the
  // model having said a word about it.
  expect(await result).toMatchObject({
    rodzaj: 'mieszkanie_dom',
    wyslanyOpis: 'Zalało kuchnię [osoba]',
    bezOdpowiedziAI: false,
    polisy: [
      {
        ocena: 'objete',
        owuProductId: 'home',
        cytat: { tekst: cytat, dokument: 'Dom (D/1)', strona: 7 },
        dniNaZgloszenie: 3,
      },
      { ocena: 'brak_owu', cytat: null },
    ],
  })
  const [prompt] = zapytajAI.mock.calls[0]
  expect(prompt).toContain(`### POLISA p0:1: PZU Dom\n[Dom (D/1), str. 7] ${duty.text}\n`)
  // Neither the client's name nor a policy without terms may reach the model.
  expect(prompt).not.toMatch(/Anny|Warta/)
})

test('what a model makes up does not count, and its silence is told', async () => {
  // Long enough to be compared, yet of its six words with four or more letters only
  // "Ubezpieczyciel" occurs in the passages, far below the share that is asked for.
  const invented = { ocena: 'objete', cytat: 'Ubezpieczyciel płaci zawsze i za wszystko bez żadnych warunków.' }
  const duties = [
    { tekst: 'Zadzwoń na policję', cytat: invented.cytat },
    { tekst: 'Zgłoś w 3 dni', cytat: 'nie później niż w ciągu 3 dni' },
  ]
  // 400 days lie above the limit of 365 and count as unknown, thus 0. The null beside this entry
  // must not break the parsing, and "pożar" is no known kind.
  const said = { klucz: 'p0:1', ...invented, dniNaZgloszenie: 400, obowiazki: duties }
  const { result } = check({ rodzaj: 'pożar', polisy: [said, null] })
  expect(await result).toMatchObject({
    rodzaj: '',
    polisy: [{ ocena: 'mozliwe', cytat: null, dniNaZgloszenie: 0, obowiazki: [{ tekst: 'Zgłoś w 3 dni' }] }, {}],
  })
  expect(await check(null).result).toMatchObject({ bezOdpowiedziAI: true, polisy: [{ ocena: 'mozliwe' }, {}] })
})

type Edition = Partial<WersjaOwu> & { id: string }
/**
 * An edition with a last day is a former one and no longer indexed; without one it is current and
 * indexed. The "waiting" product turns this round, so that only its older edition can be searched.
 */
const edition = (id: string, data_od: string, data_do = ''): Edition => ({
  id,
  data_od,
  data_do,
  status: data_do ? 'poprzednia' : 'aktualna',
  zindeksowana: !data_do,
})
/**
 * Editions run from oldest to newest: the mock of readDocument names the last one as current.
 */
const library: Record<string, Edition[]> = {
  one: [edition('v1', '2024-01-01')],
  two: [edition('v1', '2024-01-01', '2026-05-31'), edition('v2', '2026-06-01')],
  // Nobody has approved the new one's parameters yet, from which its first day would be known.
  undated: [edition('v1', '', '12.06.2026'), edition('v2', '')],
  waiting: [
    { ...edition('v1', '2024-01-01', '2026-05-31'), zindeksowana: true },
    { ...edition('v2', ''), zindeksowana: false },
  ],
}
const verified = (wersjaId: string, dataOd: string, days: number) => ({
  formatWersja: 2,
  status: 'zweryfikowane',
  wersjaId,
  dane: { wersjaOwu: { dataOd }, wspolne: { terminZgloszeniaSzkody: { wpisy: [{ liczba: days, jednostka: 'dni' }] } } },
})
/**
 * Keyed by product and document name. The current edition's parameters lie under "aktualne" and
 * the older one's under its own id, so 21 days in a result can only come from v1.
 */
const parameters: Partial<Record<string, object>> = {
  'two/aktualne': verified('v2', '2026-06-01', 14),
  'two/v1': verified('v1', '2024-01-01', 21),
}
const duty14 = 'O zdarzeniu należy zawiadomić ubezpieczyciela w ciągu 14 dni.'
const car: Policy = { insurer: 'Spoza Biblioteki', product: 'Auto', number: 'A', startDate: '2026-01-10' }
/**
 * The number is also the product's id, and so picks the case from the library.
 */
const life = (number: string, more: Partial<Policy> = {}): Policy => ({
  insurer: 'Zorza',
  product: `Życie ${number}`,
  number,
  startDate: '2026-01-10',
  owuProductId: number,
  ...more,
})
const later = { startDate: '2026-07-01' }
const covered = 'objete 14'

// The columns are the case, the policies, the numbers ticked, the verdict with days for each
// policy, and the days and duties of the claim. A policy of 2026-01-10 falls under v1 of "two",
// but only v2 is indexed: it gets "mozliwe", with v1's 21 days. With two ticked policies of one
// insurer the shorter term counts, 7 of 14 and 7, and their common duty is listed once.
test.each<[string, Policy[], string[], string[], number, number]>([
  ['one edition', [life('one')], ['one'], [covered], 14, 1],
  ['one edition, not ticked', [life('one')], [], [covered], 0, 0],
  ['one edition, younger than the policy', [life('one', { startDate: '2023-05-01' })], ['one'], ['mozliwe 0'], 0, 0],
  ['two editions, the policy under the older one', [life('two')], ['two'], ['mozliwe 21'], 21, 0],
  ['two editions, the policy under the newer one', [life('two', later)], ['two'], [covered], 14, 1],
  ['two editions, the newer one without a day', [life('undated')], ['undated'], ['mozliwe 0'], 0, 0],
  ['the same, for a later policy', [life('undated', later)], ['undated'], [covered], 14, 1],
  ['a newer edition that is not indexed yet', [life('waiting')], ['waiting'], [covered], 14, 1],
  ['two insurers, the one without terms ticked', [car, life('one')], ['A'], ['brak_owu 0', covered], 0, 0],
  ['two insurers, the one with terms ticked', [car, life('one')], ['one'], ['brak_owu 0', covered], 14, 1],
  ['two insurers, both ticked', [car, life('one')], ['A', 'one'], ['brak_owu 0', 'objete 7'], 0, 0],
  ['two policies of one insurer', [life('one'), life('two', later)], ['one', 'two'], [covered, 'objete 7'], 7, 1],
])('a claim goes by the terms of the policy that pays: %s', async (_what, policies, ticked, verdicts, days, duties) => {
  vi.mocked(readDocument).mockImplementation(async (_db, path) => {
    // A product without parameters gives null, like a document that does not exist.
    if (path.at(-2) === 'parametry') return (parameters[`${path.at(-3)}/${path.at(-1)}`] ?? null) as never
    return { id: 'product', aktualnaWersjaId: library[path.at(-1)!].at(-1)!.id }
  })
  // Every edition has the same passage, so only the dates and the index can decide whether it
  // applies to a policy.
  vi.mocked(readList).mockImplementation(async (_db, path) => {
    if (path.at(-1) === 'wersje') return library[path.at(-2)!] as never
    return [{ id: 'a', text: duty14, pageNumber: 2 }]
  })
  const lead = { id: 'lead', name: 'Anna Lis', policies }
  // The model calls each policy covered and quotes correctly, even where there are no terms. The
  // second policy gets 7 days only when two are ticked, which shows whose days the claim takes.
  const answer = polisyKlienta(lead).map(({ klucz }, place) => ({
    klucz,
    ocena: 'objete',
    cytat: duty14,
    dniNaZgloszenie: place === 1 && ticked.length === 2 ? 7 : 14,
    obowiazki: [{ tekst: 'Zgłoś w 14 dni', cytat: duty14 }],
  }))
  const biblioteka = Object.keys(library).map(
    (id) => ({ id, name: `Życie ${id}`, company: 'Zorza' }) as ProduktKatalogu,
  )
  const wynik = await sprawdzPokrycieSzkody(
    { db: {} as never, zapytajAI: async () => JSON.stringify({ rodzaj: 'inne', polisy: answer }) },
    { opis: 'Upadek', osoby: [], rodzaj: '', polisy: polisyKlienta(lead), biblioteka },
  )
  expect(wynik.polisy.map(({ ocena, dniNaZgloszenie }) => `${ocena} ${dniNaZgloszenie}`)).toEqual(verdicts)

  const wybrane = wynik.polisy.filter(({ numer }) => ticked.includes(numer)).map(({ klucz }) => klucz)
  const draft = { ...newClaimDraft(undefined), wybrane }
  const claim = newClaimOf(draft, claimFacts(draft, { lead, idd: undefined, wynik }))
  // Where 0 duties are expected the list must still be there: a missing one would give undefined
  // and fail.
  expect([claim.dniNaZgloszenie, claim.obowiazkiOwu?.length]).toEqual([days, duties])
})

test('the terms of another edition exclude nothing', () => {
  const [policy] = polisyKlienta({ policies: [life('one')] })
  const judged = (inneWydanie: string) => {
    // The two calls differ only in inneWydanie, so the step from "nieobjete" to "mozliwe" is due
    // to it alone.
    const asked = { ...policy, fragmenty: [{ text: duty14 }], dokument: 'OWU', inneWydanie } as never
    return parsujOceneAI({ polisy: [{ klucz: policy.klucz, ocena: 'nieobjete' }] }, [asked]).polisy[0].ocena
  }
  expect([judged(''), judged('Inne wydanie.')]).toEqual(['nieobjete', 'mozliwe'])
})
