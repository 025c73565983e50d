/*
 * Deletes accounts on a running test server and checks what goes with them, what stays with the
 * office and who hears of it. `working` sets up a person with a client, files and private records,
 * and its `left` names what still exists. Later tests add money, helpers, moves between offices
 * and a newcomer who gets the address of a person who has left. The tests share one server, so
 * each keeps to its own names and offices.
 */
import { creditPool, poolId, shareOut } from '../../money/pools'
import { book } from '../../money/wallets'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { deleteAccountConfirmation } from '@/core/people/accountWords'
import { type Data, type Path, where } from '@/core/database/documents'
import {
  dataPath,
  goalsCollection,
  idCeluAgenta,
  leadIndexCollection,
  leadPath,
  organizationPath,
  userPath,
} from '@/core/database/paths'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import type { ChatMessage } from '@/core/records/messages'
import type { UserProfile } from '@/core/records/user'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'

let server: TestServer

beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.close())
// One test sets `Date.now` to a fixed later time; without this the tests after it would run by
// that clock.
afterEach(() => vi.restoreAllMocks())

/**
 * The right word is the default, so that only the test of a wrong one has to pass it.
 */
const deleteAccount = (person: TestPerson, confirm = deleteAccountConfirmation) =>
  server.call(person, 'deleteMyAccount', { confirm })

/** A person with a client, a client's file and private things. `left` tells which of them still exist. */
async function working(name: string, profile: Partial<UserProfile> & { orgId: string }) {
  const person = await server.addPerson(name, profile)
  const { uid, email } = person
  // The first three belong to the client and carry his id, which is the person's `name` here. The
  // others are bound to the person by his `uid` or address.
  const records: Record<string, [Path, object]> = {
    lead: [leadPath(name), { name: 'Klient', agentUid: uid, agentEmail: email, orgId: profile.orgId }],
    claim: [['szkody', name], { leadId: name, agentUid: uid, orgId: profile.orgId }],
    health: [['szkody', name, 'medyczne', 'opis'], {}],
    note: [dataPath('personal_notes', name), { user: email }],
    template: [['mail_templates_agents', `${uid}_powitanie`], {}],
    calendarLink: [['calendar_links', uid], {}],
    diagram: [['users', uid, 'diagramSaves', 'a'], {}],
    managersNote: [['notatki_menadzera', uid], { agentUid: uid, orgId: profile.orgId }],
    licences: [['uprawnienia_agentow', uid], { agentUid: uid, orgId: profile.orgId, ocDo: '2027-01-01' }],
  }
  for (const [path, data] of Object.values(records)) await server.documents.set(path, data)
  const files = { file: `documents/${profile.orgId}/${name}/1_polisa.pdf`, avatar: `avatars/${uid}_1` }
  for (const path of Object.values(files)) await server.files.save(path, Buffer.from('x'), uid)

  // The result has a fixed order: login, profile, index, then the records and the files as listed
  // above. `ofOffice` and `everything` are compared exactly and must keep that order.
  async function left(): Promise<string[]> {
    const found: Record<string, unknown> = {
      login: await server.accounts.findByEmail(email),
      profile: await server.documents.find(userPath(uid)),
      index: await server.documents.find([leadIndexCollection, name]),
    }
    for (const [thing, [path]] of Object.entries(records)) found[thing] = await server.documents.find(path)
    for (const [thing, path] of Object.entries(files)) found[thing] = await server.files.find(path)
    return Object.keys(found).filter((thing) => found[thing])
  }
  return { person, left }
}

/**
 * What an office keeps when somebody goes: the client with all that hangs on him, and the
 * licences. The private things, the manager's note, the login and the profile are missing on
 * purpose.
 */
const ofOffice = ['index', 'lead', 'claim', 'health', 'licences', 'file']
const everything = [
  'login',
  'profile',
  'index',
  'lead',
  'claim',
  'health',
  'note',
  'template',
  'calendarLink',
  'diagram',
  'managersNote',
  'licences',
  'file',
  'avatar',
]

