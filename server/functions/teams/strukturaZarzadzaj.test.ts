/*
 * Tests strukturaZarzadzaj through a test server: structures that group offices, the policy they
 * impose on them, and how new agents are added or asked for. All tests share one server with its
 * people and offices, so what one leaves behind the next one meets. The tests of the first group
 * therefore dissolve the structures they make, as an office can be in one only, while the second
 * group keeps a single structure throughout. Results are checked both in the answers and in the
 * stored records.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { where } from '@/core/database/documents'
import {
  agentRequestsCollection,
  auditLogsCollection,
  candidatesCollection,
  dataPath,
  messagesCollection,
  organizationPath,
  userPath,
  usersCollection,
} from '@/core/database/paths'
import type { WniosekAgenta } from '@/core/records/agentRequest'
import type { ChatMessage } from '@/core/records/messages'
import type { Organization } from '@/core/records/organization'
import type { UserProfile } from '@/core/records/user'
import { poolId, poolPath } from '../../money/pools'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'

/**
 * Both are filled in beforeAll, after the tests have been collected. They can be read inside a
 * test, but not in a table for test.each, which therefore names people by plain strings.
 */
let server: TestServer
const people: Record<string, TestPerson> = {}

beforeAll(async () => {
  server = await startTestServer()
  // The protection starts switched on everywhere, so that a policy which turns it off can be seen
  // to have worked.
  for (const orgId of ['lipowa', 'polna', 'obca']) {
    await server.documents.set(organizationPath(orgId), { name: orgId, ochronaDanychAgentow: true })
  }
  // The director's own office is lipowa. It joins a structure when he is put at its head, whereas
  // polna has to be added by name.
  const profiles: Record<string, Partial<UserProfile>> = {
    owner: { role: 'Administrator Systemu', orgId: 'kelvo-main' },
    director: { role: 'Manager Zespołu', orgId: 'lipowa' },
    manager: { role: 'Manager Zespołu', orgId: 'polna' },
    stranger: { role: 'Manager Zespołu', orgId: 'obca' },
    agent: { orgId: 'polna' },
  }
  for (const [name, profile] of Object.entries(profiles)) people[name] = await server.addPerson(name, profile)
})
afterAll(() => server.close())

/**
 * The action's own fields are spread beside akcja, which tells the function what to do.
 */
const ask = (person: string, akcja: string, more: object = {}) =>
  server.call(people[person], 'strukturaZarzadzaj', { akcja, ...more })
const officeOf = (orgId: string) => server.documents.find<Organization>(organizationPath(orgId))
/**
 * The address is compared exactly, so it must be given in lower case, as accounts are stored.
 * Where nobody has it, the result is undefined.
 */
const accountOf = async (email: string) =>
  (await server.documents.list<UserProfile>(dataPath(usersCollection), [where('email', '==', email)]))[0]

/**
 * Adding is checked here already, so that an office still held by another structure stops the test
 * at once and not at some later, puzzling line.
 */
async function newStructure(...offices: string[]): Promise<string> {
  const { answer } = await ask('owner', 'utworz', { nazwa: 'Zachód' })
  const strukturaId = (answer.struktura as { id: string }).id
  for (const orgId of offices)
    expect(await ask('owner', 'dodajBiuro', { strukturaId, orgId })).toMatchObject({ status: 200 })
  return strukturaId
}

/**
 * Valid as it stands, but without email and office, which each call adds. In the table of refusals
 * below the row's own fields can then be what is at fault.
 */
const person = { imie: 'Ola', nazwisko: 'Nowa', telefon: '600100300' }

