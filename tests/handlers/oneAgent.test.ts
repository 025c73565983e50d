// One agent goes the whole way: alone, into an office, its manager, to another office, switched off, deleted. After each
// step his clients, sales, appointments, licences, requests and links must be where he and his offices look for them.
import { afterAll, beforeAll, expect, test } from 'vitest'
import { where } from '@/core/database/documents'
import { leadVisibility } from '@/core/leads/leadAccess'
import { isCountedClient } from '@/core/leads/leadVocabulary'
import * as paths from '@/core/database/paths'
import type { CelSprzedazy } from '@/core/records/goal'
import type { Lead, LeadFields } from '@/core/records/lead'
import type { ProfilPolecajacego } from '@/core/records/referrer'
import type { LeftBehind, NotatkaMenadzera, PodsumowanieTygodnia, UprawnieniaAgenta } from '@/core/records/team'
import type { UserProfile } from '@/core/records/user'
import { kluczMiesiaca, tydzienPodsumowania } from '@/core/time/periods'
import { isoDateInDays, nowIso } from '@/core/time/today'
import { toFullLead } from '@/leads/leadData'
import { saleChanges } from '@/leads/sale/saleChanges'
import { getReportStats } from '@/reports/getReportStats'
import { obliczWynikiZespolu } from '@/reports/team/teamResults'
import { filesOfOffice } from '@server/files/filesOfOffice'
import type { TestPerson } from '@server/testing/startTestServer'
import { startTestOffice, type TestOffice } from '../support/testOffice'

/**
 * One server serves all tests here and nothing is reset between them, so what one test leaves in
 * an office is still there for the next.
 */
let server: TestOffice
let owner: TestPerson
let ewa: TestPerson
let managers: Record<string, TestPerson>

beforeAll(async () => {
  server = await startTestOffice()
  await server.documents.set(paths.organizationPath('drugie'), { name: 'Drugie' })
  owner = await server.addPerson('owner', { orgId: 'head', role: 'Administrator Systemu' })
  // Without a profile Ewa belongs to no office yet; hers comes into being when she registers in
  // the first test.
  ewa = await server.addPerson('Ewa', null)
  managers = {
    biuro: await server.addPerson('Maria', { role: 'Manager Zespołu' }),
    drugie: await server.addPerson('Marek', { role: 'Manager Zespołu', orgId: 'drugie' }),
  }
})
afterAll(() => server.close())

/**
 * Reads and writes as the given person, so rights decide the outcome: further down the same query
 * gives Marek nothing and Ewa her document. Calls on server.documents directly serve to set things
 * up or to look at what is stored.
 */
const as = (person: TestPerson) => server.documentsOf(person)
const profileOfEwa = () => server.documents.find<UserProfile>(paths.userPath(ewa.uid))
const move = (orgId: string) => server.call(owner, 'adminKonto', { uid: ewa.uid, akcja: 'przenies', orgId })

async function addClient(name: string, fields: LeadFields = {}) {
  // The office is read afresh for each client, as it changes with each move. Fields given by the
  // caller are spread last and win over it.
  const { orgId } = (await profileOfEwa())!
  return server.addLead(ewa, { name, orgId, ...fields })
}

async function sell(leadId: string, premium: number, seller = ewa) {
  // A premium of 1000 becomes the amount "1000.00" and the monthly amount "1000". The empty texts
  // merely complete the record.
  const sale = {
    ...{ amount: premium.toFixed(2), monthlyAmount: String(premium), paymentFrequency: 'annual' as const },
    ...{ insurer: 'Warta', product: 'Dom', policyNumber: '', startDate: '', endDate: '' },
    ...{ durationLabel: '1 rok', strategicNotes: '' },
  }
  // The changes are worked out from the client as stored now, so a second sale adds to the first:
  // 1000 and later 300 for Anna both count in her own figures.
  const lead = await server.storedLead(leadId)
  await (await as(seller)).update(paths.leadPath(leadId), saleChanges(lead, sale, seller))
}