// The office outlives the account if a colleague is there, if it belongs to a structure, or if the
// one leaving is only an adviser. A manager who is alone in an office without a structure takes
// everything with him.
test.each([
  { who: 'manager-with-team', role: 'Manager Zespołu', hasColleague: true, left: ofOffice },
  { who: 'last-adviser', role: 'Doradca', hasColleague: false, left: ofOffice },
  { who: 'manager-in-structure', role: 'Manager Zespołu', strukturaId: 's', hasColleague: false, left: ofOffice },
  { who: 'manager-alone', role: 'Manager Zespołu', hasColleague: false, left: [] },
] as const)('the $who leaves $left', async ({ who, role, hasColleague, left, ...office }) => {
  const orgId = `biuro-${who}`
  // `office` is what remains of the row after the named fields: `strukturaId` in one case,
  // otherwise nothing.
  await server.documents.set(organizationPath(orgId), { name: who, ...office })
  if (hasColleague) await server.addPerson(`${who}-colleague`, { orgId })
  const leaving = await working(who, { orgId, role })

  expect((await deleteAccount(leaving.person)).answer.success).toBe(true)
  expect(await leaving.left()).toEqual(left)
  // The office itself has to exist exactly when something is left in it.
  expect((await server.documents.find(organizationPath(orgId))) !== null).toBe(left.length > 0)
  expect(await server.identify(leaving.person.token)).toBeNull()
})

test('a solo account takes all its clients, none of another solo account, and leaves its contacts', async () => {
  // Both solo accounts have the same office id, `individual`, so deleting by office would also
  // take the other's clients.
  const leaving = await working('solo', { orgId: 'individual' })
  const staying = await working('solo2', { orgId: 'individual' })
  const [me, other] = [leaving.person, staying.person]
  await server.documents.batch((batch) => {
    // These 250 come on top of the one from `working`; `n99`, from their middle, is looked up
    // afterwards.
    for (let n = 0; n < 250; n++) batch.set(leadPath(`n${n}`), { agentUid: me.uid, orgId: 'individual' })
    batch.update(userPath(me.uid), { externalContacts: [{ uid: other.uid }] })
    // The second contact must survive, which shows that one entry is taken out and not the whole
    // list.
    batch.update(userPath(other.uid), { externalContacts: [{ uid: me.uid }, { uid: 'trzeci' }] })
  })

  await deleteAccount(me)
  expect(await leaving.left()).toEqual([])
  expect(await server.documents.find(leadPath('n99'))).toBeNull()
  expect(await staying.left()).toEqual(everything)
  expect(await server.documents.find(userPath(other.uid))).toMatchObject({ externalContacts: [{ uid: 'trzeci' }] })
})

test('what the office has noted of his licences stays with his name, and without his absences', async () => {
  await server.addPerson('stays-on', { orgId: 'audyt' })
  const { person } = await working('audited', { orgId: 'audyt', name: 'Ola Lis' })
  const licences = ['uprawnienia_agentow', person.uid]
  // The reason of an absence can tell of an illness, so the list is expected to be empty
  // afterwards, while `ocDo` stays. `agentName` is not in the record yet.
  await server.documents.update(licences, { nieobecnosci: [{ od: '2026-01-05', do: '2026-01-09', powod: 'Szpital' }] })
  await deleteAccount(person)
  expect(await server.documents.find(licences)).toMatchObject({
    ...{ agentName: 'Ola Lis', ocDo: '2027-01-01', nieobecnosci: [] },
  })
})

test('his own money that is left stands in the journal', async () => {
  const person = await server.addPerson('wealthy', { orgId: 'ind_wealthy' })
  // Amounts are in hundredths: 15,000 appears in the journal as 150,00.
  const credit = { purse: 'wlasne', amount: 15_000, kind: 'doladowanie', details: '', by: 'test' } as const
  await server.documents.transaction((tx) => book(tx, person.uid, credit))
  await deleteAccount(person)
  const [entry] = await server.documents.list<Data>(['audit_logs'], [where('user', '==', person.email)])
  expect(entry).toMatchObject({ action: 'KONTO_USUNIETE', details: expect.stringContaining('150,00') })
})

