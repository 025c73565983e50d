// What the caller is told, what the card says, what was counted and what the service has got are one story.
import { afterAll, beforeAll, expect, test } from 'vitest'
import { leadPath, panelAccessCollection, systemConfigPath } from '@/core/database/paths'
import { toHistoryArray } from '@/core/leads/leadHistory'
import type { LeadFields } from '@/core/records/lead'
import { msPerDay } from '@/core/time/days'
import { NotConfigured, ProviderFailure } from './providers/contract'
import { startTestServer, type TestServer } from './testing/startTestServer'

type Service = 'works' | 'refuses' | 'is cut off' | 'is absent'

let server: TestServer
let service: Service
/** By the id under which the gateway takes an SMS once. */
const got = new Map<string, string>()

async function take(id: string, text: string): Promise<string> {
  if (service === 'is absent') throw new NotConfigured()
  if (service === 'refuses') throw new ProviderFailure('refused')
  got.set(id, text)
  if (service === 'is cut off') throw new ProviderFailure('cut', false, true)
  return id
}

beforeAll(async () => {
  server = await startTestServer({
    settings: { LOG_LEVEL: 'silent', CLIENT_PORTAL_URL: 'https://portal.example' },
    providers: {
      sms: { send: (_to, text, options) => take(options?.id ?? text, text) },
      email: { send: ({ html }) => take(html, html) },
    },
  })
  await server.documents.set(systemConfigPath(), { panelKlienta: { biura: ['biuro'] } })
})
afterAll(() => server.close())

const invitation = ['panelKlientaAgent', 'zapros', 'panel-invitations'] as const
const question = ['polecajacyMenadzer', 'wyslijProsbePotwierdzenia', 'letters'] as const

test.each([
  // The answer, how many have arrived, how many were counted, and what the card says of it.
  ['works', invitation, 200, /"ok":true/, 1, ['WYSŁANO SMS: ']],
  ['refuses', invitation, 502, /nie odpowiedziała/, 0, []],
  ['is cut off', invitation, 502, /SMS mógł już wyjść/, 1, ['WYSYŁANIE PRZERWANE, MOGŁO JUŻ WYJŚĆ: SMS: ']],
  ['is absent', invitation, 501, /nie jest skonfigurowana/, 0, []],
  ['works', question, 200, /"ok":true/, 1, ['sent']],
  ['refuses', question, 502, /nie przyjął/, 0, []],
  ['is cut off', question, 502, /E-mail mógł już wyjść/, 1, []],
  ['is absent', question, 501, /nie wysyła poczty/, 0, []],
] as const)('while the service %s: %s', async (state, [name, akcja, counter], status, said, arrived, card) => {
  service = state
  got.clear()
  const leadId = `${akcja}-${state.replaceAll(' ', '')}`
  const agent = await server.addPerson(leadId)
  const owner = { agentUid: agent.uid, agentEmail: agent.email, orgId: 'biuro', polecenieId: 'p' }
  await server.documents.set(leadPath(leadId), { name: 'Ola', phone: '601100300', email: 'ola@x.example', ...owner })
  const press = () => server.call(agent, name, { akcja, leadId })

  const reply = await press()
  expect([reply.status, JSON.stringify(reply.answer)]).toEqual([status, expect.stringMatching(said)])
  const lead = await server.documents.find<LeadFields>(leadPath(leadId))
  const entries = toHistoryArray(lead?.history).map(({ content }) => content.replace(/(SMS: ).*/, '$1'))
  expect([...entries, ...(lead?.potwierdzenieEmail?.wyslano ? ['sent'] : [])]).toEqual(card)
  const isCounted = !(await server.counters.peek([counter, agent.uid], { limit: 1, windowMs: msPerDay })).isAllowed
  expect([got.size, isCounted]).toEqual([arrived, arrived > 0])
  if (name !== 'panelKlientaAgent') return

  // The link in it opens, and whoever presses again after an end in doubt sends nothing more.
  expect(!!(await server.documents.find([panelAccessCollection, leadId]))).toBe(arrived > 0)
  service = 'works'
  expect([(await press()).status, got.size]).toEqual([200, state === 'works' ? 2 : 1])
})

test.each(['works', 'is cut off'] as const)(
  'a code that arrives opens the account while the gateway %s',
  async (state) => {
    service = state
    got.clear()
    const email = `${state.length}@x.example`
    const { uid } = await server.accounts.createAccount({ email, name: 'Ewa', emailVerified: false })
    const person = { uid, email, token: await server.accounts.openSession(uid) }
    const signUp = { accountType: 'individual', name: 'Ewa Lis', phone: '601100300' }
    expect((await server.call(person, 'registerOrgAndProfile', signUp)).status).toBe(200)
    const [code] = /\d{6}/.exec([...got.values()][0])!
    expect((await server.call(person, 'activateAccount', { code })).status).toBe(200)
  },
)
