/*
 * Follows a claim from what the agent says, through the cleaned record and its derived next step,
 * to the summary kept on the client's card. Every claim is opened through `nowaSprawa` at one
 * fixed moment, so the expected dates can be written out. Later tests lay changed fields over such
 * a claim and either derive it anew or summarise it.
 */
import { expect, test } from 'vitest'
import { deadlineToWatch } from './claimDeadlines'
import { rodzajeSzkod } from './claimKinds'
import { skrotSzkod } from './claimsSummary'
import type { ClaimDeadlineKind, PolisaSprawy, SprawaSzkody } from '../records/claim'
import { translate, translateKeyPair } from '../texts/text'
import { krokiPrzewodnika, nowaSprawa, type NowaSzkoda, uzupelnijSprawe } from './caseRecord'
import { etykietaStatusu, slowoRodzaju } from './claimWording'

const ctx = { user: { uid: 'agent', email: 'agent@biuro.pl' } }
/**
 * Noon in UTC, so that the day in Warsaw is 2026-03-10 as well.
 */
const now = Date.parse('2026-03-10T12:00:00Z')
/**
 * The lead has no `name`, which makes the company's name stand in for it as `leadName`.
 */
const newClaim = (said: NowaSzkoda) =>
  nowaSprawa(ctx, { id: 'lead', companyName: 'Rogalik', orgId: 'biuro' }, said, now)

test('a personal claim tells nothing of the illness, and asks for the consent first', () => {
  // The description is given on purpose: it must come out empty, because the kind makes the claim
  // a personal one.
  const illness = { rodzaj: 'zdrowie_szpital', opis: 'Operacja serca', dataZdarzenia: '2026-03-01' } as const
  const claim = newClaim(illness)
  expect(claim).toMatchObject({ osobowa: true, opis: '', zgodaMedyczna: null, leadName: 'Rogalik', status: 'robocza' })
  expect(claim.coTeraz.k).toBe('szkody.coTeraz.zgoda')
  // An empty object already counts as consent, dated today and signed with the agent's uid.
  expect(newClaim({ ...illness, zgodaMedyczna: {} }).zgodaMedyczna).toMatchObject({ data: '2026-03-10', kto: 'agent' })
})

test('what an agent or the AI has said is brought into form', () => {
  // Each value here is out of form: more policies than the 20 that are kept, a rating that does
  // not exist and a negative page.
  const policies = Array.from({ length: 25 }, (): Partial<PolisaSprawy> => ({
    ocena: 'pewne' as never,
    cytat: { tekst: 'Ubezpieczyciel odpowiada…', dokument: '', strona: -4 },
  }))
  // A good rating survives, but a quote of blanks alone becomes null, whatever document and page
  // it names.
  policies[1] = { ocena: 'objete', cytat: { tekst: ' ', dokument: 'OWU', strona: 3 } }
  const claim = newClaim({ polisy: policies, dniNaZgloszenie: 400, kwotaZadana: '1 234,56' })
  expect(claim.polisy).toHaveLength(20)
  expect(claim.polisy?.slice(0, 2)).toMatchObject([
    { ocena: 'brak_owu', cytat: { strona: 0 } },
    { ocena: 'objete', cytat: null },
  ])
  expect(claim).toMatchObject({ dniNaZgloszenie: 365, kwoty: { zadana: 1234.56 } })
})

test('duties from the terms follow the first step of the guide', () => {
  // The empty duty is dropped before the numbering, so the ids start at owu1. Of the eight left,
  // six are kept.
  const duties = ['', ...'abcdefgh'].map((tekst) => ({ tekst }))
  const steps = krokiPrzewodnika('komunikacja', duties).map(({ id }) => id)
  expect(steps.slice(0, 8)).toEqual(['zdjecia', 'owu1', 'owu2', 'owu3', 'owu4', 'owu5', 'owu6', 'oswiadczenie'])
})

/**
 * With no steps and no documents left open, the checks for both are passed and the later answers
 * can be reached.
 */
const done = { przewodnik: [], braki: [] }
const reported = { ...done, dataZgloszeniaTU: '2026-03-09' }
// Each row reaches one branch of `coTerazSprawy`. An event of 2020-01-02 is overdue after three
// years, a report of 2026-02-02 after 30 days, on 2026-03-04. With seven days for the report it is
// late too, yet the advice is still to report. A date of the decision alone is enough for the
// claim to count as reported.
test.each<[Partial<SprawaSzkody>, string]>([
  [{ status: 'zamknieta' }, 'Sprawa zamknięta.'],
  [{ dataZdarzenia: '2020-01-02' }, 'Termin minął 2023-01-02: sprawdź, co z wypłatą, i rozważ ponaglenie towarzystwa.'],
  [
    { ...reported, dataZgloszeniaTU: '2026-02-02' },
    'Termin minął 2026-03-04: sprawdź, co z wypłatą, i rozważ ponaglenie towarzystwa.',
  ],
  [{}, 'Pomóż klientowi zgłosić szkodę do towarzystwa i wpisz numer szkody.'],
  [
    { dataZdarzenia: '2026-02-02', dniNaZgloszenie: 7 },
    'Pomóż klientowi zgłosić szkodę do towarzystwa i wpisz numer szkody.',
  ],
  [{ dataDecyzji: '2026-03-09' }, 'Następny krok z przewodnika czeka na odhaczenie.'],
  [{ dataZgloszeniaTU: '2026-03-09' }, 'Następny krok z przewodnika czeka na odhaczenie.'],
  [{ ...reported, braki: [{ id: 'zdjecia', wymagany: true, dokumentId: '' }] }, 'Brakuje dokumentu: uzupełnij teczkę.'],
  [reported, 'Czekamy na towarzystwo. Najbliższy termin: 2026-03-16.'],
  [{ ...reported, dataZdarzenia: '', dataDecyzji: 'x' }, 'Czekamy na decyzję towarzystwa.'],
])('with %j the agent reads "%s"', (changes, text) => {
  const claim = newClaim({ rodzaj: 'mieszkanie_dom', dataZdarzenia: '2026-03-08' })
  // The changes go over a finished claim, so deadlines and next step have to be worked out again
  // from them.
  const { coTeraz } = uzupelnijSprawe({ ...claim, ...changes }, now)
  expect(translateKeyPair(coTeraz, coTeraz.zmienne)).toBe(text)
  // Ten characters end before any date, which `pl` does not have filled in.
  expect(coTeraz.pl).toContain(text.slice(0, 10))
})

