import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'

let server: TestServer
const people: Record<string, TestPerson> = {}

beforeAll(async () => {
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

test.each([
  ['manager', 'manager', 'siebie'],
  ['manager', 'deputy', 'rola'],
  ['manager', 'owner', 'rola'],
  ['manager', 'stranger', 'brak_uprawnien'],
  ['colleague', 'agent', 'brak_uprawnien'],
])('%s cannot switch off %s: %s', async (caller, target, blad) => {
  expect((await ask(caller, 'wylacz', target)).answer).toMatchObject({ ok: false, blad })
  expect(await standingOf(people[target].token)).toBe('good')
})

test("switching off ends the adviser's sessions, switching on lets him in again, and the day has a limit", async () => {
  await ask('manager', 'wylacz', 'agent')
  expect(await standingOf(people.agent.token)).toBe('ended')

  await ask('manager', 'wlacz', 'agent')
  expect(await standingOf(await server.accounts.openSession(people.agent.uid))).toBe('good')

  expect(await ask('deputy', 'wylacz', 'colleague')).toMatchObject({ status: 429, answer: { blad: 'limit' } })
})