async function clientsOf(person: TestPerson): Promise<Lead[]> {
  // Role and office come from the stored profile and not from the person object, which keeps what
  // it was created with. A change of role therefore shows in the very next call.
  const profile = await server.documents.find<UserProfile>(paths.userPath(person.uid))
  const { orgId, role } = profile!
  const visible = leadVisibility({ ...person, orgId, widziCaleBiuro: role === 'Manager Zespołu' })
  const leads = await (await as(person)).list<LeadFields>([paths.leadsCollection], [visible])
  return leads.map(toFullLead).filter(isCountedClient)
}
const namesOf = async (person: TestPerson) => (await clientsOf(person)).map(({ name }) => name).toSorted()

/** The year's premium of an office, and by whom it was sold. */
async function soldBy(office: string, manager = managers[office]) {
  // Staff are those whose profile names this office today. Whoever has moved away or been deleted
  // is missing here, though clients in the office may still carry her name.
  const staff = await server.documents.list<UserProfile>(paths.dataPath(paths.usersCollection), [
    where('orgId', '==', office),
  ])
  const ludzie = staff.map((person) => ({ ...person, name: person.name ?? '', role: '', orgId: office }))
  const { razem, lista, nadalU } = obliczWynikiZespolu({
    karty: await clientsOf(manager),
    ludzie,
    orgId: office,
  })
  // Undefined means that Ewa is not among the staff, which differs from 0, a member without sales
  // counted for this office. The checks below rely on that difference.
  const hers = lista.find(({ osoba }) => osoba.id === ewa.uid)
  return { total: razem.skladka, hers: hers?.skladka, nadalU }
}

/**
 * Her own report for this month, over the clients she can see herself. It follows her through
 * every office, so it may exceed what any office counts for her.
 */
async function ownFigures() {
  const { orgId } = (await profileOfEwa())!
  const people = [{ id: ewa.uid, email: ewa.email, name: 'Ewa' }]
  const scope = { isActuallyAdminMode: false, selectedAgentFilter: 'all', user: ewa }
  return getReportStats({ people, orgId, leads: await clientsOf(ewa), reportPeriod: 'this_month', ...scope })
    .totalPremium
}

