/*
 * Drives the recruitment endpoints through one test server, from the public form to the account of
 * a hired agent. The tests share its documents, counters, mails and people, so their order
 * matters: the refused applications come first, while no candidate exists, and later tests reuse
 * the candidate that an earlier one left. Queued and nightly work does not wait for a clock here;
 * a test starts it with `workQueue` or `runTimed` and then looks at the result.
 */
import { strToU8, zipSync } from 'fflate'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { where } from '@/core/database/documents'
import {
  agentRequestsCollection,
  candidatesCollection,
  dataPath,
  globalCalendarCollection,
  jobOffersCollection,
  leadPath,
  loginHistoryCollection,
  organizationPath,
  userPath,
} from '@/core/database/paths'
import type { WniosekAgenta } from '@/core/records/agentRequest'
import type { Kandydat, OfertaPracy } from '@/core/records/recruitment'
import type { UserProfile } from '@/core/records/user'
import { resetPassword } from '../../accounts/actionLinks'
import { candidateFilesOf } from '../../files/candidateFiles'
import type { AiModel } from '../../providers/contract'
import { readCvFacts } from '../../recruitment/readCv'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'

const code = 'a1'.repeat(16)
/**
 * The header and the trailer are enough to be accepted as a PDF here; without `%%EOF` the file
 * counts as damaged. `inside` adds size or a script between the two.
 */
const pdf = (inside = '') => Buffer.from(`%PDF-1.4\n${inside}\n%%EOF`)
/**
 * A ZIP with `word/document.xml` is enough for a DOCX. Each further name becomes one more entry,
 * which is how the macro case gets its `word/vbaProject.bin`.
 */
const docx = (...more: string[]) =>
  Buffer.from(
    zipSync(Object.fromEntries(['word/document.xml', ...more].map((name) => [name, strToU8('<w:p>Ala</w:p>')]))),
  )
/**
 * `branze` is a number where a list belongs. The test of a whole application expects it to come
 * out as `[]` while `praca` beside it is kept.
 */
const readImages = vi.fn(async () =>
  JSON.stringify({ praca: [{ stanowisko: 'Sprzedawca', firma: 'Sklep' }], branze: 5 }),
)

let server: TestServer
const people: Record<string, TestPerson> = {}

beforeAll(async () => {
  // Both limits are low enough to be reached: a file of 2.5 MB fits into 4 MB once but not twice,
  // and fifteen further applications use up the hour.
  server = await startTestServer({
    settings: { LIMIT_PUBLIC_FORMS_PER_HOUR: '15', LIMIT_APPLICATION_MEGABYTES_PER_DAY: '4' },
    providers: { ai: { readImages, generate: async () => ({ text: '{"imie":"Ala","rejestr":"moze"}', sources: [] }) } },
  })
  // The agent has the right office without the manager's role, the stranger has the role in
  // another office. Access tests need both, since each fails for one reason only.
  people.manager = await server.addPerson('manager', { role: 'Manager Zespołu' })
  people.agent = await server.addPerson('agent', {}, 'Dobre-haslo-1')
  people.stranger = await server.addPerson('stranger', { orgId: 'inne', role: 'Manager Zespołu' })
  await server.documents.set(organizationPath('biuro'), { name: 'Biuro' })
  await server.documents.set([jobOffersCollection, code], offer())
})
afterAll(() => server.close())

/**
 * The angle brackets in `nazwaBiura` show where the name is escaped: the mail must carry `&lt;`,
 * the JSON of the public page the plain character.
 */
const offer = (changes: Partial<OfertaPracy> = {}): OfertaPracy => ({
  orgId: 'biuro',
  ...{ stanowisko: 'Agent', miasto: 'Łódź', forma: 'B2B', wynagrodzenie: 'Prowizja', tytul: 'Dołącz', opis: 'Praca' },
  ...{ nazwaBiura: 'Biuro <Lipowa>', kontaktRodo: 'rodo@biuro.pl', aktywna: true, utworzyl: 'manager@kelvo.example' },
  ...{ utworzono: '2026-01-05T10:00:00.000Z', zaktualizowano: '2026-01-05T10:00:00.000Z' },
  ...changes,
})

const file = (bytes: Buffer, nazwa = 'cv.pdf', rodzaj = 'cv') => ({ nazwa, rodzaj, dane: bytes.toString('base64') })
/**
 * A form that is accepted as it stands, so a test changes only the field it is about. The capital
 * in the address matters: it is expected to be stored in lower case.
 */