describe('a structure', () => {
  test('is made, staffed and dissolved by the owner alone; an office is in one at most', async () => {
    const first = await newStructure('polna')
    const second = await newStructure()
    // An office already in a structure is refused, not moved over.
    expect(await ask('owner', 'dodajBiuro', { strukturaId: second, orgId: 'polna' })).toMatchObject({ status: 409 })
    // The stranger manages obca, so the second row shows that a manager can't bring in even his
    // own office.
    for (const [akcja, more] of [
      ['utworz', { nazwa: 'Moja' }],
      ['dodajBiuro', { strukturaId: first, orgId: 'obca' }],
      ['ustawDyrektora', { strukturaId: first, email: people.stranger.email }],
      ['usun', { strukturaId: first }],
    ] as const) {
      expect(await ask('stranger', akcja, more)).toMatchObject({ status: 403 })
    }

    // The spaces and the capital are deliberate: the address has to be recognised in spite of
    // them. With the appointment lipowa comes under him too, beside polna.
    await ask('owner', 'ustawDyrektora', { strukturaId: first, email: ' Director@kelvo.example ' })
    expect((await server.identify(people.director.token))?.directedOffices.toSorted()).toEqual(['lipowa', 'polna'])
    // He heads the first structure already, and a second appointment doesn't replace that one.
    expect(await ask('owner', 'ustawDyrektora', { strukturaId: second, email: people.director.email })).toMatchObject({
      status: 409,
    })

    await ask('owner', 'usunBiuro', { strukturaId: first, orgId: 'polna' })
    expect(await officeOf('polna')).toMatchObject({ strukturaId: null, politykaStruktury: null })
    // Money in the pool keeps a structure from being dissolved: at 100 the answer is 409, at 0 it
    // goes through.
    const pool = poolPath(poolId('struktura', first))
    await server.documents.set(pool, { balance: 100 })
    expect(await ask('owner', 'usun', { strukturaId: first })).toMatchObject({ status: 409 })
    await server.documents.set(pool, { balance: 0 })
    await ask('owner', 'usun', { strukturaId: first })
    expect(await officeOf('lipowa')).toMatchObject({ strukturaId: null })
    // The token is the same as before, so the offices he directs must be worked out from the
    // present state and not from what held when he signed in.
    expect((await server.identify(people.director.token))?.directedOffices).toEqual([])
    await ask('owner', 'usun', { strukturaId: second })
  })

  test("imposes its policy on every office's own switches, and on one that joins later", async () => {
    const strukturaId = await newStructure('polna')
    await ask('owner', 'ustawDyrektora', { strukturaId, email: people.director.email })
    // Two values here must not get through: 'nonsens' is no known mode and comes back as null, and
    // the name 'X' gives way to the structure's own, 'Zachód'.
    const polityka = { ochronaNazwisk: false, polecajacy: 'menadzer', dodawanieAgentow: 'nonsens', nazwa: 'X' }
    const setPolicy = (who: string, more: object = {}) =>
      ask(who, 'ustawPolityke', { strukturaId, polityka: { ...polityka, ...more } })

    // He manages an office in the structure but doesn't head it, which isn't enough.
    expect(await setPolicy('manager')).toMatchObject({ status: 403 })
    // This is refused as a whole, unlike the unknown mode above, which is merely dropped.
    expect(await setPolicy('director', { wymagaj2FA: true })).toMatchObject({ status: 400 })
    const partner = { id: 'a', nazwa: 'A', zakres: 'inne', opis: '', telefon: '', rodzaje: [] }
    // The partner is otherwise valid, so the link alone is at fault: a script, plain http, and an
    // https address of 318 characters.
    for (const link of ['javascript:alert(1)', 'http://a.example', `https://a.example/${'x'.repeat(300)}`]) {
      expect(await setPolicy('director', { ofertaKlienta: { partnerzy: [{ ...partner, link }] } })).toMatchObject({
        status: 400,
      })
    }
    // A refused policy must leave no trace in the offices, so the switch still stands as it was
    // set at the start.
    expect((await officeOf('polna'))?.ochronaDanychAgentow).toBe(true)

    expect(await setPolicy('director')).toMatchObject({ answer: { polityka: { dodawanieAgentow: null } } })
    // Names one field only. What the director set before has to stay in force, as the checks below
    // still expect it.
    await ask('owner', 'ustawPolityke', { strukturaId, polityka: { rodzajeSprzedazy: ['life'] } })
    // How the policy shows in an office's own switches: 'menadzer' becomes two of them, not off
    // but for managers only, and ochronaNazwisk false turns ochronaDanychAgentow off.
    const felt = {
      ochronaDanychAgentow: false,
      polecajacyWylaczone: false,
      polecajacyTylkoMenadzer: true,
      politykaStruktury: { ochronaNazwisk: false, nazwa: 'Zachód', strukturaId },
    }
    for (const orgId of ['polna', 'lipowa']) expect(await officeOf(orgId)).toMatchObject(felt)
    expect(await server.documents.list([auditLogsCollection], [where('orgId', '==', 'polna')])).toContainEqual(
      expect.objectContaining({ action: 'POLITYKA_STRUKTURY', user: people.director.email }),
    )
    // It joins after the policy was set, and must get it without anyone setting it again.
    await ask('owner', 'dodajBiuro', { strukturaId, orgId: 'obca' })
    expect(await officeOf('obca')).toMatchObject(felt)
    await ask('owner', 'usun', { strukturaId })
  })

  test('gives an office its own choice back, when it is no longer imposed or the office leaves', async () => {
    const strukturaId = await newStructure('polna')
    const own = { polecajacyWylaczone: false, polecajacyTylkoMenadzer: true, ochronaDanychAgentow: true }
    await server.documents.update(organizationPath('polna'), own)
    const impose = (polityka: object) => ask('owner', 'ustawPolityke', { strukturaId, polityka })

    // Two are imposed in a row, so that what comes back later is shown to be the office's own
    // choice and not the policy before.
    await impose({ polecajacy: 'wszyscy' })
    await impose({ polecajacy: 'wylaczone', ochronaNazwisk: false })
    expect(await officeOf('polna')).toMatchObject({ polecajacyWylaczone: true, ochronaDanychAgentow: false })
    // Null lifts this one rule: polecajacy returns to the office's choice, while the protection
    // stays off as imposed.
    await impose({ polecajacy: null })
    expect(await officeOf('polna')).toMatchObject({ ...own, ochronaDanychAgentow: false })
    // What it decides itself again, no earlier choice replaces.
    await server.documents.update(organizationPath('polna'), { polecajacyTylkoMenadzer: false })
    // On leaving, the protection returns to true, as it was still imposed. The switch just set to
    // false must stay so, although the choice remembered from before was true.
    await ask('owner', 'usunBiuro', { strukturaId, orgId: 'polna' })
    expect(await officeOf('polna')).toMatchObject({ ...own, polecajacyTylkoMenadzer: false, politykaStruktury: null })
    await ask('owner', 'usun', { strukturaId })
  })

  test('keeps what two directors change at once, and shows one what he would replace of the other', async () => {
    const strukturaId = await newStructure('polna')
    await ask('owner', 'ustawDyrektora', { strukturaId, email: people.director.email })
    const partner = (id: string) => ({ id, nazwa: id, zakres: 'inne', opis: '', telefon: '', link: '', rodzaje: [] })
    // What is sent as przed is the state the director saw before his change. It stays null in each
    // call, so the second save acts as another director whose page was opened before the first
    // save.
    const save = (polityka: object, more: object = {}) =>
      ask('director', 'ustawPolityke', {
        strukturaId,
        polityka,
        przed: { polecajacy: null, ofertaKlienta: null },
        ...more,
      })
    await save({ polecajacy: 'menadzer', ofertaKlienta: { partnerzy: [partner('a')] } })

    const second = { polecajacy: 'wylaczone', ofertaKlienta: { partnerzy: [partner('b')] } }
    const { zastapi } = (await save(second)).answer
    // Only polecajacy is reported, because one value would replace the other. The partners are no
    // conflict, since both lists can be joined.
    expect(zastapi).toEqual([{ place: '/polecajacy', theirs: 'menadzer' }])
    // Until he has agreed to the replacement, the first director's value stays.
    expect((await officeOf('polna'))?.politykaStruktury).toMatchObject({ polecajacy: 'menadzer' })
    // Sending the conflicts back as pokazane says that he has seen them. His value then wins, and
    // partner a is kept after his own b.
    expect((await save(second, { pokazane: zastapi })).answer.polityka).toMatchObject({
      polecajacy: 'wylaczone',
      ofertaKlienta: { partnerzy: [partner('b'), partner('a')] },
    })
    await ask('owner', 'usun', { strukturaId })
  })
})

