import { afterAll, beforeAll, expect, test } from 'vitest'
import { claimsCollection, hardDeadlinesCollection, leadPath, systemConfigPath } from '@/core/paths'
import type { SprawaSzkody } from '@/core/records/claim'
import type { HardDeadline } from '@/core/records/hardDeadline'
import type { LeadFields } from '@/core/records/lead'
import type { MemberClaim } from '@/core/records/policy'
import { addDaysIso } from '@/core/time/days'
import { dzisIso } from '@/core/time/today'
import { clientView } from '../clientPanel/clientView'
import { startTestServer, type TestServer } from '../testing/startTestServer'

const today = dzisIso()
const reportBy = addDaysIso(today, 6)
const entry = (id: string, said: Partial<MemberClaim>): MemberClaim => ({
  id,
  date: '2026-03-02',
  type: '',
  amount: '',
  ...said,
})
const claims = [
  entry('noted', { type: 'Operacja', status: 'zgloszona', zglosDo: reportBy }),
  entry('reported', { type: 'Uraz', status: 'zgloszona', numerSzkody: 'PL/1', dataZgloszenia: addDaysIso(today, -64) }),
  entry('paid', { type: 'Pobyt w szpitalu', status: 'wyplacona', amount: '1 200,50', date: addDaysIso(today, -127) }),
  entry('refused', { type: 'Leczenie', status: 'odmowa' }),
  entry('typed', { type: 'Urodzenie dziecka', amount: '800' }),
]
const policy = {
  id: 'p1',
  insurer: 'Warta',
  number: 'W/1',
  startDate: '2024-01-01',
  members: [{ name: 'Ola Nowak', claims }],
}

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
  const anna = await server.addPerson('anna')
  const owner = { agentUid: anna.uid, agentEmail: anna.email, orgId: 'biuro' }
  const lead = { name: 'Ola Nowak', status: 'Polisa sprzedana', deleted: false, policies: [policy], ...owner }
  await server.documents.set(leadPath('ola'), lead)
  const reminder = { leadId: 'ola', kind: 'szkoda', date: reportBy, status: 'active', ownerUid: anna.uid }
  await server.documents.set([hardDeadlinesCollection, 'old'], reminder)
})
afterAll(() => server.close())

const casesOf = () => server.documents.list<SprawaSzkody>([claimsCollection])
const view = async () => clientView((await server.documents.find<LeadFields>(leadPath('ola')))!, [], await casesOf())

test('entries on a policy become cases once the office has them, each once', async () => {
  await server.jobs.workQueue(new Date())
  expect(await casesOf()).toEqual([])
  const before = await view()
  expect(before.zgloszenia.map(({ rodzaj, status }) => `${rodzaj} ${status}`)).toEqual([
    'Szkoda osobowa zgloszona',
    'Szkoda osobowa zgloszona',
    'Szkoda osobowa wyplacona',
    'Szkoda osobowa odmowa',
  ])

  await server.documents.set(systemConfigPath(), { pilotSzkody: { pelny: true, biura: ['biuro'] } })
  await server.jobs.workQueue(new Date())
  await server.documents.update(leadPath('ola'), { phone: '600100200' })
  await server.jobs.workQueue(new Date())

  const cases = await casesOf()
  const told = cases.map(({ status, rodzaj, kwoty }) => `${status} ${rodzaj} ${kwoty.wyplacona}`).toSorted()
  expect(told).toEqual([
    'robocza zdrowie_szpital 0',
    'zamknieta zdrowie_szpital 0',
    'zamknieta zdrowie_szpital 1200.5',
    'zamknieta zycie_zdarzenie 800',
    'zgloszona nnw 0',
  ])
  const deadlines = await server.documents.list<HardDeadline>([hardDeadlinesCollection])
  // Nobody is reminded of what is past, and of the report by its case alone.
  expect(deadlines.map(({ szkodaTermin }) => szkodaTermin).toSorted()).toEqual([
    'przedawnienie',
    'przedawnienie',
    'zgloszenie_tu',
  ])
  expect((await view()).zgloszenia.map(({ polisa, status }) => `${polisa} ${status}`).toSorted()).toEqual([
    'p1 wyplacona',
    'p1 wyplacona',
    'p1 zgloszona',
  ])
})

test('a client with hundreds of entries gets all his cases, a part at a time', async () => {
  const { id: _, ...owned } = (await server.documents.find<LeadFields>(leadPath('ola')))!
  const many = Array.from({ length: 250 }, (_entry, n) => entry(`many${n}`, { type: 'Uraz', status: 'odmowa' }))
  const policies = [{ ...policy, members: [{ name: 'Ola Nowak', claims: many }] }]
  await server.documents.set(leadPath('fleet'), { ...owned, policies })
  for (let turn = 0; turn < 3; turn++) await server.jobs.workQueue(new Date())
  expect((await casesOf()).filter(({ leadId }) => leadId === 'fleet')).toHaveLength(250)
})