const filled = {
  ...{ s: code, zrodlo: 'olx', czasMs: 60_000, imie: 'Ola', nazwisko: 'Nowak', email: 'Ola@poczta.pl' },
  ...{ telefon: '601 234 567', doswiadczenie: 'brak', zgodaRekrutacja: true, zgodaWeryfikacja: true },
  pliki: [file(pdf())],
}
const apply = (changes: object = {}) => server.call(null, '/api/rekrutacja/zgloszenie', { ...filled, ...changes })
const act = (akcja: string, body: object, person = people.manager) =>
  server.call(person, '/api/rekrutacja/menadzer', { akcja, ...body })
/**
 * Limited to one office, so the applications that a later test sends to `inne` do not change what
 * is counted here.
 */
const candidates = () => server.documents.list<Kandydat>([candidatesCollection], [where('orgId', '==', 'biuro')])
const candidate = async (id: string) => (await server.documents.find<Kandydat>([candidatesCollection, id]))!

// Each row holds a name, the files and the expected answer. The first file has 4 MiB of filling
// plus header and trailer, so it lies just above the 4 MB that the public page announces. A file
// name alone does not help: a ZIP without a Word document is refused although it is called
// `cv.docx`.
test.each([
  ['a CV over the limit', [file(pdf('x'.repeat(4 * 1024 * 1024)))], { blad: 'plik_za_duzy' }],
  ['a CV cut off on the way', [file(Buffer.from('%PDF-1.4\n'))], { blad: 'plik_uszkodzony' }],
  ['a CV of noise', [file(Buffer.from('noise'))], { blad: 'plik_uszkodzony' }],
  ['a PDF with a script', [file(pdf('/JavaScript (x)'))], { blad: 'pdf_aktywna_tresc' }],
  ['a DOCX with macros', [file(docx('word/vbaProject.bin'), 'cv.docx')], { blad: 'docx_makra' }],
  ['a ZIP', [file(Buffer.from(zipSync({ 'a.txt': strToU8('a') })), 'cv.docx')], { blad: 'zip_nie_docx' }],
  ['a web page', [file(Buffer.from('<html>'), 'cv.html')], { blad: 'typ_niedozwolony' }],
  ['no CV', [], { blad: 'brak_cv' }],
  ['too many files', Array.from({ length: 4 }, () => file(pdf())), { blad: 'za_duzo_plikow' }],
])('%s is refused and stores nothing', async (_what, pliki, answer) => {
  expect((await apply({ pliki })).answer).toMatchObject(answer)
  expect(await candidates()).toEqual([])
})

test('wrong fields are named, and programs that fill in everything are thanked for nothing', async () => {
  const wrong = {
    imie: 'Nagroda www.lupy.example',
    email: 'ola',
    telefon: '1',
    linkedin: 'javascript:alert(1)',
    zgodaRekrutacja: false,
  }
  // `toMatchObject` compares arrays by order and length, so a field named too many or in another
  // place fails this too.
  expect((await apply(wrong)).answer).toMatchObject({
    blad: 'pola',
    pola: ['imie', 'email', 'telefon', 'linkedin', 'zgodaRekrutacja'],
  })
  expect((await apply({ imie: 'Ola '.repeat(30_000) })).status).toBe(400)
  // From outside both answers look like success. Only the empty list at the end shows that a
  // filled `www` or a `czasMs` of 10 led to nothing being stored.
  expect((await apply({ www: 'x' })).status).toBe(200)
  expect((await apply({ czasMs: 10 })).status).toBe(200)
  expect(await candidates()).toEqual([])
})

test('an application becomes a candidate with facts from his CV, a mail and a day on which he is forgotten', async () => {
  // The consent to future recruitment is the difference that counts later: it gives the first
  // candidate a later `usunacPo` than the second, who applies with the same address and is
  // therefore marked as a possible duplicate.
  expect((await apply({ zgodaPrzyszle: true })).status).toBe(200)
  expect((await apply({ pliki: [file(docx(), 'cv.docx')] })).status).toBe(200)
  // The sending state is checked below, so the queue has to be worked off first.
  await server.jobs.workQueue()
  // Both share name and address, so the time of creation is what tells them apart.
  const [first, second] = (await candidates()).toSorted((a, b) => a.utworzono.localeCompare(b.utworzono))
  expect(first).toMatchObject({
    ...{ etap: 'nowy', email: 'ola@poczta.pl', zrodlo: 'olx', emailPotwierdzenie: { stan: 'wyslany' } },
    faktyCV: { praca: [{ stanowisko: 'Sprzedawca', firma: 'Sklep' }], branze: [] },
  })
  expect(second.mozliwyDuplikat).toBe(true)
  expect(first.usunacPo > second.usunacPo).toBe(true)
  const [mail] = await server.outbox()
  expect(mail.text).toContain('Biuro &lt;Lipowa&gt;')
  expect(mail.text).toContain('rodo@biuro.pl')

  // The job runs at noon UTC on the day after the second candidate's last one: with `usunacPo` at
  // 2026-02-05 that is 2026-02-06T12:00Z. The first has a later date and must keep both his record
  // and his file.
  const night = new Date(`${second.usunacPo}T12:00Z`)
  await server.jobs.runTimed(new Date(night.getTime() + 86_400_000))
  expect((await candidates()).map(({ id }) => id)).toEqual([first.id])
  expect(await server.files.list(candidateFilesOf(second.id))).toEqual([])
  expect(await server.files.list(candidateFilesOf(first.id))).toHaveLength(1)
})