test('when the only manager goes, the owner hears of her clients, and of no other one', async () => {
  await server.documents.set(organizationPath('osierocone'), { name: 'Lipowa' })
  // With this colleague the office goes on existing after both managers have left.
  await server.addPerson('left-alone', { orgId: 'osierocone' })
  const toOwner = where('recipientEmail', '==', 'owner@kelvo.example')
  // The owner also gets messages from other tests, so only those that name this office count.
  const told = async () =>
    (await server.documents.list<ChatMessage>(dataPath('messages'), [toOwner])).filter(({ text }) =>
      /Lipowa/.test(text),
    )
  const manager = { orgId: 'osierocone', role: 'Manager Zespołu' } as const
  const [first, last] = [await working('first-manager', manager), await working('last-manager', manager)]
  await deleteAccount(first.person)
  // A second manager is still there to look after the clients, so the owner is not told.
  expect(await told()).toEqual([])
  await deleteAccount(last.person)
  // The count is 2 because the client of the first manager, left in the office before, has no
  // adviser either.
  expect(await told()).toMatchObject([{ text: expect.stringMatching(/last-manager.*Lipowa.*: 2\./) }])
})

test('what is left of a bonus goes back to its pool with the account', async () => {
  const person = await server.addPerson('rewarded', { orgId: 'nagrody' })
  await server.addPerson('rewarded-too', { orgId: 'nagrody' })
  const pool = poolId('biuro', 'nagrody')
  await server.documents.transaction((tx) => creditPool(tx, pool, 10_000, 'test'))
  const bonus = { uid: person.uid, name: 'Ola', amount: 3000 }
  // Two bonuses of 3000, each in a transaction of its own, bring the pool from 10,000 to 4000 and
  // the wallet to 6000.
  for (let n = 0; n < 2; n++)
    await server.documents.transaction((tx) => shareOut(tx, pool, [bonus], { details: 'Premia', by: 'test' }))
  // After this purchase 5000 of the bonus remain. They return to the pool on deletion: 4000 + 5000
  // = 9000. The 1000 already spent do not come back.
  const spent = { purse: 'premia', amount: -1000, kind: 'zakup', details: '', by: person.email, pool } as const
  await server.documents.transaction((tx) => book(tx, person.uid, spent))
  expect((await deleteAccount(person)).answer.success).toBe(true)
  expect(await server.documents.find(['pools', pool])).toEqual(expect.objectContaining({ balance: 9000 }))
})

test('whoever joined an office without the clients whom he had alone leaves them to it', async () => {
  await server.addPerson('stays-here', { orgId: 'wspolne' })
  const { person } = await working('joined', { orgId: 'wspolne' })
  const { uid: agentUid, email: agentEmail } = person
  // Both kinds of solo office id are tried, the shared one and the one made from the `uid`. The
  // person belongs to `wspolne`, but these cards still carry the old ids.
  for (const orgId of ['individual', `ind_${agentUid}`])
    await server.documents.set(leadPath(orgId), { agentUid, agentEmail, orgId })

  await deleteAccount(person)
  // The queue is worked as if a minute had passed, so that jobs planned for shortly after the
  // deletion are due.
  await server.jobs.workQueue(new Date(Date.now() + 60_000))
  for (const orgId of ['individual', `ind_${agentUid}`])
    expect(await server.documents.find(leadPath(orgId))).toMatchObject({ orgId: 'wspolne', cameFrom: { orgId } })
})

