import { afterAll, beforeAll, expect, test } from 'vitest'
import { oneToOneTalksCollection, userPath } from '@/core/database/paths'
import type { UserProfile } from '@/core/records/user'
import { minutaMs } from '@/core/time/days'
import { startTestServer, type TestServer } from '../testing/startTestServer'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.close())

test.each<[string, Partial<UserProfile>[], string]>([
  ['is switched off', [{ isBlocked: true }], 'odwolana'],
  ['is switched off by mistake, and on again', [{ isBlocked: true }, { isBlocked: false }], 'zaplanowana'],
  ['moves to another office', [{ orgId: 'other' }], 'odwolana'],
  ['gets another name', [{ name: 'Ewa' }], 'zaplanowana'],
])('a talk planned with somebody who %s', async (what, changes, status) => {
  const { uid } = await server.addPerson(what.replace(/\W/g, ''))
  const talk = { orgId: 'biuro', agentUid: uid, status: 'zaplanowana' }
  const [coming, past] = ['coming', 'past'].map((when) => [oneToOneTalksCollection, `${when}-${uid}`])
  await server.documents.set(coming, { ...talk, termin: '2099-01-10T10:00' })
  await server.documents.set(past, { ...talk, termin: '2026-01-10T10:00' })
  for (const change of changes) await server.documents.update(userPath(uid), change)
  await server.jobs.workQueue(new Date(Date.now() + 15 * minutaMs))
  expect(await server.documents.find(coming)).toMatchObject({ status })
  expect(await server.documents.find(past)).toMatchObject({ status: 'zaplanowana' })
})