test('an offer keeps count of those who are forgotten on their day, and not of those whom a manager deletes', async () => {
  const stronaId = 'e5'.repeat(16)
  await server.documents.set([jobOffersCollection, stronaId], offer())
  const [one] = await candidates()
  // Two copies of the remaining candidate on a fresh offer. The day of `late` has passed and that
  // of `early` is far off, so the nightly job can take only the first, and the manager deletes the
  // second before it runs.
  for (const [id, usunacPo] of Object.entries({ late: '2026-01-31', early: '2099-01-31' }))
    await server.documents.set([candidatesCollection, id], { ...one, stronaId, etap: 'odrzucony', usunacPo })
  expect((await server.call(people.manager, '/api/rekrutacja/usun', { kandydatId: 'early' })).status).toBe(200)
  await server.jobs.runTimed(new Date(Date.now() + 86_400_000))
  expect((await candidates()).map(({ id }) => id)).toEqual([one.id])
  const { forgotten } = (await server.documents.find<OfertaPracy>([jobOffersCollection, stronaId]))!
  // One entry, for `late` alone. It holds stage and sources but neither name nor address, so the
  // count outlives the person without telling who he was.
  expect(forgotten).toEqual([{ etap: 'odrzucony', zrodlo: 'olx', zrodloWpisu: one.zrodloWpisu }])
})

test('one address cannot fill the disk, and whoever shares it can still apply', async () => {
  const s = 'd4'.repeat(16)
  await server.documents.set([jobOffersCollection, s], offer({ orgId: 'inne' }))
  // Twice 2.5 MB makes 5 MB against a limit of 4, so the second is refused. The small file that
  // follows still fits, which shows that the refused one did not use up the rest.
  const large = { s, pliki: [file(pdf('x'.repeat(2.5 * 1024 * 1024)))] }
  expect((await apply(large)).status).toBe(200)
  expect(await apply(large)).toMatchObject({ status: 429, answer: { blad: 'limit_plikow' } })
  expect((await apply({ s })).status).toBe(200)
  expect(await server.documents.list([candidatesCollection], [where('orgId', '==', 'inne')])).toHaveLength(2)
})

test('one address cannot flood an offer, and an offer that is switched off answers like none', async () => {
  // Earlier tests have already had mail sent to this address, so with two more applications at
  // least one confirmation must be held back with the code `limit`.
  for (let n = 0; n < 2; n++) expect((await apply()).status).toBe(200)
  await server.jobs.workQueue()
  // Anybody may have typed the address into the form.
  expect((await candidates()).map(({ emailPotwierdzenie }) => emailPotwierdzenie?.kod)).toContain('limit')
  // Those with files that are refused count too: reading them costs the most.
  for (let n = 0; n < 15; n++) await apply({ pliki: [file(Buffer.from('noise'))] })
  // Nothing is wrong with this application itself. The two accepted and fifteen refused before it
  // have used up the fifteen of the hour.
  expect(await apply()).toMatchObject({ status: 429, answer: { blad: 'limit' } })

  await server.documents.set([jobOffersCollection, 'b2'.repeat(16)], offer({ aktywna: false }))
  const page = async (s: string) => {
    const response = await fetch(`${server.url}/api/rekrutacja/strona?s=${s}`)
    return [response.status, await response.json()]
  }
  // Status and body must both be equal, or a visitor could tell an offer that is switched off from
  // one that never existed.
  expect(await page('b2'.repeat(16))).toEqual(await page('c3'.repeat(16)))
  expect(await page(code)).toMatchObject([200, { nazwaBiura: 'Biuro <Lipowa>', limity: { plikMaxMB: 4 } }])
  // One visit, from the request for the page just above. The many applications sent to this offer
  // are not counted as visits.
  expect((await server.documents.find<OfertaPracy>([jobOffersCollection, code]))?.wejscia).toBe(1)
})