// The same status reads differently by the kind of the claim, and an unknown one falls back to the
// draft.
test.each([
  ['ogledziny', 'nnw', 'Ocena lekarza orzecznika'],
  ['ogledziny', 'zdrowie_szpital', 'Weryfikacja dokumentacji medycznej'],
  ['ogledziny', 'zgon', 'Weryfikacja dokumentów'],
  ['ogledziny', 'firma', 'Oględziny lub rzeczoznawca'],
  ['wyplata', 'zycie_zdarzenie', 'Wypłata świadczenia'],
  ['nieznany', 'inne', 'Szkic'],
])('the status %s of a claim of the kind %s reads "%s"', (status, kind, label) => {
  expect(translate(etykietaStatusu(status, kind))).toBe(label)
})

test('a group without a word of its own takes the next one', () => {
  // Several kinds share a group; `Object.fromEntries` keeps the word of the last one.
  const words = rodzajeSzkod.map(({ id, grupa }) => [grupa, translate(slowoRodzaju('poszkodowany', id))])
  expect(Object.fromEntries(words)).toEqual({
    majatek: 'Kto jest poszkodowany',
    zdrowie: 'Kogo dotyczy (osoba ubezpieczona)',
    rodzina: 'Kogo dotyczy (osoba ubezpieczona)',
    zgon: 'Kto zmarł',
  })
})

test('the client’s record keeps every open deadline, so that his card can name the next one on any day', () => {
  // A claim with exactly one deadline of the given kind; `byPeople` adds what somebody has done to
  // it. The payout carries a time, which the summary cuts off.
  const open = (rodzaj: ClaimDeadlineKind, data: string, byPeople = {}) => ({
    ...newClaim({}),
    terminy: [{ id: rodzaj, rodzaj, data, deadlineId: '', ...byPeople }],
    wyplaty: [{ data: '2026-02-01T10:00', kwota: 1, opis: '' }],
  })
  // A deleted claim must count neither in the numbers nor among the deadlines.
  const gone = { ...newClaim({ dataZdarzenia: '2026-03-09' }), deleted: true }
  const claims = [
    open('wyplata_30', '2026-04-01'),
    open('informacja_tu', '2026-03-12'),
    open('oc_90', '2026-03-11', { zamkniety: true }),
    open('wyplata_30', '2026-03-02', { przesuniety: '2026-03-20' }),
  ]
  const summary = skrotSzkod([...claims, gone])
  expect(summary).toMatchObject({ liczba: 4, otwarte: 4, ostatniaWyplata: '2026-02-01' })
  // On the 10th the closed deadline of the 11th is passed over for the 12th. On the 13th the
  // missed `informacja_tu` no longer matters, but on the 21st the missed `wyplata_30` of the 20th
  // still comes before the one of 1 April.
  const days = ['2026-03-10', '2026-03-13', '2026-03-21'].map((today) => deadlineToWatch(summary.terminy, today)?.data)
  expect(days).toEqual(['2026-03-12', '2026-03-20', '2026-03-20'])
  // Read straight from the claim, a moved deadline also shows its new day, not the 2nd of March.
  const moved = claims[3]!
  expect(deadlineToWatch(moved.terminy, '2026-03-10')?.data).toBe('2026-03-20')
})

test('a company lives on when one of its people dies', () => {
  // Both clients are of the type "Instytucja" and the dead person bears the client's name each
  // time, so the name alone decides.
  const told = (name: string) => {
    const claim = newClaim({ rodzaj: 'zgon', poszkodowany: { klucz: 'klient', imie: name } })
    return skrotSzkod([claim], { name, clientType: 'Instytucja' }).zmarl
  }
  expect(['Piekarnia Sobol s.c.', 'Ewa Maj Usługi'].map(told)).toEqual([undefined, true])
})

// Three things have to meet: a death, the client himself as the one concerned, and a first name
// that fits the card's present name. Otherwise the mark is undefined, not false.
test.each([
  ['the client has died', { rodzaj: 'zgon', poszkodowany: { klucz: 'klient', imie: 'Ewa' } }, true],
  ['somebody of his family has died', { rodzaj: 'zgon', poszkodowany: { klucz: 'zona', imie: 'Ewa' } }, undefined],
  ['the client was ill', { rodzaj: 'zdrowie_szpital', poszkodowany: { klucz: 'klient', imie: 'Ewa' } }, undefined],
  ['his widow has the card now', { rodzaj: 'zgon', poszkodowany: { klucz: 'klient', imie: 'Jan Maj' } }, undefined],
] as const)('the summary knows whether %s', (_what, said, hasDied) => {
  expect(skrotSzkod([newClaim(said)], { name: 'Ewa Maj' }).zmarl).toBe(hasDied)
})