// The steps build on each other: every sum and list of names below includes what earlier steps
// left behind, so a step cannot be moved or dropped without recounting the later ones.
test("a person takes along what is his, and leaves what is the office's", async () => {
  // Alone

  await server.call(ewa, 'registerOrgAndProfile', { accountType: 'individual', name: 'Ewa' })
  const solo = (await profileOfEwa())!.orgId!
  expect(solo).toBe(`ind_${ewa.uid}`)
  const [anna, bartek] = [await addClient('Anna'), await addClient('Bartek')]
  await sell(anna, 1000)
  // Consent, request and analysis hang on the client, and each carries a copy of the office id
  // which has to change when the client moves.
  const aboutAnna = { leadId: anna, orgId: solo, agentUid: ewa.uid }
  const consent = await server.documents.add([paths.consentsCollection], { ...aboutAnna, email: 'anna@poczta.example' })
  const request = await server.documents.add([paths.panelRequestsCollection], { ...aboutAnna, status: 'nowa' })
  const analysis = await server.documents.add([paths.needsAnalysesCollection], { ...aboutAnna, wersja: 1 })
  const polls = { orgId: solo, ownerUid: ewa.uid, status: 'open', participants: [] }
  const poll = await server.documents.add([paths.officePollsCollection], { ...polls, leadId: anna })
  const entries = paths.dataPath(paths.globalCalendarCollection)
  // An entry three days ahead, so still to come at each move. Whom and what it concerns is given
  // by the caller, and this decides later whether it goes along.
  const plan = (fields: object) =>
    server.documents.add(entries, { user: ewa.email, date: isoDateInDays(3), completed: false, topic: 'X', ...fields })
  const visit = await plan({ orgId: solo, leadIds: [anna] })
  const osoba = { imie: 'Roman', nazwisko: 'Kos', telefon: '601100200', email: '', firma: '', nip: '' }
  const wynagrodzenie = { typ: 'procent_skladki', wartosc: '10', warunek: 'po_zawarciu', opis: '' }
  await server.call(ewa, 'polecajacyMenadzer', { akcja: 'dodaj', ...osoba, wynagrodzenie })
  const [{ kod: k }] = await server.documents.list<ProfilPolecajacego>([paths.referrersCollection])
  /** Her referrer's link, as a client follows it. */
  const leaveContact = async (nazwisko: string, telefon: string) => {
    // Called with null, so nobody is signed in, as for a real visitor. First name and surname make
    // up the client's name, hence "Ola Lis" in the lists below.
    const klient = { imie: 'Ola', nazwisko, telefon, temat: 'Dom', notatka: '', email: '', miejscowosc: '' }
    return (await server.call(null, '/api/polecam/klient', { k, czasMs: 60_000, klient, zgodaTelefon: true })).status
  }

  // The path holds the id of her solo office and is expected unchanged after the move, so the
  // office of a file cannot be told from its folder.
  const scan = `documents/${solo}/${anna}/1_skan.pdf`
  await server.files.save(scan, Buffer.from('x'))

  // Into an office

  expect((await server.call(owner, 'adminKonto', { uid: ewa.uid, akcja: 'zabiera' })).answer).toMatchObject({
    klienci: 2,
  })
  expect((await move('biuro')).status).toBe(200)
  // From working alone, the clients come along: she and her new manager see the same two.
  expect(await namesOf(ewa)).toEqual(['Anna', 'Bartek'])
  expect(await namesOf(managers.biuro)).toEqual(['Anna', 'Bartek'])
  const officeOf = async (...path: string[]) => (await server.documents.find<{ orgId: string }>(path))?.orgId
  expect(await officeOf(paths.consentsCollection, consent)).toBe('biuro')
  expect(await officeOf(paths.panelRequestsCollection, request)).toBe('biuro')
  expect(await officeOf(paths.needsAnalysesCollection, analysis)).toBe('biuro')
  expect(await officeOf(paths.officePollsCollection, poll)).toBe('biuro')
  expect(await officeOf(...entries, visit)).toBe('biuro')
  expect((await filesOfOffice(server, 'biuro')).map(({ path }) => path)).toEqual([scan])
  // Anna's 1000 was sold before Ewa joined, so the office counts 0 while her own report keeps it.
  // The 500 sold next counts for both: 500 there, 1500 here.
  expect(await soldBy('biuro')).toMatchObject({ total: 0, hers: 0 })
  expect(await ownFigures()).toBe(1000)
  await sell(bartek, 500)
  expect(await soldBy('biuro')).toMatchObject({ total: 500, hers: 500 })
  expect(await ownFigures()).toBe(1500)
  // The link handed out while she was alone still works, and the new client lands in the office
  // where she is now.
  expect(await leaveContact('Lis', '602200300')).toBe(200)
  expect(await namesOf(managers.biuro)).toEqual(['Anna', 'Bartek', 'Ola Lis'])

  // Its manager

  const about = { orgId: 'biuro', agentUid: ewa.uid }
  const week = [paths.weeklySummariesCollection, paths.weeklySummaryId(ewa.uid, tydzienPodsumowania())]
  // Both documents have the agent's uid as their id, so there is one path per agent whichever
  // office she is in. The same holds for the goal, whose id is made of agent and month.
  const [licences, note] = [paths.agentLicencesCollection, paths.managerNotesCollection].map((name) => [name, ewa.uid])
  const maria = await as(managers.biuro)
  // Reason and substitute are filled in so that the next office can be shown to receive the dates
  // without them.
  const nieobecnosci = [{ id: 'a', od: '2026-01-05', do: '2026-01-09', powod: 'Szpital', zastepstwo: 'Jan' }]
  await maria.set(licences, { ...about, rejestrNumer: '11223344/A', nieobecnosci })
  await maria.set(note, { ...about, tekst: 'Chce zostać menadżerką' })
  const goal = [paths.goalsCollection, paths.idCeluAgenta(ewa.uid, kluczMiesiaca())]
  const ofMonth = { typ: 'agent', agentUid: ewa.uid, miesiac: kluczMiesiaca(), zaktualizowano: nowIso() }
  await maria.set(goal, { ...ofMonth, orgId: 'biuro', skladka: 5000, ustawil: managers.biuro.uid })
  await (await as(ewa)).set(week, { ...about, tydzien: tydzienPodsumowania(), nastroj: 4 })
  // The manager's reply is added to a summary which must exist already, so Ewa writes hers first.
  await maria.update(week, { odpowiedz: { tekst: 'Brawo', kto: managers.biuro.uid, kiedy: nowIso() } })
  const jan = await server.addPerson('Jan')
  // Darek is Jan's client. He appears in Ewa's list once she is manager and vanishes when she is
  // an agent again, which tells the two views apart.
  await server.addLead(jan, { name: 'Darek' })
  await server.documents.update(paths.userPath(ewa.uid), { role: 'Manager Zespołu' })
  expect(await namesOf(ewa)).toEqual(['Anna', 'Bartek', 'Darek', 'Ola Lis'])

  // An agent again, in another office

  await server.documents.update(paths.userPath(ewa.uid), { role: 'Doradca' })
  // Three entries part ways at the move: the visit concerns a client who stays, the dentist
  // concerns nobody else and goes with her, and the third stays because a colleague takes part.
  const dentist = await plan({ orgId: 'biuro' })
  const ofTeam = await plan({ orgId: 'biuro', participants: [jan.email] })
  const unsigned = { orgId: 'biuro', ownerUid: ewa.uid, status: 'sent', leadId: anna }
  await server.documents.add([paths.officeDocumentsCollection], unsigned)
  const rhythm = { orgId: 'biuro', bossUid: ewa.uid, active: true }
  const template = await server.documents.add([paths.officeRecurringCollection], rhythm)
  await move('drugie')
  expect(await officeOf(paths.officeRecurringCollection, template)).toBe('drugie')
  // Unlike the move from working alone, this one leaves the clients with the office. She still
  // sees her three, while the new manager sees none of them.
  expect(await namesOf(ewa)).toEqual(['Anna', 'Bartek', 'Ola Lis'])
  expect(await namesOf(managers.drugie)).toEqual([])
  const offices = await Promise.all([visit, dentist, ofTeam].map((id) => officeOf(...entries, id)))
  expect(offices).toEqual(['biuro', 'drugie', 'biuro'])
  const marek = await as(managers.drugie)
  const begun = [
    [paths.officePollsCollection, 'cancelled'],
    [paths.officeDocumentsCollection, 'signed'],
  ] as const
  // What she began about Anna stays out of her new manager's sight, yet she must still be able to
  // find it and bring it to an end herself.
  for (const [collection, status] of begun) {
    const hers = [where('ownerUid', '==', ewa.uid)]
    expect(await marek.list([collection], hers)).toEqual([])
    const [{ id }] = await (await as(ewa)).list([collection], hers)
    await (await as(ewa)).update([collection, id], { status })
  }
  expect(await marek.find<UprawnieniaAgenta>(licences)).toMatchObject({
    ...{ rejestrNumer: '11223344/A', nieobecnosci: [{ od: '2026-01-05', powod: '', zastepstwo: '' }] },
  })
  // Compared as a whole rather than in part, so a reply by the former manager left in the summary
  // would fail here.
  expect(await marek.find<PodsumowanieTygodnia>(week)).toEqual({
    ...{ id: week[1], orgId: 'drugie', agentUid: ewa.uid, tydzien: tydzienPodsumowania(), nastroj: 4 },
  })
  await marek.set(note, { orgId: 'drugie', agentUid: ewa.uid, tekst: 'Nowa' }, { merge: true })
  // Same path as the goal of 5000 set by the first office. Each office must later find its own
  // value again, so the move has to keep them apart.
  await marek.set(goal, { ...ofMonth, orgId: 'drugie', skladka: 700, ustawil: managers.drugie.uid })
  await sell(anna, 300)
  // Anna stayed in the first office, so the new 300 counts there: 500 + 300 = 800. Ewa is no
  // longer on its staff, and nadalU reports 3 clients still under her address: Anna, Bartek and
  // Ola Lis. Her own report reaches 1000 + 500 + 300 = 1800.
  expect(await soldBy('biuro')).toEqual({ total: 800, hers: undefined, nadalU: { [ewa.email]: 3 } })
  expect(await soldBy('drugie')).toMatchObject({ total: 0, hers: 0 })
  expect(await ownFigures()).toBe(1800)
  expect(await leaveContact('Sum', '603200300')).toBe(200)
  expect(await namesOf(managers.drugie)).toEqual(['Ola Sum'])

  // Its manager too, she works on with the clients whom she kept

  await server.documents.update(paths.userPath(ewa.uid), { role: 'Manager Zespołu' })
  // The manager's view has to join two sets: the clients of her office, here Ola Sum, and those
  // still hers in the former one. Darek, Jan's client there, must not show.
  expect(await namesOf(ewa)).toEqual(['Anna', 'Bartek', 'Ola Lis', 'Ola Sum'])
  await server.documents.update(paths.userPath(ewa.uid), { role: 'Doradca' })

  // And once back, for a day

  await move('biuro')
  expect((await maria.find<NotatkaMenadzera>(note))?.tekst).toBe('Chce zostać menadżerką')
  expect((await maria.find<CelSprzedazy>(goal))?.skladka).toBe(5000)
  // Back on the staff she is credited with all 800, including the 300 sold while she belonged to
  // the other office.
  expect(await soldBy('biuro')).toMatchObject({ total: 800, hers: 800 })
  await move('drugie')
  expect((await marek.find<NotatkaMenadzera>(note))?.tekst).toBe('Nowa')
  expect((await marek.find<CelSprzedazy>(goal))?.skladka).toBe(700)

  // Switched off

  await server.call(owner, 'adminKonto', { uid: ewa.uid, akcja: 'zawies' })
  const question = { akcja: 'zostawia', uidy: [ewa.uid] }
  const left = async (asker: TestPerson) =>
    (await server.call(asker, '/api/rekrutacja/menadzer', question)).answer.zostawia as Record<string, LeftBehind>
  // The answer depends on who asks: the owner counts her clients in both offices, 3 + 1 = 4, a
  // manager those in his own, here Ola Sum.
  expect((await left(owner))[ewa.uid].klienci).toBe(4)
  expect((await left(managers.drugie))[ewa.uid].klienci).toBe(1)
  expect(await leaveContact('Rak', '604200300')).toBe(404)

  // Deleted

  await (await as(owner)).delete(paths.userPath(ewa.uid))
  // Deleting the profile removes no client; each stays in the office where it was.
  expect(await namesOf(managers.biuro)).toEqual(['Anna', 'Bartek', 'Darek', 'Ola Lis'])
  expect(await namesOf(managers.drugie)).toEqual(['Ola Sum'])
  expect(await soldBy('biuro')).toMatchObject({ total: 800, hers: undefined })
  // Handing Anna to Jan leaves the office's total at 800 but takes her off the count under Ewa's
  // address, from 3 to 2.
  await maria.update(paths.leadPath(anna), { agentUid: jan.uid })
  expect(await namesOf(jan)).toEqual(['Anna', 'Darek'])
  expect(await soldBy('biuro')).toMatchObject({ total: 800, nadalU: { [ewa.email]: 2 } })
})