test("a candidate is his office's managers' alone", async () => {
  const [{ id: kandydatId }] = await candidates()
  for (const person of [people.agent, people.stranger]) {
    expect(await act('lawka_usun', { kandydatId }, person)).toMatchObject({ status: 403 })
    expect(await server.call(person, '/api/rekrutacja/usun', { kandydatId })).toMatchObject({ status: 403 })
    // The document is served by GET with its values in the query, so it is fetched directly and
    // the token is set by hand.
    const headers = { authorization: `Bearer ${person.token}` }
    const taken = await fetch(`${server.url}/api/rekrutacja/plik?k=${kandydatId}&i=0`, { headers })
    expect(taken.status).toBe(403)
  }
})

test('a manager adds a candidate, invites him to a talk, rejects him once and deletes him with his files', async () => {
  const person = { imie: 'Jan', nazwisko: 'Lis', email: 'jan@poczta.pl', wyslijEmail: true }
  expect((await act('dodaj', { ...person, email: 'jan' })).answer).toMatchObject({ blad: 'pola', pola: ['email'] })
  const { answer } = await act('dodaj', { ...person, plik: file(pdf()), notatka: 'Od Ani' })
  const kandydatId = answer.id as string

  // The manager is quicker than the queue: the mail still goes out once.
  expect((await act('potwierdzenie', { kandydatId })).answer).toMatchObject({ blad: 'juz_wyslane' })
  await server.jobs.workQueue()
  expect((await act('potwierdzenie', { kandydatId })).answer).toMatchObject({ blad: 'juz_wyslane' })

  // An invitation to a talk needs a date; without one it is refused and must not be among the
  // mails counted below.
  expect((await act('szablon', { kandydatId, rodzaj: 'rozmowa' })).answer).toMatchObject({ blad: 'brak_terminu' })
  // The typed date contains a placeholder on purpose of the check below: it must arrive as
  // `{imie}` and not as Jan, so inserted values are not searched for placeholders again.
  const termin = 'czwartek, {imie}'
  expect((await act('szablon', { kandydatId, rodzaj: 'rozmowa', termin })).answer.ok).toBe(true)
  const mails = (await server.outbox()).filter(({ to }) => to === 'jan@poczta.pl')
  // The confirmation and the invitation. A confirmation sent twice, by the queue and by the
  // manager, would make three.
  expect(mails).toHaveLength(2)
  expect(mails[0].text).toContain('Zapraszamy na rozmowę: czwartek, {imie}.')

  // Both rejections start at once and only one may win. Which one is not fixed, hence the sorted
  // statuses.
  const rejected = await Promise.all([1, 2].map(() => act('odmowa', { kandydatId, powod: 'Inny powód', lawka: true })))
  expect(rejected.map(({ status }) => status).toSorted()).toEqual([200, 400])
  const { etap, decyzja, lawka, historia } = await candidate(kandydatId)
  // Both requests asked for `lawka`, yet the rejected candidate must not carry it.
  expect({ etap, powod: decyzja?.powod, lawka }).toEqual({ etap: 'odrzucony', powod: 'Inny powód', lawka: undefined })
  expect(historia.at(-1)).toMatchObject({ kto: people.manager.email, co: 'Etap: Nowe → Odrzuceni (Inny powód)' })

  expect((await server.call(people.manager, '/api/rekrutacja/usun', { kandydatId })).status).toBe(200)
  expect(await server.files.list(candidateFilesOf(kandydatId))).toEqual([])
})