// The address alone does not prove that the same person is back; the name decides too. `Powrotny
// Jan` counts as the same, as the order of the words does not matter, while `Ewa Nowak` shares
// only the surname. She gets the clients, but the sales stay with the old `uid`.
test.each([
  ['his own again, with what he has sold them', 'returns', 'Jan Powrotny', 'Powrotny Jan'],
  ['his own again, when he is moved there after working alone', 'moves', 'Jan Powrotny', 'Jan Powrotny'],
  [
    'those of a new colleague who gets his address, but not what he has sold them',
    'inherits',
    'Jan Nowak',
    'Ewa Nowak',
  ],
])('clients whom somebody left in his office are %s', async (_, name, was, is) => {
  const colleague = await server.addPerson(`${name}-colleague`, { orgId: 'powroty' })
  const { person } = await working(name, { orgId: 'powroty', name: was })
  await server.call(person, 'logSecurityLogin', { type: 'login' })
  const { email: agentEmail } = person
  const taken = { agentUid: colleague.uid, agentEmail, orgId: 'powroty' }
  const sold = (soldBy: string) => ({ id: soldBy, soldBy, soldAt: '2026-01-05', premium: '600' })
  // Each client has a policy sold by the person and one sold by the colleague; the latter must
  // keep its seller in all cases.
  const policies = [sold(person.uid), sold(colleague.uid)]
  // A client whom the colleague has taken over, though the old address still stands on the card.
  // He must not move to the newcomer.
  await server.documents.set(leadPath(`${name}-taken`), { ...taken, status: statusSprzedana, deleted: false, policies })
  await server.documents.update(leadPath(name), { policies, activePolicy: policies[0] })
  // The id of a goal contains the `uid`, so passing it on means a record under a new id and not
  // just a changed field.
  const goalOf = (uid: string) => [goalsCollection, idCeluAgenta(uid, '2026-01')]
  await server.documents.set(goalOf(person.uid), { orgId: 'powroty', agentUid: person.uid, miesiac: '2026-01' })
  const own = { orgId: 'powroty', agentUid: person.uid, ownerUid: person.uid, leadId: null }
  const matters = ['polecajacy', 'polecenia', 'hard_deadlines']
  for (const collection of matters) await server.documents.set([collection, name], own)
  // The same collection, but with the colleague as agent: it has to stay his although `ownerUid`
  // names the person who leaves.
  await server.documents.set(['polecajacy', `${name}-taken`], { ...own, agentUid: colleague.uid })
  await deleteAccount(person)
  // Using the same `name` gives the newcomer the old address but a new `uid`. In the case `moves`
  // he first works in an office of his own, and only the update below brings him to `powroty`.
  const { uid } = await server.addPerson(name, { orgId: name === 'moves' ? 'ind_moves' : 'powroty', name: is })
  await server.documents.update(userPath(uid), { orgId: 'powroty' })
  await server.jobs.workQueue(new Date(Date.now() + 60_000))
  // Whose the earlier sales are afterwards: the new `uid` if the same person is back, the old one
  // if somebody else got the address.
  const soldBy = name === 'inherits' ? person.uid : uid
  // The client himself goes to the newcomer in all three cases; only the seller differs.
  expect(await server.documents.find(leadPath(name))).toMatchObject({
    ...{ agentUid: uid, agentEmail, activePolicy: { soldBy } },
    policies: [{ soldBy }, { soldBy: colleague.uid }],
  })
  expect(await server.documents.find(['szkody', name])).toMatchObject({ agentUid: uid })
  expect(await server.documents.find(goalOf(soldBy))).toMatchObject({ agentUid: soldBy })
  // The goal may exist under one of the two ids only, so nothing is counted twice.
  expect(await server.documents.find(goalOf(name === 'inherits' ? uid : person.uid))).toBeNull()
  // The colleague keeps this client, yet the returning person's sale to him is still carried over
  // to the new `uid`.
  expect(await server.documents.find(leadPath(`${name}-taken`))).toMatchObject({
    ...taken,
    policies: [{ soldBy }, { soldBy: colleague.uid }],
  })
  expect(await server.documents.find(['uprawnienia_agentow', soldBy])).toMatchObject({ ocDo: '2027-01-01' })
  const [referrer, referral, deadline] = await Promise.all(
    matters.map((one) => server.documents.find<Data>([one, name])),
  )
  expect([referrer?.agentUid, referral?.agentUid, deadline?.ownerUid]).toEqual([soldBy, soldBy, soldBy])
  expect(await server.documents.find(['polecajacy', `${name}-taken`])).toMatchObject({ agentUid: colleague.uid })
})

