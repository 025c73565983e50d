/*
 * Drives the account routes through a test server and checks the answers, the stored state and the
 * mails. All tests share the one server and its database, so each uses people and addresses of its
 * own. Links are read out of the outbox, and time is moved by mocking `Date.now`, which is
 * restored after each test.
 */
import { afterAll, afterEach, beforeAll, describe, expect, test, vi } from 'vitest'
import { dataPath, messagesCollection, organizationPath, userPath } from '@/core/database/paths'
import { jobQueueCollection, type QueuedWork } from '../jobs/frame/enqueue'
import { startTestServer, type TestPerson, type TestServer } from '../testing/startTestServer'
import { ensureOwner, type Owner } from './ensureOwner'
import { accountStatePath } from './session'
import { prolongSession } from './sessions'

const password = 'stare hasło'
const manager = { role: 'Manager Zespołu' } as const

let server: TestServer
let owners: (Owner | null)[]

beforeAll(async () => {
  const SUPER_ADMIN_EMAILS = 'owner@kelvo.example,second@kelvo.example'
  server = await startTestServer({ settings: { SUPER_ADMIN_EMAILS, LIMIT_ACCOUNTS_PER_DAY: '5' } })
  // Both calls may find the installation empty. The slower one then runs into the taken address
  // and gives null instead of failing.
  owners = await Promise.all([ensureOwner(server), ensureOwner(server)])
})
afterAll(() => server.close())
afterEach(() => vi.restoreAllMocks())

/**
 * Gives the answer's body for refusals too, so a test reads `code` from it and needs no catch.
 */
const ask = async (person: TestPerson | null, route: string, body?: object) =>
  (await server.call(person, `/accounts/${route}`, body)).answer
const signsIn = async (email: string, password: unknown) => 'token' in (await ask(null, 'sign-in', { email, password }))

/**
 * Made past the routes, so no mail goes out and no limit is touched.
 */
async function unconfirmed(name: string): Promise<TestPerson> {
  const email = `${name}@kelvo.example`
  const { uid } = await server.accounts.createAccount({ email, password, name, emailVerified: false })
  return { uid, email, token: await server.accounts.openSession(uid) }
}

async function askForLink({ email }: TestPerson): Promise<void> {
  await ask(null, 'password/send-link', { email })
  // The route only queues the sending; without this step the outbox would hold no mail yet.
  await server.jobs.workQueue()
}

async function mailedCode({ email }: TestPerson, mode: string): Promise<string> {
  const mail = (await server.outbox()).find(({ to }) => to === email)
  // Searching the whole mail as JSON spares knowing which field holds the link. A missing mail or
  // another mode makes this line throw.
  return JSON.stringify(mail).match(new RegExp(`${server.url}/email-action\\?mode=${mode}&oobCode=([\\w-]+)`))![1]
}

test("nobody's link for a new password shares its turn with what others have queued", async () => {
  const writer = await server.addPerson('writer')
  const message = dataPath(messagesCollection, 'with-file')
  const attachment = { url: `/files/${'k'.repeat(32)}/umowa.png`, name: 'umowa.png', type: 'image' }
  await server.documents.set(message, { text: '', senderEmail: writer.email, senderName: 'writer', attachment })
  // Deleting a message with a file leaves a job queued under the writer's own uid, against which
  // the link jobs are compared.
  await (await server.documentsOf(writer)).delete(message)
  for (const email of [writer.email, 'obcy@x.pl']) await ask(null, 'password/send-link', { email })

  const queued = await server.documents.list<QueuedWork>([jobQueueCollection])
  const accounts = queued.map(({ account }) => account)
  expect(accounts).toContain(writer.uid)
  // Three different accounts: the writer's uid from the deletion, and one for each of the two link
  // requests, the writer's own included.
  expect([new Set(accounts).size, accounts.includes('')]).toEqual([3, false])
  // Leaves no jobs behind for the tests that follow.
  await server.jobs.workQueue()
})

test('an empty installation gets one owner, also when two servers start at once', async () => {
  const [owner, ...others] = owners.filter((made) => made !== null)
  expect(others).toEqual([])
  expect(await signsIn('owner@kelvo.example', owner.generatedPassword)).toBe(true)
  expect(await server.identify(await server.accounts.openSession(owner.uid))).toMatchObject({
    isSuperAdmin: true,
    profile: { name: 'owner', role: 'Administrator Systemu', orgId: server.settings.APP_ID },
  })
  // A later start finds accounts and makes nothing.
  expect(await ensureOwner(server)).toBeNull()
})