test('an office that has saved the usual templates still writes to foreigners in their language', async () => {
  const { szablony } = (await act('szablony', {})).answer as { szablony: Record<string, { tresc: string }> }
  // As it read when they saved it.
  const tresc = szablony.odmowa.tresc.replace('nie możemy zaproponować współpracy', 'wybraliśmy inną osobę')
  // The subject is the office's own, while the text differs from the current standard only by an
  // older wording. `{imię}` with its Polish letter must be filled in as well.
  const odmowa = { ...szablony.odmowa, temat: 'Do zobaczenia, {imię}', tresc }
  await act('szablony_zapisz', { szablony: { ...szablony, odmowa } })
  // A colleague saves another of the mails.
  await act('szablony_zapisz', { szablony: { rozmowa: szablony.rozmowa } })
  const person = { imie: 'Ann', nazwisko: 'Lee', email: 'ann@mail.example', jezyk: 'en' }
  const kandydatId = (await act('dodaj', person)).answer.id as string
  for (const rodzaj of ['witamy', 'odmowa']) await act('szablon', { kandydatId, rodzaj })
  const mails = (await server.outbox()).filter(({ to }) => to === person.email)
  // Subject and text are judged apart. The office's own subject stays Polish for a candidate with
  // `en`, the untouched `witamy` becomes English, and the older standard text is still recognised
  // and goes out in English. It also shows that saving `rozmowa` alone left the changed `odmowa`
  // in place.
  expect(mails.map(({ subject }) => subject).toSorted()).toEqual([
    'Do zobaczenia, Ann',
    expect.stringMatching(/^Welcome/),
  ])
  expect(mails.find(({ subject }) => subject === 'Do zobaczenia, Ann')?.text).toContain('cannot offer you the position')
})

test("a candidate's contact data are corrected with his documents and notes kept", async () => {
  const wrong = { imie: 'Jon', nazwisko: 'Sowa', telefon: '601 100 202' }
  const kandydatId = (await act('dodaj', { ...wrong, notatka: 'Od Ani' })).answer.id as string
  const right = { imie: 'Jan', nazwisko: 'Sowa', telefon: '601 100 201', email: 'Jan.Sowa@poczta.pl' }
  // Two faults at once, so the answer has to collect them instead of stopping at the first.
  const refused = await act('dane', { kandydatId, ...right, email: 'jan@', telefon: '60' })
  expect(refused.answer).toMatchObject({ blad: 'pola', pola: ['email', 'telefon'] })
  expect((await act('dane', { kandydatId, ...right }, people.agent)).status).toBe(403)
  expect((await act('dane', { kandydatId, ...right })).status).toBe(200)
  const { historia, ...stored } = await candidate(kandydatId)
  expect(stored).toMatchObject({ ...right, email: 'jan.sowa@poczta.pl' })
  // The whole history in its order. Neither the refused correction nor the agent's attempt may
  // leave an entry.
  expect(historia.map(({ co }) => co)).toEqual(['Dodany ręcznie', 'Notatka: Od Ani', 'Poprawiono dane kontaktowe'])

  // A confirmation goes out once to each address that he turns out to have.
  const confirm = async () => (await act('potwierdzenie', { kandydatId })).answer
  // The elements of the array are awaited one after the other, so the first call sends and the
  // second finds that address already served.
  expect([await confirm(), await confirm()]).toMatchObject([{ ok: true }, { blad: 'juz_wyslane' }])
  // A new address on the card opens the confirmation once more, again for a single mail.
  await act('dane', { kandydatId, ...right, email: 'sowa@poczta.pl' })
  expect([await confirm(), await confirm()]).toMatchObject([{ ok: true }, { blad: 'juz_wyslane' }])
  expect((await candidate(kandydatId)).emailPotwierdzenie).toMatchObject({ adres: 'sowa@poczta.pl' })
})