test('whoever was switched off by her office finds its clients nowhere else', async () => {
  const iga = await server.addPerson('Iga')
  const left = await server.addLead(iga, { name: 'Zofia' })
  const administer = (said: object) => server.call(owner, 'adminKonto', { uid: iga.uid, ...said })
  await administer({ akcja: 'zawies' })
  expect((await administer({ akcja: 'przenies', orgId: 'drugie' })).status).toBe(200)
  // The queue is worked by hand, so that whatever the two calls put into it is done before the
  // checks.
  await server.jobs.workQueue()

  expect(await namesOf(managers.biuro)).toContain('Zofia')
  // The client stays in the office with both agent fields emptied, so it follows nobody to the
  // second office.
  expect(await server.storedLead(left)).toMatchObject({ orgId: 'biuro', agentUid: '', agentEmail: '' })
})

// The first row keeps the office id given at registration; the second replaces it with one not
// built from her uid, so the code may not rely on that form.
test.each([
  ['registered', ''],
  ['been entered by the owner', 'ind_ola4711'],
])(
  'who has %s to work alone becomes the head of an office of her own, with all that she has sold',
  async (_, ofOwner) => {
    const ola = await server.addPerson(`Ola${ofOwner}`, null)
    await server.call(ola, 'registerOrgAndProfile', { accountType: 'individual', name: 'Ola Żak' })
    if (ofOwner) await server.documents.update(paths.userPath(ola.uid), { orgId: ofOwner })
    const profile = async () => (await server.documents.find<UserProfile>(paths.userPath(ola.uid)))!
    const { orgId } = await profile()
    const client = await server.addLead(ola, { name: 'Piekarnia', orgId, clientType: 'Instytucja' })
    await sell(client, 900, ola)
    await (await as(ola)).update(paths.userPath(ola.uid), { ofertaKlienta: { leasing: true } })
    const board = { epics: [], tasks: [], staticNotes: [], lastChange: 1, lastUpdateBy: 'Ola' }
    await (await as(ola)).set(paths.dataPath(paths.devBoardsCollection, paths.soloBoardId(ola.uid)), board)
    const tresc = 'Umowa z {polecajacy}: {wynagrodzenie_zdanie}'
    await server.call(ola, 'polecajacyMenadzer', { akcja: 'zapiszWzorUmowy', tresc })
    const goal = { orgId, typ: 'agent', agentUid: ola.uid, skladka: 5000, ustawil: ola.uid }
    // This month and a later one. No month has more than 31 days, so 32 days ahead is never the
    // same month, though it may skip one: 31 January leads to March.
    const months = [kluczMiesiaca(), isoDateInDays(32).slice(0, 7)]
    const goalPath = (miesiac: string) => [paths.goalsCollection, paths.idCeluAgenta(ola.uid, miesiac)]
    for (const miesiac of months)
      await (await as(ola)).set(goalPath(miesiac), { ...goal, miesiac, zaktualizowano: nowIso() })

    const away = { userUid: ola.uid, kind: 'Urlop', to: isoDateInDays(5) }
    const ofSolo = [paths.officeDocumentsCollection, paths.officeKnowledgeCollection, paths.absencesCollection]
    // One set of fields goes into all three collections, so a single loop can write them and
    // another can recognise them by kind.
    for (const name of ofSolo) await server.documents.add([name], { orgId, createdBy: ola.email, ...away })

    const found = () => server.call(owner, 'adminKonto', { uid: ola.uid, akcja: 'zalozBiuro' })
    // She may not found the office herself; the refusal comes first, while there is still
    // something to found.
    expect((await server.call(ola, 'adminKonto', { uid: ola.uid, akcja: 'zalozBiuro' })).status).toBe(403)
    expect((await found()).status).toBe(200)
    await (await as(owner)).update(paths.userPath(ola.uid), { role: 'Manager Zespołu' })
    await server.jobs.workQueue(new Date())
    const office = (await profile()).orgId!
    for (const miesiac of months)
      expect(await server.documents.find(goalPath(miesiac))).toMatchObject({ orgId: office, skladka: 5000 })
    expect(await server.documents.find(paths.organizationPath(office))).toMatchObject({
      ...{ name: 'Ola Żak', ownerEmail: ola.email, status: 'active', ofertaKlienta: { leasing: true } },
    })
    const ofOffice = [where('orgId', '==', office)]
    for (const name of ofSolo) expect(await (await as(ola)).list([name], ofOffice)).toMatchObject([{ kind: 'Urlop' }])
    expect(await server.documents.list([paths.referrerTemplatesCollection], ofOffice)).toMatchObject([{ tresc }])
    // Her board was stored under an id made from her uid and is now looked for under the id of the
    // office.
    expect(await (await as(ola)).find(paths.dataPath(paths.devBoardsCollection, office))).toMatchObject(board)
    expect(await server.storedLead(client)).toMatchObject({ orgId: office, cameFrom: { orgId } })
    // All 900 counts at once, although it was sold while she was alone. In an office she merely
    // joined, such sales counted 0.
    expect(await soldBy(office, ola)).toMatchObject({ total: 900 })

    // Founding a second time must change nothing: she stays in the office she already heads.
    await found()
    expect((await profile()).orgId).toBe(office)
  },
)
