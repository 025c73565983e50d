import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Data, Path, Stored } from '@/core/database/documents'
import { hardDeadlinesCollection, leadPath, mailQueueCollection, messagesCollection, dataPath } from '@/core/paths'
import { jobQueueCollection } from '../../jobs/frame/enqueue'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'

let server: TestServer
let owner: TestPerson
let manager: TestPerson
beforeAll(async () => {
  server = await startTestServer()
  owner = await server.addPerson('owner')
  manager = await server.addPerson('manager', { role: 'Manager Zespołu', fcmToken: 'TOKEN', supportPin: 'PIN' })
})
afterAll(() => server.close())

const restore = (person: TestPerson, part: object) =>
  server.call(person, 'przywrocKopie', { exportVersion: 3, ...part })

async function backup(): Promise<Record<string, Stored<Data>[]>> {
  const { sekcje } = (await server.call(owner, 'kopiaZapasowa', {})).answer as unknown as { sekcje: string[] }
  const found: Record<string, Stored<Data>[]> = {}
  for (const sekcja of sekcje) {
    found[sekcja] = []
    for (let po = ''; ; po = found[sekcja].at(-1)!.id) {
      const { rekordy } = (await server.call(owner, 'kopiaZapasowa', { sekcja, po })).answer as unknown as {
        rekordy: Stored<Data>[]
      }
      if (rekordy.length === 0) break
      found[sekcja].push(...rekordy)
    }
  }
  return found
}

test('what was lost comes back, what is newer stays, nobody is rung, and no secret is in the file', async () => {
  const { documents } = server
  const ofManager = { orgId: 'biuro', agentUid: manager.uid, agentEmail: manager.email }
  const claim = { ...ofManager, leadId: 'anna', terminy: [], osobowa: true, rodzaj: 'zdrowie', podrodzaj: 'SECRET' }
  const records: [Path, Data][] = [
    [leadPath('anna'), { ...ofManager, name: 'Anna', status: 'Nowy', createdAt: new Date().toISOString() }],
    [leadPath('jan'), { ...ofManager, name: 'Jan' }],
    [['szkody', 'case'], claim],
    [
      ['szkody', 'case', 'zdarzenia', 'e1'],
      { opis: 'Zgłoszono', kiedy: '2026-01-01', kto: manager.uid, meta: { krok: 'x' } },
    ],
    [['szkody', 'case', 'medyczne', 'm1'], { opis: 'SECRET' }],
    [['users', manager.uid, 'trenerSessions', 's1'], { transcript: 'SECRET' }],
    [['api_keys', 'k'], { hash: 'SECRET', orgId: 'biuro' }],
    [['organizations', 'biuro'], { name: 'Biuro', apiKey: 'SECRET' }],
    [[hardDeadlinesCollection, 'd'], { ownerUid: manager.uid, leadId: 'anna', status: 'active' }],
    [dataPath(messagesCollection, 'm'), { senderEmail: owner.email, recipientEmail: manager.email, text: 'x' }],
    [[mailQueueCollection, 'waiting'], { agentId: manager.uid, to: 'a@example.com', status: 'pending' }],
  ]
  for (const [path, data] of records) await documents.set(path, data)
  for (let n = 0; n < 205; n++) await documents.set(['ledger', `l${n}`], { n })

  const file = await backup()
  const text = JSON.stringify(file)
  for (const secret of ['SECRET', 'TOKEN', 'PIN']) expect(text).not.toContain(secret)
  expect(file.ledger).toHaveLength(205)

  const lost = [
    leadPath('anna'),
    ['szkody', 'case', 'zdarzenia', 'e1'],
    ['ledger', 'l7'],
    ...records.slice(8).map(([path]) => path),
  ]
  const before = await Promise.all(lost.map((path) => documents.find<Data>(path)))
  for (const path of lost) await documents.delete(path)
  await documents.update(leadPath('jan'), { name: 'Jan, poprawiony' })
  for (const { id } of await documents.list([jobQueueCollection])) await documents.delete([jobQueueCollection, id])

  const ids = file.leads.map(({ id }) => ({ id }))
  const count = await restore(owner, { sekcja: 'leads', rekordy: ids, tylkoPolicz: true })
  expect(count.answer).toMatchObject({ jest: ids.length - 1 })
  for (const [sekcja, rekordy] of Object.entries(file)) {
    for (let start = 0; start < rekordy.length; start += 200)
      expect((await restore(owner, { sekcja, rekordy: rekordy.slice(start, start + 200) })).status).toBe(200)
  }

  const after = await Promise.all(lost.map((path) => documents.find<Data>(path)))
  // A mail that waited may have gone out since.
  expect(after).toEqual(before.map((record) => (record?.id === 'waiting' ? { ...record, status: 'error' } : record)))
  expect(await documents.find(leadPath('jan'))).toMatchObject({ name: 'Jan, poprawiony' })
  expect(await documents.find(['klienci_index', 'anna'])).toMatchObject({ name: 'Anna' })
  expect(await documents.list([jobQueueCollection])).toEqual([])
})

test('only the owner gets or restores a backup, and nothing without an id', async () => {
  const part = { sekcja: 'leads', rekordy: [{ id: 'x' }] }
  expect((await server.call(manager, 'kopiaZapasowa', {})).status).toBe(403)
  expect((await restore(manager, part)).status).toBe(403)
  expect((await restore(owner, { ...part, rekordy: [{ name: 'x' }] })).status).toBe(400)
})