test('a hired candidate gets an account at once, after the director has agreed, or the one he has', async () => {
  // Brings a candidate to the stage `przyjety` and checks two rules on the way: no account before
  // he is hired, and no place on the bench afterwards. The stage is written straight to the
  // documents, and `lawka` must be gone although the update does not name it.
  const hire = async (name: string) => {
    const person = { imie: name, nazwisko: 'Nowy', email: `${name}@kelvo.example` }
    const kandydatId = (await act('dodaj', person)).answer.id as string
    expect((await act('konto', { kandydatId })).answer).toMatchObject({ blad: 'nie_przyjety' })
    await server.documents.update([candidatesCollection, kandydatId], { lawka: { od: '2026-01-05' } })
    await server.documents.update([candidatesCollection, kandydatId], { etap: 'przyjety' })
    expect(await candidate(kandydatId)).not.toHaveProperty('lawka')
    return kandydatId
  }
  const kandydatId = await hire('Adam')
  expect((await act('konto', { kandydatId })).answer).toMatchObject({ zaproszenie: 'wyslane' })
  expect((await server.accounts.findByEmail('adam@kelvo.example'))?.uid).toBe(
    (await candidate(kandydatId)).kontoAgenta?.uid,
  )
  // Asking again for a candidate who already has his account is no error and answers with an
  // invitation as before.
  expect((await act('konto', { kandydatId })).answer).toMatchObject({ zaproszenie: 'wyslane' })

  // Mistyped: the first invitation went to a stranger.
  const { uid } = (await candidate(kandydatId)).kontoAgenta!
  // The lead, this calendar entry and the delegation all carry the mistyped address beside or
  // instead of the uid, so each has to follow when the account moves to another one.
  const planned = [...dataPath(globalCalendarCollection), 'plan']
  await server.documents.set(leadPath('l1'), { orgId: 'biuro', agentUid: uid, agentEmail: 'adam@kelvo.example' })
  await server.documents.set(planned, { date: '2026-01-05', user: 'x', participants: ['adam@kelvo.example'] })
  // Somebody else had the address, in another office.
  const leftClient = { orgId: 'inne', agentUid: 'gone', agentEmail: 'adam@kelvo.example' }
  // These records hold the same address but belong to another office, and the lead to another uid.
  // A replacement that goes by the address alone would change them; they are compared with their
  // first state further down.
  const lent = { orgId: 'inne', isSupportActive: false, supporterEmail: 'adam@kelvo.example' }
  const met = { date: '2026-01-05', orgId: 'inne', user: 'adam@kelvo.example', participants: ['adam@kelvo.example'] }
  const ofOthers = [
    [leadPath('left'), leftClient],
    [leadPath('lent'), lent],
    [[...dataPath(globalCalendarCollection), 'met'], met],
  ] as const
  for (const [path, record] of ofOthers) await server.documents.set(path, record)
  const grant = ['delegations', `x_${uid}`]
  await server.documents.set(grant, { bossUid: 'x', assistantUid: uid, assistantEmail: 'adam@kelvo.example' })
  // Corrects the card, then asks through `sprawdz` which address the account is to have.
  const address = async (email: string) => {
    await act('dane', { kandydatId, imie: 'Adam', nazwisko: 'Nowy', email })
    return (await act('konto', { kandydatId, sprawdz: true })).answer.adres
  }
  // The newest mail comes first in the outbox, so the invitation to the mistyped address is picked
  // up before another one is sent.
  const stray = (await server.outbox())[0]
  expect(await address('adam.nowy@kelvo.example')).toBe('adam.nowy@kelvo.example')
  // The server was killed after the first of its two steps.
  await server.accounts.changeAddress(uid, 'adam.nowy@kelvo.example')
  // Only the address of the sign-in account has been moved so far. Calling `konto` again must
  // complete the rest, which the checks of profile, lead, calendar and delegation below confirm.
  expect((await act('konto', { kandydatId })).answer).toMatchObject({ adres: 'adam.nowy@kelvo.example' })
  const [invitation] = await server.outbox()
  expect([stray.to, invitation.to]).toEqual(['adam@kelvo.example', 'adam.nowy@kelvo.example'])
  expect(await server.accounts.findByUid(uid)).toMatchObject({ email: invitation.to })
  expect(await server.documents.find(userPath(uid))).toMatchObject({ email: invitation.to })
  expect(await server.documents.find(leadPath('l1'))).toMatchObject({ agentUid: uid, agentEmail: invitation.to })
  expect(await server.documents.find(planned)).toMatchObject({ participants: [invitation.to] })
  expect(await server.documents.find(grant)).toMatchObject({ assistantEmail: invitation.to })
  for (const [path, record] of ofOthers) expect(await server.documents.find(path)).toMatchObject(record)
  const setPassword = ({ text }: { text: string }) =>
    resetPassword(server.accounts.context, /oobCode=([\w-]+)/.exec(text)![1], 'Moje-haslo-1')
  // The link in the first mail must no longer work, since a stranger holds it. It is tried before
  // the valid one, while the account still has no password of its owner's.
  await expect(setPassword(stray)).rejects.toThrow()
  await setPassword(invitation)
  // Once a password has been set through the invitation, correcting the card no longer moves the
  // account: the answer keeps the former address.
  expect(await address('inny@kelvo.example')).toBe('adam.nowy@kelvo.example')

  // The name becomes the address, so this candidate meets the account of the agent from the
  // set-up. While that is blocked it is refused; once open it is linked without an invitation.
  // `Stranger` meets an account of another office in the same way and is turned down.
  const former = await hire('Agent')
  await server.documents.update(userPath(people.agent.uid), { isBlocked: true })
  expect((await act('konto', { kandydatId: former })).answer).toMatchObject({ blad: 'konto_wylaczone' })
  await server.documents.update(userPath(people.agent.uid), { isBlocked: false })
  expect((await act('konto', { kandydatId: former })).answer).toMatchObject({ zaproszenie: 'niepotrzebne' })
  expect((await act('konto', { kandydatId: await hire('Stranger') })).answer).toMatchObject({ blad: 'email_zajety' })

  // He withdraws before he has ever signed in, applies again, and is hired again.
  const first = await hire('Iga')
  await act('konto', { kandydatId: first })
  const { uid: unused } = (await candidate(first)).kontoAgenta!
  // Leaving the stage `przyjety` before the first sign-in shuts the account, which is why the
  // second card is told `konto_wylaczone` until the block is lifted.
  await server.documents.update([candidatesCollection, first], { etap: 'odrzucony' })
  const again = await hire('Iga')
  expect((await act('konto', { kandydatId: again })).answer).toMatchObject({ blad: 'konto_wylaczone' })
  await server.documents.update(userPath(unused), { isBlocked: false })
  // The first round links the existing account to the new card, the second repeats the call on a
  // linked card. Both must send, as he has never signed in.
  for (let times = 0; times < 2; times++)
    expect((await act('konto', { kandydatId: again })).answer).toMatchObject({ zaproszenie: 'wyslane' })
  expect((await server.outbox())[0].to).toBe('iga@kelvo.example')
  expect((await candidate(again)).kontoAgenta).toMatchObject({ uid: unused, zaproszenie: { stan: 'wyslane' } })
  // A former card that is put right only now takes nothing from him.
  const isOpen = async (card: string) => {
    await server.documents.update([candidatesCollection, card], { etap: 'rezygnacja' })
    return !(await server.documents.find<UserProfile>(userPath(unused)))!.isBlocked
  }
  await server.documents.update([candidatesCollection, first], { etap: 'przyjety' })
  // The order counts. Withdrawing the former card leaves the account open because the newer card
  // holds it now; withdrawing the newer one then shuts it.
  expect([await isOpen(first), await isOpen(again)]).toEqual([true, false])

  // His wife applies with his address.
  const wife = await hire('Ewa')
  await act('dane', { kandydatId: wife, imie: 'Ewa', nazwisko: 'Nowa', email: people.agent.email })
  // The check names whose account has the address. Linking it needs that uid in `polacz`; without
  // it the call is refused, so two people are not joined by an address alone.
  const { inny } = (await act('konto', { kandydatId: wife, sprawdz: true })).answer as { inny: { uid: string } }
  expect(inny).toEqual({ uid: people.agent.uid, nazwa: 'agent' })
  expect((await act('konto', { kandydatId: wife })).answer).toMatchObject({ blad: 'email_zajety' })
  expect((await act('konto', { kandydatId: wife, polacz: inny.uid })).answer).toMatchObject({ ok: true })
  // With another address on the card the link to the agent's account must be dropped.
  await act('dane', { kandydatId: wife, imie: 'Ewa', nazwisko: 'Nowa', email: 'ewa@kelvo.example' })
  expect(await candidate(wife)).not.toHaveProperty('kontoAgenta')

  // From here on the office belongs to a structure whose policy is `zatwierdza`, so `konto`
  // answers `oczekuje` and the account waits for the director's decision. The cases above need the
  // office without it.
  const director = await server.addPerson('director', { orgId: 'glowne', strukturaId: 'north' })
  await server.documents.set(['struktury', 'north'], { nazwa: 'Północ', biura: ['biuro'], biuroDyrektora: 'glowne' })
  const politykaStruktury = { dodawanieAgentow: 'zatwierdza', strukturaId: 'north', nazwa: 'Północ' }
  await server.documents.update(organizationPath('biuro'), { strukturaId: 'north', politykaStruktury })
  const decide = (akcja: string, body: object = {}) =>
    server.call(director, 'strukturaZarzadzaj', { akcja, strukturaId: 'north', ...body })
  // Takes the first request that still waits and throws when there is none, so it tells requests
  // apart only while a single one is open.
  const waiting = async () =>
    ((await decide('wnioskiAgentow')).answer.wnioski as { id: string; stan: string }[]).find(
      ({ stan }) => stan === 'oczekuje',
    )!.id

  const asked = await hire('Beata')
  expect((await act('konto', { kandydatId: asked })).answer).toMatchObject({ oczekuje: true })
  await decide('odrzucAgenta', { wniosekId: await waiting(), powod: 'Nie teraz' })
  // A refusal leaves its reason on the card and removes `wniosekAgenta`, which lets the manager
  // ask again below.
  const refused = await candidate(asked)
  expect(refused).toMatchObject({ odmowaKonta: { powod: 'Nie teraz' } })
  expect(refused).not.toHaveProperty('wniosekAgenta')
  expect(refused.historia.at(-1)).toMatchObject({ kto: director.email, co: expect.stringContaining('Nie teraz') })
  expect((await act('konto', { kandydatId: asked })).answer).toMatchObject({ oczekuje: true })
  await decide('zatwierdzAgenta', { wniosekId: await waiting() })
  // `kto` is the director who agreed, not the manager who asked.
  expect((await candidate(asked)).kontoAgenta).toMatchObject({ email: 'beata@kelvo.example', kto: director.email })

  // Whoever changes his mind before he has signed in finds his account shut, until he is hired after all.
  const { uid: beata } = (await candidate(asked)).kontoAgenta!
  const signedIn = (uid: string) =>
    server.documents.add([loginHistoryCollection], { uid, email: 'beata@kelvo.example', orgId: 'biuro' })
  // A sign-in with the same address under another uid must not count as hers. The three stages
  // that follow still shut and open the account; only the entry with her own uid ends that.
  await signedIn('who had her address before')
  const isShut = async (etap: string) => {
    await server.documents.update([candidatesCollection, asked], { etap })
    return (await server.documents.find<UserProfile>(userPath(beata)))!.isBlocked
  }
  expect([await isShut('rezygnacja'), await isShut('odrzucony'), await isShut('przyjety')]).toEqual([true, true, false])
  await signedIn(beata)
  expect(await isShut('rezygnacja')).toBe(false)

  // Whoever is no longer hired gets no account, and whoever was forgotten leaves no request.
  const requests = () => server.documents.list<WniosekAgenta>([agentRequestsCollection])
  const celina = await hire('Celina')
  await act('konto', { kandydatId: celina })
  const wniosekId = await waiting()
  // Correcting the card while a request waits has to reach the request too, or the director would
  // approve the old address.
  await act('dane', { kandydatId: celina, imie: 'Celina', nazwisko: 'Nowa', email: 'celina.nowa@kelvo.example' })
  expect((await requests()).find(({ id }) => id === wniosekId)).toMatchObject({ email: 'celina.nowa@kelvo.example' })
  await act('odmowa', { kandydatId: celina, powod: 'Inny powód' })
  // The candidate was rejected after the request had been made, so approving it fails and no
  // account appears under her address.
  expect((await decide('zatwierdzAgenta', { wniosekId })).answer).toMatchObject({ kod: 'wniosek' })
  expect(await server.accounts.findByEmail('celina.nowa@kelvo.example')).toBeNull()

  // One refused and one open request exist when the candidate is deleted, and both have to go with
  // him.
  const dorota = await hire('Dorota')
  await act('konto', { kandydatId: dorota })
  await decide('odrzucAgenta', { wniosekId: await waiting(), powod: '' })
  await act('konto', { kandydatId: dorota })
  await server.call(people.manager, '/api/rekrutacja/usun', { kandydatId: dorota })
  expect((await requests()).filter(({ imie }) => imie === 'Dorota')).toEqual([])
  // A request whose candidate no longer exists, as if the deletion had missed it. The nightly job
  // must clear it away.
  const left = { kandydatId: dorota, imie: 'Dorota', stan: 'odrzucony', strukturaId: 'north' }
  await server.documents.set([agentRequestsCollection, 'left'], left)
  await server.jobs.runTimed(new Date(Date.now() + 2 * 86_400_000))
  expect((await requests()).filter(({ imie }) => imie === 'Dorota')).toEqual([])

  // The director may make the account himself.
  const [filip, namesake] = [await hire('Filip'), await hire('Filipa')]
  // The second card now has Filip's address under another name. The account that the director
  // makes must be linked by name and address together, so only Filip's card gets it.
  await act('dane', { kandydatId: namesake, imie: 'Anna', nazwisko: 'Nowa', email: 'filip@kelvo.example' })
  const account = { imie: 'Filip', nazwisko: 'Nowy', email: 'filip@kelvo.example', orgId: 'biuro' }
  expect((await decide('dodajAgenta', account)).answer).toMatchObject({ zaproszenie: 'wyslane' })
  expect((await candidate(filip)).kontoAgenta).toMatchObject({ email: 'filip@kelvo.example', kto: director.email })
  expect(await candidate(namesake)).not.toHaveProperty('kontoAgenta')
})

test('a CV in which a model finds nothing has not been read', async () => {
  // An empty object is valid JSON, so parsing alone would let it through; finding no facts has to
  // be an error of its own.
  const ai = { readImages: async () => '{}' } as Partial<AiModel> as AiModel
  await expect(readCvFacts(ai, Buffer.from('%PDF-1.4'))).rejects.toThrow('nothing was found')
})
