import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { where, type Constraint, type Path } from '@/core/database/documents'
import { delegationDocId, leadPath, organizationPath, userPath } from '@/core/database/paths'
import type { Lead } from '@/core/records/lead'
import { createDatabase, listenList, setDatabaseAccount, type Database } from '@/platform/database'
import { startTestServer, type TestPerson, type TestServer } from '../testing/startTestServer'

let server: TestServer
let agent: TestPerson
const clients: Database[] = []

beforeAll(async () => {
  server = await startTestServer()
  agent = await server.addPerson('agent')
  const lead = { name: 'Anna Kowalska', status: 'Kontakt', orgId: 'biuro', agentUid: agent.uid }
  await server.documents.set(leadPath('anna'), lead)
})
afterEach(() => clients.splice(0).forEach((db) => setDatabaseAccount(db, null)))
afterAll(() => server.close())

/** What a live query shows: the names, or the code with which it was refused. */
function watch(
  person: TestPerson,
  collection: Path = ['klienci_index'],
  asked: Constraint = where('orgId', '==', 'biuro'),
) {
  const db = createDatabase({ address: server.url, WebSocket })
  clients.push(db)
  setDatabaseAccount(db, person)
  let shown: unknown = 'waiting'
  listenList<Lead>(
    db,
    collection,
    [asked],
    ({ records, fromCache }) => {
      if (!fromCache) shown = records.map(({ name }) => name)
    },
    ({ code }) => (shown = code),
  )
  return () => expect.poll(() => shown, { timeout: 10_000 })
}

test("an assistant's list follows the delegation", async () => {
  const assistant = await server.addPerson('assistant')
  const list = watch(assistant)
  await list().toEqual([])

  const asAgent = await server.documentsOf(agent)
  const path = ['delegations', delegationDocId(agent.uid, assistant.uid)]
  const pair = {
    bossUid: agent.uid,
    bossEmail: agent.email,
    bossName: 'agent',
    assistantUid: assistant.uid,
    assistantEmail: assistant.email,
    assistantName: 'assistant',
    orgId: 'biuro',
    createdAt: '2026-01-01',
    createdBy: agent.email,
  }
  await asAgent.set(path, { ...pair, status: 'active', scope: { clients: true } })
  await list().toEqual(['Anna Kowalska'])
  await asAgent.update(path, { intake: 'selected' })
  await list().toEqual([])
  await asAgent.update(leadPath('anna'), { secretariatMode: 'shared' })
  await list().toEqual(['Anna Kowalska'])
  await asAgent.update(path, { status: 'revoked' })
  await list().toEqual([])
})

test("a manager's list follows his office and ends with a block", async () => {
  const manager = await server.addPerson('manager', { role: 'Manager Zespołu' })
  const list = watch(manager)
  await list().toEqual(['Anna Kowalska'])
  await server.documents.update(userPath(manager.uid), { orgId: 'other' })
  await list().toEqual([])
  await server.documents.update(userPath(manager.uid), { orgId: 'biuro' })
  await list().toEqual(['Anna Kowalska'])
  await server.documents.update(userPath(manager.uid), { isBlocked: true })
  await list().toBe('permission-denied')
})

test("a director's list follows the structure and the office's protection", async () => {
  await server.documents.set(['struktury', 'north'], { biura: [] })
  const list = watch(await server.addPerson('director', { orgId: 'head', strukturaId: 'north' }))
  await list().toEqual([])
  await server.documents.update(['struktury', 'north'], { biura: ['biuro'] })
  await list().toEqual(['Anna'])
  await server.documents.set(organizationPath('biuro'), { ochronaDanychAgentow: false })
  await list().toEqual(['Anna Kowalska'])
  await server.documents.set(organizationPath('biuro'), { ochronaDanychAgentow: true })
  await list().toEqual(['Anna'])
})

test('a list waits, unrefused, while the office demands a second factor that the account lacks', async () => {
  await server.documents.set(organizationPath('strict'), { name: 'Ostrożne', require2FA: true })
  const member = await server.addPerson('member', { orgId: 'strict' })
  await server.documents.set(leadPath('jan'), { name: 'Jan', orgId: 'strict', agentUid: member.uid })
  const list = watch(member, ['klienci_index'], where('orgId', '==', 'strict'))
  await watch(member, ['organizations'], true)().toEqual(['Ostrożne'])
  await list().toBe('waiting')
  await server.documents.update(organizationPath('strict'), { require2FA: false })
  await list().toEqual(['Jan'])
})
