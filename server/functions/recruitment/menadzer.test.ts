/*
 * Runs the manager's endpoint against a started test server and checks who may switch an account
 * off, what that does to sessions, and what is counted for a leaving adviser. The server and its
 * people are made once and shared, so the tests depend on their order. Refused switches take
 * nothing from the daily limit, which is why the second test still has both of its two switches
 * left.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { hardDeadlinesCollection, leadsCollection } from '@/core/database/paths'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'

let server: TestServer
const people: Record<string, TestPerson> = {}

beforeAll(async () => {
  // Two switches a day are just enough for one off and one on, so the third request below meets
  // the limit.
  server = await startTestServer({ settings: { LIMIT_ACCOUNTS_PER_DAY: '2' } })
  people.manager = await server.addPerson('manager', { role: 'Manager Zespołu' })
  people.deputy = await server.addPerson('deputy', { role: 'Administrator Biura' })
  people.agent = await server.addPerson('agent')
  people.colleague = await server.addPerson('colleague')
  people.stranger = await server.addPerson('stranger', { orgId: 'inne' })
  people.owner = await server.addPerson('owner')
})

afterAll(() => server.close())

const ask = (caller: string, akcja: string, target: string) =>
  server.call(people[caller], '/api/rekrutacja/menadzer', { akcja, uid: people[target].uid })

const standingOf = async (token: string) => (await server.identify(token))?.standing

// Each pair also fixes the order of the checks: the manager gets 'siebie' for himself although his
// role would be refused too, and the stranger is turned away by office before his role is looked
// at.
test.each([
  ['manager', 'manager', 'siebie'],
  ['manager', 'deputy', 'rola'],
  ['manager', 'owner', 'rola'],
  ['manager', 'stranger', 'brak_uprawnien'],
  ['colleague', 'agent', 'brak_uprawnien'],
])('%s cannot switch off %s: %s', async (caller, target, blad) => {
  expect((await ask(caller, 'wylacz', target)).answer).toMatchObject({ ok: false, blad })
  // A refusal alone would not prove that nothing was written, so the target's own session is tried
  // as well.
  expect(await standingOf(people[target].token)).toBe('good')
})

test("switching off ends the adviser's sessions, switching on lets him in again, and the day has a limit", async () => {
  await ask('manager', 'wylacz', 'agent')
  expect(await standingOf(people.agent.token)).toBe('ended')

  await ask('manager', 'wlacz', 'agent')
  // Asked with a newly opened session, not with the token that ended above.
  expect(await standingOf(await server.accounts.openSession(people.agent.uid))).toBe('good')

  // The third switch in this office. Another caller and another target do not help, because the
  // count belongs to the office.
  expect(await ask('deputy', 'wylacz', 'colleague')).toMatchObject({ status: 429, answer: { blad: 'limit' } })
})

test('the manager learns how many clients, meetings, deadlines and letters an adviser leaves, and nobody else does', async () => {
  const { uid, email } = people.agent
  const ofAgent = { agentUid: uid, agentEmail: email, orgId: 'biuro', name: 'Klient' }
  // Only 'next' counts: 'done' is completed and 'past' lies before today. The same list on the
  // archived client adds nothing.
  const meetings = [
    { id: 'next', date: '2999-01-01', time: '10:00' },
    { id: 'done', date: '2999-01-01', completed: true },
    { id: 'past', date: '2020-01-01' },
  ]
  await server.documents.set([leadsCollection, 'first'], { ...ofAgent, meetings })
  await server.documents.set([leadsCollection, 'second'], ofAgent)
  await server.documents.set([leadsCollection, 'archived'], { ...ofAgent, deleted: true, meetings })
  // Only 'open' counts: 'closed' is no longer active, and 'own' is tied to no client.
  for (const [id, leadId, status] of [
    ['open', 'first', 'active'],
    ['closed', 'first', 'done'],
    ['own', null, 'active'],
  ]) {
    await server.documents.set([hardDeadlinesCollection, id!], { ownerUid: uid, orgId: 'biuro', leadId, status })
  }

  // The colleague's client, with the adviser as supporter, so it goes into `wypozyczeni` and not
  // into `klienci`.
  const lent = { orgId: 'biuro', agentUid: people.colleague.uid, isSupportActive: true, supporterEmail: email }
  await server.documents.set([leadsCollection, 'lent'], lent)
  for (const status of ['pending', 'sent']) await server.documents.set(['mail_queue', status], { agentId: uid, status })

  const ask = (caller: string) =>
    server.call(people[caller], '/api/rekrutacja/menadzer', { akcja: 'zostawia', uidy: [uid] })
  expect((await ask('manager')).answer.zostawia).toEqual({
    [uid]: { klienci: 2, spotkania: 1, terminy: 1, listy: 1, wypozyczeni: 1 },
  })
  expect((await ask('colleague')).status).toBe(403)
})
