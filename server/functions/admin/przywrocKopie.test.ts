import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer, type TestServer } from '../../testing/startTestServer'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.close())

test('an emptied office gets its clients back, history and times included, and only through the owner', async () => {
  const [owner, manager] = [
    await server.addPerson('owner'),
    await server.addPerson('manager', { role: 'Manager Zespołu' }),
  ]
  const path = ['klienci', 'anna']
  const history = [
    { id: 'h', date: '2026-01-05T10:00:00.000Z', type: 'note', content: 'Woli rano', user: manager.email },
  ]
  await server.documents.set(path, {
    name: 'Anna',
    orgId: 'biuro',
    agentUid: manager.uid,
    agentEmail: manager.email,
    history,
  })
  const stored = await server.documents.find(path)
  await server.documents.delete(path)

  const part = { exportVersion: 3, sekcja: 'leads', rekordy: [JSON.parse(JSON.stringify(stored))] }
  expect((await server.call(manager, 'przywrocKopie', part)).status).toBe(403)
  expect((await server.call(owner, 'przywrocKopie', { ...part, rekordy: [{ name: 'x' }] })).status).toBe(400)
  expect((await server.call(owner, 'przywrocKopie', part)).answer).toMatchObject({ zapisano: 1 })
  expect(await server.documents.find(path)).toEqual(stored)
  expect(await server.documents.find(['klienci_index', 'anna'])).toMatchObject({ name: 'Anna' })
})