describe('new agents', () => {
  // One structure serves the whole group. The mode outlasts the test that set it, so each test
  // imposes the one it needs before anything else.
  let strukturaId: string
  const impose = (dodawanieAgentow: string | null) =>
    ask('director', 'ustawPolityke', { strukturaId, polityka: { dodawanieAgentow } })
  const requests = async (who: string) =>
    (await ask(who, 'wnioskiAgentow', { strukturaId })).answer.wnioski as WniosekAgenta[]

  beforeAll(async () => {
    strukturaId = await newStructure('polna')
    await ask('owner', 'ustawDyrektora', { strukturaId, email: people.director.email })
  })

  // Each row gives who asks, the imposed mode, the fields that differ and the expected code. An
  // office outside the structure is refused even to the director, and a taken address counts as
  // taken in capitals too. Under 'zatwierdza' a manager may ask for his own polna, but not for
  // lipowa, though both are in the structure.
  test.each([
    ['director', null, { orgId: 'obca' }, 'biuro'],
    ['director', null, { imie: 'A', orgId: 'polna' }, 'imie'],
    ['director', null, { email: 'ola', orgId: 'polna' }, 'email'],
    ['director', null, { email: 'AGENT@kelvo.example', orgId: 'polna' }, 'email_zajety'],
    ['director', null, { email: 'owner@kelvo.example', orgId: 'polna' }, 'email_zajety'],
    ['manager', null, { orgId: 'polna' }, 'tryb'],
    ['manager', 'dyrektor', { orgId: 'polna' }, 'tylko_dyrektor'],
    ['manager', 'zatwierdza', { orgId: 'lipowa' }, 'brak_uprawnien'],
    ['agent', 'zatwierdza', { orgId: 'polna' }, 'brak_uprawnien'],
    ['stranger', 'zatwierdza', { orgId: 'obca' }, 'brak_uprawnien'],
  ])('%s under %s is refused %j: %s', async (who, mode, fields, kod) => {
    await impose(mode)
    // The row's fields come last, so they override the valid name and address before them.
    const { answer } = await ask(who, 'dodajAgenta', { strukturaId, ...person, email: 'ola@kelvo.example', ...fields })
    expect(answer).toMatchObject({ ok: false, kod })
  })

  test('the director adds one to any office, who gets a link for his password', async () => {
    await impose(null)
    // Typed with capitals, while both the account and the mail below must have it in lower case.
    const email = 'Jan.Nowy@kelvo.example'
    const added = await ask('director', 'dodajAgenta', { strukturaId, ...person, email, orgId: 'polna' })
    expect(added.answer).toMatchObject({ ok: true, zaproszenie: 'wyslane' })
    expect(await accountOf('jan.nowy@kelvo.example')).toMatchObject({
      role: 'Doradca',
      orgId: 'polna',
      name: 'Ola Nowa',
    })
    const [mail] = await server.outbox()
    expect(mail).toMatchObject({ to: 'jan.nowy@kelvo.example', text: expect.stringContaining('mode=resetPassword') })
  })

  test('a manager asks; the director approves once, or rejects with a reason', async () => {
    await impose('zatwierdza')
    const file = (email: string) => ask('manager', 'dodajAgenta', { strukturaId, ...person, email, orgId: 'polna' })
    expect((await file('ola@kelvo.example')).answer).toMatchObject({ ok: true })
    // The same address can't be asked for again while its request waits. The counts of two below
    // also show that this attempt left neither a request nor a message.
    expect((await file('ola@kelvo.example')).answer).toMatchObject({ kod: 'juz_zgloszony' })
    expect((await file('iga@kelvo.example')).answer).toMatchObject({ ok: true })
    const toDirector = where('recipientEmail', '==', people.director.email)
    const told = await server.documents.list<ChatMessage>(dataPath(messagesCollection), [toDirector])
    // Both requests use the same name, so both messages contain it. Matching against an array
    // checks its length as well.
    const namesAgent = { text: expect.stringContaining('Ola Nowa') }
    expect(told).toMatchObject([namesAgent, namesAgent])
    // The newest comes first, so ola's request, made before iga's, is the last of the two.
    const [second, first] = await requests('manager')
    expect(await requests('director')).toHaveLength(2)
    expect((await ask('stranger', 'wnioskiAgentow', { strukturaId })).answer).toMatchObject({ kod: 'brak_uprawnien' })
    expect(first).toMatchObject({
      email: 'ola@kelvo.example',
      stan: 'oczekuje',
      zglosil: 'manager',
      zRekrutacji: false,
    })
    // Asking alone creates no account; that waits for the approval.
    expect(await accountOf('ola@kelvo.example')).toBeUndefined()

    // Of a candidate whom recruitment has sent, the card follows.
    await server.documents.set([candidatesCollection, 'k1'], {
      ...{ etap: 'przyjety', email: 'ola@kelvo.example', wniosekAgenta: { kiedy: 'x' } },
    })
    // The manager's request had no candidate behind it, so the link is written straight into the
    // record.
    await server.documents.update([agentRequestsCollection, first.id], { kandydatId: 'k1' })

    const decide = (akcja: string, wniosekId: string, more: object = {}) =>
      ask('director', akcja, { strukturaId, wniosekId, ...more })
    // Whoever asked can't approve it himself.
    expect((await ask('manager', 'zatwierdzAgenta', { strukturaId, wniosekId: first.id })).status).toBe(403)
    // Both are sent before either is answered, so they compete for one request. Either may win,
    // hence the sort, but the other must get 409 and not make a second account.
    const approvals = await Promise.all([1, 2].map(() => decide('zatwierdzAgenta', first.id)))
    expect(approvals.map(({ status }) => status).sort()).toEqual([200, 409])
    // A decision is final: what was approved can't be rejected afterwards.
    expect((await decide('odrzucAgenta', first.id)).answer).toMatchObject({ kod: 'zalatwiony' })
    expect((await decide('odrzucAgenta', second.id, { powod: 'Za wcześnie' })).status).toBe(200)
    // A rejected request has no account behind it, so there is nobody to invite again.
    expect((await decide('ponowZaproszenie', second.id)).answer).toMatchObject({ kod: 'wniosek' })
    expect(await requests('manager')).toMatchObject([
      { stan: 'odrzucony', decyzja: { powod: 'Za wcześnie' } },
      { stan: 'zatwierdzony', zaproszenie: { stan: 'wyslane' } },
    ])

    const account = await accountOf('ola@kelvo.example')
    expect(account).toMatchObject({ orgId: 'polna', addedBy: people.director.email })
    const candidate = await server.documents.find([candidatesCollection, 'k1'])
    // The approval writes the new account on the candidate's card and removes the mark of the
    // waiting request.
    expect(candidate).toMatchObject({ kontoAgenta: { uid: account.id, zaproszenie: { stan: 'wyslane' } } })
    expect(candidate).not.toHaveProperty('wniosekAgenta')

    expect((await decide('ponowZaproszenie', first.id)).answer).toMatchObject({ zaproszenie: 'wyslane' })
    // Once the account belongs to another office, the old request no longer serves to send it an
    // invitation.
    await server.documents.update(userPath(account.id), { orgId: 'obca' })
    expect((await decide('ponowZaproszenie', first.id)).answer).toMatchObject({ kod: 'konto_zmienione' })
  })
})