describe('links in mails', () => {
  test('a reset link survives being looked at, works once, confirms the address and ends all sessions', async () => {
    const person = await unconfirmed('zapominalski')
    const other = await unconfirmed('zgadywany')
    for (const { email } of [person, other]) {
      // Five wrong passwords use up the guesses for both people, so that further down even the
      // right one is refused for `other`.
      for (let count = 0; count < 5; count++) expect(await signsIn(email, 'zapomniane')).toBe(false)
    }
    await askForLink(person)
    const olderCode = await mailedCode(person, 'resetPassword')
    await askForLink(person)
    const oobCode = await mailedCode(person, 'resetPassword')

    expect(await ask(null, 'password/check-link', { oobCode })).toEqual({ email: person.email })
    // A code is good only for the mode it was issued for.
    expect((await ask(null, 'email/confirm', { oobCode })).code).toBe('auth/invalid-action-code')
    // Seven characters, one short of the eight that a reset demands. The length is checked before
    // the link is spent, so the same code still works below.
    expect((await ask(null, 'password/reset', { oobCode, password: '1234567' })).code).toBe('auth/weak-password')
    // On the phone, while the wrong ones were typed in the office.
    const [url, payload] = ['/accounts/password/reset', { oobCode, password: 'nowe hasło' }]
    const onPhone = await server.app.inject({ method: 'POST', url, payload, remoteAddress: '10.0.0.5' })
    expect(onPhone.json()).toEqual({})

    // The older link ends too, because `replacePassword` revokes the account's tickets.
    for (const spent of [oobCode, olderCode]) {
      expect((await ask(null, 'password/check-link', { oobCode: spent })).code).toBe('auth/invalid-action-code')
    }
    // The reset has also lifted the block on his guesses, else the new password would fail here as
    // well.
    expect([await signsIn(person.email, password), await signsIn(person.email, 'nowe hasło')]).toEqual([false, true])
    expect(await signsIn(other.email, password), "his link gives him no more guesses at a colleague's").toBe(false)
    expect(await server.accounts.checkToken(person.token)).toBeNull()
    expect((await ask(person, 'current')).code).toBe('auth/session-replaced')
    expect(await server.accounts.findByUid(person.uid)).toMatchObject({ emailVerified: true })
  })

  test('a confirmation link works once', async () => {
    const person = await unconfirmed('potwierdzajacy')
    // This mail is in the outbox as soon as the route has answered, so the queue need not be
    // worked.
    await ask(person, 'email/send-link')
    const oobCode = await mailedCode(person, 'verifyEmail')
    await ask(null, 'email/confirm', { oobCode })
    // The session from before still works: confirming an address, unlike a reset, ends none.
    expect(await ask(person, 'current')).toMatchObject({ account: { emailVerified: true } })
    expect((await ask(null, 'email/confirm', { oobCode })).code).toBe('auth/invalid-action-code')
  })

  test('a link says when its account is blocked or its time is over', async () => {
    const person = await server.addPerson('spozniony')
    await askForLink(person)
    const link = { oobCode: await mailedCode(person, 'resetPassword'), password: 'nowe hasło' }
    await server.documents.update(userPath(person.uid), { isBlocked: true })
    // The block is found before the ticket is spent, so the code is still there for the next
    // check.
    expect((await ask(null, 'password/reset', link)).code).toBe('auth/user-disabled')
    vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 61 * 60_000)
    // The account is still blocked, but `loginOfLink` looks at the expiry first, so that is the
    // reason given.
    expect((await ask(null, 'password/reset', link)).code).toBe('auth/expired-action-code')
  })

  test('an unknown address is answered and limited like a known one', async () => {
    const answers = []
    for (let count = 0; count < 6; count++) answers.push(await ask(null, 'password/send-link', { email: 'nikt@x.pl' }))
    expect(answers).toMatchObject([{}, {}, {}, {}, {}, { code: 'auth/too-many-requests' }])
    // `toMatchObject` with an empty object would accept a refusal too, so the fifth answer, the
    // last one allowed, is compared exactly.
    expect(answers[4]).toEqual({})
    // Only after the jobs have run does a missing mail prove anything.
    await server.jobs.workQueue()
    expect((await server.outbox()).map(({ to }) => to)).not.toContain('nikt@x.pl')
  })
})

