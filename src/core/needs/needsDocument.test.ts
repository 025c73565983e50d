/*
 * Checks the life of a needs document: raw input is normalized to a whole one, a draft fills its
 * gaps, a correction starts from an approved version, and sums are written out for approval. Other
 * tests follow the agent's data from a document into the approver's profile with `profilIdd` and
 * back with `agentFor`. The clock is passed in where the result depends on the day.
 */
import { expect, test } from 'vitest'
import { changesEntry } from '../leads/changesEntry'
import {
  agentFor,
  normalizujDokumentApk,
  nowyDokumentApk,
  ostrzezenieBudzetu,
  profilIdd,
  przelaczRyzyko,
  scalSzkicApk,
  withWrittenSums,
} from './needsDocument'

/**
 * Noon in UTC is the same calendar day in Poland, so "today" does not hang on the time zone of the
 * machine.
 */
const now = new Date('2026-12-26T12:00:00Z')
/**
 * The blank document on which the tests below build by spreading `empty.dane`.
 */
const empty = normalizujDokumentApk({}, now)

test('whatever comes in, a whole document comes out and says what it lacks', () => {
  expect(normalizujDokumentApk('x', now)).toEqual(empty)
  // Pins the number of complaints about a blank document, so a new required answer changes it.
  expect(empty.bledy).toHaveLength(10)
  // Holds a day that does not exist, a repeated risk, an unknown one and risks out of catalogue
  // order.
  const given = {
    dataRozmowy: '2026-02-30',
    ryzyka: ['nnw.nnw', 'zycie.smierc', 'zycie.smierc', 'obce'],
    sumy: { zycie: '300 tys.', podroz: '1' },
    przyszlosc: {
      podroz: { stan: 'mam', kiedy: '2023-01', gdzie: 'PZU' },
      firma: { stan: 'pozniej', kiedy: '2035-12', gdzie: 'x' },
      zycie: { stan: 'mam', kiedy: '2052-06' },
      komunikacja: { stan: 'pozniej', kiedy: '0027-05' },
    },
  }
  // `mam` keeps the place but loses a month that is already past; `pozniej` keeps the month but
  // loses the place. The year 0027 is read as 2027. `toMatchObject` compares only the fields named
  // here.
  expect(normalizujDokumentApk(given, now).dane).toMatchObject({
    dataRozmowy: '',
    ryzyka: ['zycie.smierc', 'nnw.nnw'],
    sumy: { zycie: '300 tys.' },
    przyszlosc: {
      podroz: { kiedy: '', gdzie: 'PZU' },
      firma: { kiedy: '2035-12', gdzie: '' },
      zycie: { kiedy: '2052-06' },
      komunikacja: { kiedy: '2027-05' },
    },
  })
})

// One day ahead of `now` is still accepted, two days are not.
test.each([
  ['2026-12-27', false],
  ['2026-12-28', true],
])('a talk on %s lies in the future: %s', (dataRozmowy, isFuture) => {
  const { bledy } = normalizujDokumentApk({ dataRozmowy }, now)
  expect(bledy.includes('Data rozmowy nie może być z przyszłości.')).toBe(isFuture)
})

test('a draft fills only what the agent left empty, and a chosen need counts as covered', () => {
  const own = { ...empty.dane, rekomendacja: { ...empty.dane.rekomendacja, produkt: 'Mój' } }
  const draft = { ryzyka: ['majatek.mury'], rekomendacja: { produkt: 'Inny', skladka: '120 zł' }, budzet: 'do100' }
  const merged = scalSzkicApk(own, draft, now)
  // The draft names no `obejmuje`, yet the need it brings in is covered.
  expect(merged.rekomendacja).toMatchObject({ produkt: 'Mój', skladka: '120 zł', obejmuje: ['majatek.mury'] })
  // 120 zł is above the 100 zł of `do100`, so the warning quotes the premium.
  expect(ostrzezenieBudzetu(merged)).toContain('120 zł')
  // Unticking a need must take it out of the cover as well.
  expect(przelaczRyzyko(merged, 'majatek.mury').rekomendacja.obejmuje).toEqual([])
})

test('a correction starts from the version before; a broker stays one and keeps his insurers', () => {
  const dane = { ...empty.dane, ryzyka: ['nnw.nnw'], przekazanie: 'email' as const }
  const before = { dane, zatwierdzono: '2026-12-01T10:00:00.000Z' }
  expect(nowyDokumentApk({}, { name: 'Anna' }, before, now)).toMatchObject({
    ryzyka: ['nnw.nnw'],
    dataRozmowy: '2026-12-26',
    agent: { imieNazwisko: 'Anna' },
    przekazanie: 'email',
  })
  const agent = { imieNazwisko: 'Piotr', numerRpu: '11200201/A', status: 'wylaczny', towarzystwa: 'Warta' } as const
  // The register number belongs to the person: it is carried over for the agent of the same name,
  // and another one starts with ''.
  const numberFor = (name: string) =>
    nowyDokumentApk({}, { name }, { ...before, dane: { ...dane, agent } }, now).agent.numerRpu
  expect([numberFor('Piotr'), numberFor('Anna')]).toEqual(['11200201/A', ''])
  const idd = { status: 'broker' as const, towarzystwaLista: ['Warta'] }
  const broker = { uid: 'anna', name: 'Anna', idd }
  // The document's agent carries no broker status, so the profile's own status and list of
  // insurers must outlast the approval.
  expect(profilIdd({ ...dane.agent, imieNazwisko: 'Anna' }, broker, broker)).toMatchObject(idd)
})

