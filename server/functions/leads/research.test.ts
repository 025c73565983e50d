import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { leadPath } from '@/core/database/paths'
import { type AiModel, NotConfigured, type WebSearch } from '../../providers/contract'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'

const search = vi.fn<WebSearch['search']>()
const generate = vi.fn<AiModel['generate']>()
const pageAt = (url: string) => ({ title: 'Strona', description: '', url })
let server: TestServer
let agent: TestPerson

beforeAll(async () => {
  server = await startTestServer({ providers: { search: { search }, ai: { generate, readImages: vi.fn() } } })
  agent = await server.addPerson('agent')
  await server.documents.set(leadPath('a'), { companyName: 'Rogalik', agentUid: agent.uid, orgId: 'biuro' })
})
beforeEach(() => {
  vi.resetAllMocks()
  search.mockResolvedValue([pageAt('javascript:alert(1)'), pageAt('https://rogalik.example/')])
})
afterAll(() => server.close())

const investigate = (person = agent) =>
  server.call(person, 'detektywKelvoAgent', { leadId: 'a', phone: '+48 601 234 567' })

test('the report names each web page once, and a score of 0 stays', async () => {
  generate.mockResolvedValue({ text: '{"report":"Piekarnia [1]","score":0,"reliability":"NISKA"}', sources: [] })
  expect((await investigate()).answer).toMatchObject({
    report: 'Piekarnia [1]\n## 📋 Źródła\n- [1] https://rogalik.example/',
    score: 0,
  })
  expect(search.mock.calls.map(([query]) => query)).toEqual(['"Rogalik"', '"601234567"'])
})

test('nothing is invented without pages, and an unreadable report is a failure', async () => {
  generate.mockResolvedValue({ text: 'Przepraszam', sources: [] })
  expect((await investigate()).status).toBe(502)
  search.mockResolvedValue([])
  expect((await investigate()).answer.report).toBe('')
  expect(generate).toHaveBeenCalledOnce()
})

test('a colleague cannot look up a client who is not his', async () => {
  expect((await investigate(await server.addPerson('colleague'))).status).toBe(403)
})

test('the plain search gives web pages only, and fails in plain text', async () => {
  const query = { query: 'Rogalik', count: 8 }
  expect((await server.call(agent, 'searchBrave', query)).answer.web).toEqual({
    results: [pageAt('https://rogalik.example/')],
  })

  search.mockRejectedValue(new NotConfigured())
  const headers = { Authorization: `Bearer ${agent.token}`, 'Content-Type': 'application/json' }
  const reply = await fetch(`${server.url}/fn/searchBrave`, { method: 'POST', headers, body: JSON.stringify(query) })
  expect([reply.status, await reply.text()]).toEqual([501, 'Ta funkcja nie jest skonfigurowana na tym serwerze.'])
})