test('changing the password needs a recent sign-in, and ends the other sessions only', async () => {
  const person = await server.addPerson('ostrozny', {}, password)
  const otherToken = await server.accounts.openSession(person.uid)
  // Kept from before the change, to be written back later as by a request that was already under
  // way.
  const opening = await server.accounts.checkToken(otherToken)
  expect((await ask(person, 'password/change', { password: '12345' })).code).toBe('auth/weak-password')
  // Six characters are enough here, while a reset by link asks for eight.
  expect(await ask(person, 'password/change', { password: '123456' })).toHaveProperty('account')
  expect(await signsIn(person.email, '123456')).toBe(true)
  // The app was just being opened there.
  await prolongSession(server.accounts.context, { ...opening!, expiresAt: 0 })
  // Prolonging must not bring a replaced session back to life.
  expect(await server.accounts.checkToken(otherToken)).toBeNull()
  const other = { ...person, token: otherToken }
  await server.accounts.removeSpent()
  // The clearing out must leave enough behind to tell a replaced session from one that merely
  // ended.
  expect((await ask(other, 'current')).code).toBe('auth/session-replaced')
  // It may be that of a lost phone, which has nothing to wait for.
  await server.accounts.endAllSessions(person.uid)
  expect((await ask(other, 'current')).code).toBe('auth/user-token-expired')
  // Ending all sessions took his own as well. The new one counts as a recent sign-in until the
  // clock moves on six minutes.
  person.token = await server.accounts.openSession(person.uid)

  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 6 * 60_000)
  expect((await ask(person, 'password/change', { password })).code).toBe('auth/requires-recent-login')
})

describe('a login for somebody else', () => {
  const create = (maker: TestPerson, email: string, secret = password) =>
    ask(maker, 'create-login', { email, password: secret, name: 'Nowa' })

  test('is unconfirmed and remembers who made it', async () => {
    // Four of his attempts reach the day's counter: the first, the repeated address, the malformed
    // one and the weak password. Reserved addresses are refused before it, so he stays within the
    // limit of five.
    const boss = await server.addPerson('szef', manager)
    const { uid } = await create(boss, 'Nowa@Biuro.pl')
    expect(await server.accounts.findByEmail('nowa@biuro.pl')).toMatchObject({ uid, emailVerified: false })
    expect(await server.documents.find(accountStatePath(uid as string))).toMatchObject({ createdBy: boss.uid })

    expect((await create(boss, 'nowa@biuro.pl')).code).toBe('auth/email-already-in-use')
    // The second owner address has no account, since `ensureOwner` takes only the first. It is
    // refused as reserved, whatever its capitals.
    for (const reserved of ['Second@kelvo.example', server.settings.SUPPORT_EMAIL]) {
      expect((await create(boss, reserved)).code).toBe('auth/email-already-in-use')
    }
    expect((await create(boss, 'bez małpy')).code).toBe('auth/invalid-email')
    expect((await create(boss, 'slaba@biuro.pl', '12345')).code).toBe('auth/weak-password')
  })

  test('is limited per office and day', async () => {
    // An office of his own, because the limit counts by `orgId` and other tests must not use up
    // its five turns.
    const boss = await server.addPerson('hurtownik', { ...manager, orgId: 'hurt' })
    for (let count = 0; count < 5; count++) expect(await create(boss, `agent${count}@hurt.pl`)).toHaveProperty('uid')
    expect((await create(boss, 'agent5@hurt.pl')).code).toBe('auth/too-many-requests')
  })

  // Each case misses one condition: the manager's role, the super administrator's standing behind
  // the title, a real office, or a structure that leaves adding agents to managers.
  test.each([
    ['adviser', {}],
    ['administrator-by-title', { role: 'Administrator Systemu' as const }],
    ['manager-without-office', { ...manager, orgId: 'individual' }],
    ['manager-under-a-director', { ...manager, orgId: 'oddzial' }],
  ])('is refused to the %s', async (name, profile) => {
    // Written for every case, but it bears only on the last, whose office this is.
    await server.documents.set(organizationPath('oddzial'), { politykaStruktury: { dodawanieAgentow: 'dyrektor' } })
    expect((await create(await server.addPerson(name, profile), 'x@biuro.pl')).code).toBe('auth/operation-not-allowed')
  })
})
