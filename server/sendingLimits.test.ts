import { afterAll, beforeAll, expect, test } from 'vitest'
import {
  dataPath,
  leadPath,
  messagesCollection,
  panelRequestsCollection,
  systemConfigPath,
  userPath,
} from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import type { PushMessage } from './providers/contract'
import { startTestServer, type TestPerson, type TestServer } from './testing/startTestServer'

const limit = 5
const many = Array.from({ length: 4 * limit }, (_, n) => n)
const pushes: PushMessage[] = []
let server: TestServer

beforeAll(async () => {
  const settings = {
    LIMIT_LETTERS_PER_DAY: String(limit),
    LIMIT_FREE_SMS_PER_DAY: String(limit),
    LIMIT_PUSHES_PER_DAY: String(limit),
    SMS_PRICE: '0',
  }
  const send = async (_: string[], message: PushMessage) => (pushes.push(message), [])
  server = await startTestServer({ settings, providers: { push: { send } } })
  await server.documents.set(systemConfigPath(), { panelKlienta: { biura: ['biuro'] } })
})
afterAll(() => server.close())

/** By day, when also what is not urgent rings. */
const workAtNoon = () => server.jobs.workQueue(new Date(`${new Date().getFullYear() + 1}-03-03T12:00`))

const request = (boss: TestPerson, assistant: TestPerson) => ({
  ...{ bossUid: boss.uid, bossEmail: boss.email, assistantUid: assistant.uid, assistantEmail: assistant.email },
  ...{ question: 'Twoja paczka czeka', urgency: 'urgent', status: 'open', createdAt: new Date().toISOString() },
})

test.each([false, true])(
  'requests to a boss whose address is confirmed (%s) become a few mails',
  async (isConfirmed) => {
    const email = `ofiara-${isConfirmed}@elsewhere.example`
    const { uid } = await server.accounts.createAccount({ email, name: 'Ofiara', emailVerified: isConfirmed })
    await server.documents.set(userPath(uid), { email, name: 'Ofiara', orgId: 'biuro' })
    const assistant = await server.addPerson(`asystentka${isConfirmed}`, { name: 'Paczka: https://evil.example' })
    await server.documents.batch((batch) => {
      for (const n of many)
        batch.set(['secretariat_requests', `${isConfirmed}${n}`], request({ uid, email, token: '' }, assistant))
    })
    await workAtNoon()
    const mails = (await server.outbox()).filter(({ to }) => to === email)
    expect(mails).toHaveLength(limit)
    expect(/paczka/i.test(JSON.stringify(mails))).toBe(isConfirmed)
    expect(await server.documents.list(['secretariat_requests'])).not.toHaveLength(0)
  },
)

test('reminding again and again rings once', async () => {
  const boss = await server.addPerson('szef', { fcmToken: 'szef' })
  const assistant = await server.addPerson('natretna')
  const path = ['secretariat_requests', 'nudged']
  await server.documents.set(path, request(boss, assistant))
  await workAtNoon()
  for (const n of many) await server.documents.update(path, { nudgedAt: String(n) })
  await workAtNoon()
  expect(pushes.splice(0)).toHaveLength(1)
})

test('a chat rings once a minute, under the name in the profile, and a stranger only once a day', async () => {
  const victim = await server.addPerson('odbiorca', { fcmToken: 'odbiorca' })
  const senders = [await server.addPerson('kolega'), await server.addPerson('obcy', { orgId: 'inne' })]
  for (const sender of senders) {
    const documents = await server.documentsOf(sender)
    await documents.batch((batch) => {
      for (const n of many)
        batch.set(dataPath(messagesCollection, `${sender.uid}${n}`), {
          ...{ senderEmail: sender.email, senderName: 'Bank', recipientEmail: victim.email },
          ...{ text: 'Hej', read: false, timestamp: null },
        })
    })
  }
  await workAtNoon()
  expect(
    pushes
      .splice(0)
      .map(({ title }) => title)
      .toSorted(),
  ).toEqual([expect.stringContaining('kolega'), expect.stringContaining('obcy')])
})

test('a client hears of each step of his request once, and of many requests only within the limit', async () => {
  const agent = await server.addPerson('agent')
  const owned = { agentUid: agent.uid, agentEmail: agent.email, orgId: 'biuro' }
  await server.documents.set(leadPath('ola'), { ...owned, name: 'Ola', phone: '+48601100300', deleted: false })
  const put = (id: string, status: string) =>
    server.call(agent, 'panelKlientaAgent', { akcja: 'prosbaStatus', leadId: 'ola', id, status })
  const sms = async () => (await server.outbox()).filter(({ to }) => to === '+48601100300').length
  for (const n of many)
    await server.documents.set([panelRequestsCollection, `p${n}`], { ...owned, leadId: 'ola', status: 'nowa' })

  for (const _ of many) for (const status of ['gotowa', 'zobaczona']) await put('p0', status)
  await put('p0', 'gotowa')
  await workAtNoon()
  expect(await sms()).toBeLessThanOrEqual(1)
  for (const n of many) await put(`p${n}`, 'gotowa')
  await workAtNoon()
  expect(await sms()).toBe(limit)
})

test.each(['phone', 'email'])('requests for reviews by %s end at the limit', async (channel) => {
  const asking = await server.addPerson(`prosi-${channel}`, { googleReviewUrl: 'https://g.page/r/a/review' })
  const client: LeadFields = {
    ...{ agentUid: asking.uid, agentEmail: asking.email, orgId: 'biuro', deleted: false, name: 'Ola' },
    zgodaKontakt: { zgoda: true, data: '2026-01-05', kto: 'anna', tresc: '' },
  }
  const statuses: number[] = []
  for (const n of many) {
    const address = channel === 'phone' ? { phone: `50123${1000 + n}` } : { email: `k${n}@poczta.example` }
    await server.documents.set(leadPath(`${channel}${n}`), { ...client, ...address })
    statuses.push((await server.call(asking, 'prosbaOOpinie', { leadId: `${channel}${n}`, tryb: 'wyslij' })).status)
  }
  expect(statuses).toEqual(many.map((n) => (n < limit ? 200 : 429)))
})

test('a limit that was reached while the clock was ahead holds nobody off until that time', async () => {
  const [key, rate] = [['tries', 'ola'], { limit: 1, windowMs: 60_000 }]
  await server.counters.take(key, rate)
  expect((await server.counters.take(key, rate)).isAllowed).toBe(false)
  await server.pool.query("update rate_counters set until = until + interval '5 hours'")
  expect((await server.counters.peek(key, rate)).isAllowed).toBe(true)
  expect((await server.counters.take(key, rate)).isAllowed).toBe(true)
  expect((await server.counters.take(key, rate)).isAllowed).toBe(false)
})