test('a correction of a version in which nothing was proposed begins like a new one: all needs count as covered', () => {
  const ryzyka = ['zycie.smierc', 'nnw.nnw']
  const coverAfter = (rekomendacja: object) => {
    const { dane } = normalizujDokumentApk({ ryzyka, rekomendacja }, now)
    return nowyDokumentApk({}, null, { dane, zatwierdzono: '' }, now).rekomendacja.obejmuje
  }
  // With no insurer in the version before, both needs are covered; with one, its narrower cover is
  // kept.
  expect([coverAfter({}), coverAfter({ towarzystwo: 'Warta', obejmuje: ['nnw.nnw'] })]).toEqual([ryzyka, ['nnw.nnw']])
})

test('whoever names a client’s adviser in his place finds him again for his clients alone, and stays himself', () => {
  const [piotr, joanna] = ['Piotr Lis', 'Joanna Kos'].map((name, index) => ({
    adviser: { uid: name, name },
    agent: { imieNazwisko: name, numerRpu: `1122334${index}/A`, status: 'wylaczny', towarzystwa: 'Warta' } as const,
  }))
  const own = { imieNazwisko: 'Ewa Sowa', numerRpu: '55667788/A', status: 'multiagencja', towarzystwa: 'PZU' } as const
  const ewa = { uid: 'ewa', name: 'Ewa Sowa', idd: own }
  // Gives the approver's profile as it is after approving a document that names `adviser`. The
  // result can be passed in again, so approvals build on one another.
  const approving = (before: typeof ewa, { adviser, agent }: typeof piotr) => ({
    ...before,
    idd: profilIdd(agent, adviser, before) as typeof own,
  })
  // An adviser whom she has not named yet gets her own data.
  expect(agentFor(joanna.adviser, approving(ewa, piotr))).toEqual(own)
  // The second adviser must not push out the first, nor her own entry.
  const both = approving(approving(ewa, piotr), joanna)
  expect([piotr.adviser, joanna.adviser, ewa].map((person) => agentFor(person, both))).toEqual([
    piotr.agent,
    joanna.agent,
    own,
  ])
  // Then she approves one in her own name.
  expect(agentFor(piotr.adviser, { ...both, idd: profilIdd(own, piotr.adviser, both) })).toEqual(own)

  // Earlier versions took whomever she had named last for herself.
  const old = { ...ewa, idd: piotr.agent }
  // This profile holds the first adviser's data as if it were hers. It is given for him by name,
  // while the second gets nothing rather than a stranger's number.
  expect([piotr.adviser, joanna.adviser].map((person) => agentFor(person, old))).toEqual([piotr.agent, {}])
})

test('a correction has the name that the document was given, unless the card was put right since', () => {
  const before = {
    dane: { ...empty.dane, ryzyka: ['nnw.nnw'], klient: { imieNazwisko: 'Ola Nowka-Lis' } },
    zatwierdzono: '2026-12-01T10:00:00.000Z',
  }
  // The document is approved between the two dates tried. A change of the card before that leaves
  // the document's name; a later one wins.
  const nameAfter = (date: string) => {
    // The entry's date is replaced below, so that only its place before or after the approval
    // differs.
    const entry = changesEntry({ name: 'Ola Nowka' }, { name: 'Ola Nowak' }, 'anna')!
    return nowyDokumentApk({ name: 'Ola Nowak', history: [{ ...entry, date }] }, null, before, now).klient.imieNazwisko
  }
  expect([nameAfter('2026-11-30T10:00:00.000Z'), nameAfter('2026-12-02T10:00:00.000Z')]).toEqual([
    'Ola Nowka-Lis',
    'Ola Nowak',
  ])
})

// Only a plain amount is rewritten, with non-breaking spaces and zł; in '500.000,50' the dot
// groups thousands and the comma starts the decimals. Another currency, two amounts, a range or
// words stay as typed, which is why those rows repeat the same text.
test.each([
  ['1000000', '1\u00a0000\u00a0000\u00a0zł'],
  ['500.000,50', '500\u00a0000,50\u00a0zł'],
  ['', ''],
  ...['EUR 5000', '100 000, 200 000', 'wariant 2', '1 mln', '200-300 tys.', 'do ustalenia'].map((typed) => [
    typed,
    typed,
  ]),
])('the sum %j stands in the approved document as %j', (suma, written) => {
  const { dane } = normalizujDokumentApk({ ryzyka: ['zycie.smierc'], sumy: { zycie: suma }, rekomendacja: { suma } })
  const { sumy, rekomendacja } = withWrittenSums(dane)
  // An empty sum may have no key under `sumy`, so it is compared as ''.
  expect([sumy.zycie ?? '', rekomendacja.suma]).toEqual([written, written])
})