test("a helper's address opens nothing once he is gone, and what he added to a lent client stays", async () => {
  const helper = await server.addPerson('helper', { orgId: 'ind_helper' })
  const { email } = helper
  // Three records that name the helper only by his address: as supporter, as author and as
  // participant.
  const shared: [Path, object][] = [
    [leadPath('lent'), { orgId: 'biuro', isSupportActive: true, supporterEmail: email }],
    [['mail_queue', 'drafted'], { agentId: 'boss', createdBy: email }],
    [dataPath('kalendarz_ogolny', 'joint'), { user: 'boss@kelvo.example', participants: [email] }],
  ]
  for (const [path, data] of shared) await server.documents.set(path, data)
  // The file lies in the folder of the helper's own office, which goes with him, but it belongs to
  // a client of another office and has to stay.
  const { path: scan } = await server.files.save('documents/ind_helper/lent/1_skan.pdf', Buffer.from('x'))

  await deleteAccount(helper)
  // The newcomer has the same address in a different office, so access by address alone would let
  // him in.
  const asHeir = await server.documentsOf(await server.addPerson('helper', { orgId: 'inne' }))
  for (const [path] of shared) await expect(asHeir.find(path)).rejects.toMatchObject({ code: 'permission-denied' })
  expect(await server.files.find(scan)).not.toBeNull()
})

test('nothing is deleted without the word or a recent sign-in, and never the owner', async () => {
  const { person, left } = await working('niezdecydowany', { orgId: 'ind_n' })
  expect((await deleteAccount(person, 'TAK')).status).toBe(400)
  expect((await deleteAccount(await server.addPerson('owner'))).status).toBe(403)
  // Six minutes later the sign-in no longer counts as recent. The clock stands still at that time
  // until the mock is restored.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 6 * 60_000)
  expect((await deleteAccount(person)).answer).toMatchObject({ success: false, code: 'relogin' })
  // Neither the wrong word nor the old sign-in may have deleted a part.
  expect(await left()).toEqual(everything)
})

test('whoever was moved leaves the clients of his old office there, without an adviser, and its manager hears of it', async () => {
  const manager = await server.addPerson('old-manager', { orgId: 'stare', role: 'Manager Zespołu' })
  await server.documents.set(organizationPath('nowe'), { name: 'Nowe' })
  // He is alone in `nowe`, so his client there goes with the office, as does the solo one below.
  // Only the client in `stare` has an office that stays.
  const { person } = await working('moved', { orgId: 'nowe', role: 'Manager Zespołu' })
  const ofPerson = { agentUid: person.uid, agentEmail: person.email }
  await server.documents.set(leadPath('old'), { ...ofPerson, orgId: 'stare' })
  await server.documents.set(leadPath('solo'), { ...ofPerson, orgId: 'individual' })

  expect((await deleteAccount(person)).answer.success).toBe(true)
  // Both fields are emptied, so nobody who later gets the address is taken for the adviser.
  expect(await server.documents.find(leadPath('old'))).toMatchObject({ orgId: 'stare', agentUid: '', agentEmail: '' })
  expect(await server.documents.find(leadPath('solo'))).toBeNull()
  expect(await server.documents.find(leadPath('moved'))).toBeNull()
  const told = await server.documents.list(dataPath('messages'), [where('recipientEmail', '==', manager.email)])
  // One client is counted: `old`. The two that were deleted do not concern the manager of the old
  // office.
  expect(told).toMatchObject([{ text: expect.stringContaining('bez opiekuna: 1') }])
})
