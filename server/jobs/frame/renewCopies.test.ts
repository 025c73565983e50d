import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { orderBy, removeField, type Data } from '@/core/database/documents'
import {
  calendarAlarmsCollection,
  hardDeadlinesCollection,
  leadIndexCollection,
  leadPath,
  occupancyCollection,
  userPath,
} from '@/core/database/paths'
import type { Follower } from '../../database/contract'
import { SqlFailure } from '../../database/storage/sql'
import { startTestServer, type TestServer } from '../../testing/startTestServer'
import { renewCopies } from './renewCopies'

let server: TestServer
beforeAll(async () => void (server = await startTestServer({ settings: { LOG_LEVEL: 'silent' } })))
afterAll(() => server.close())

test('copies in an earlier form are right after the start of a newer version', async () => {
  const { documents, pool, databaseUrl } = server
  const agent = await server.addPerson('agent', { externalContacts: [{ uid: 'friend' }] as never })
  const meeting = { id: 'm1', date: '2099-01-05', time: '10:00', reminders: [15] }
  const owner = { agentUid: agent.uid, agentEmail: agent.email, orgId: 'biuro' }
  await documents.set(leadPath('busy'), { ...owner, name: 'Anna', meetings: [meeting] })
  await documents.set(leadPath('idle'), { ...owner, name: 'Jan' })
  await documents.set([hardDeadlinesCollection, 'own'], { ownerUid: agent.uid, leadId: 'busy' })
  const paths = [
    [leadIndexCollection, 'busy'],
    [occupancyCollection, 'busy'],
    [occupancyCollection, 'idle'],
    [calendarAlarmsCollection, 'lead_busy'],
    userPath(agent.uid),
    leadPath('busy'),
  ]
  const read = () => Promise.all(paths.map((path) => documents.find<Data>(path)))
  const right = await read()
  expect(right.map(Boolean)).toEqual([true, true, false, true, true, true])

  await documents.batch((batch) => {
    batch.update([leadIndexCollection, 'busy'], { listOrder: removeField() })
    batch.delete([occupancyCollection, 'busy'])
    batch.set([occupancyCollection, 'idle'], { orgId: 'biuro', terminy: [meeting] })
    batch.delete([calendarAlarmsCollection, 'lead_busy'])
    batch.delete(['copy_formats', 'stored'])
  })
  await pool.query(
    `update documents set data = (data::jsonb - 'contactUids' - 'hasDeadlines')::text, keys = keys - 'contactUids'
    where id in ($1, 'busy') and data ~ 'contactUids|hasDeadlines'`,
    [agent.uid],
  )

  const newer = await startTestServer({ settings: { DATABASE_URL: databaseUrl } })
  expect(await read()).toEqual(right)
  const asAgent = await newer.documentsOf(agent)
  const listed = await asAgent.list([leadIndexCollection], [orderBy('listOrder', 'desc')])
  expect(listed.map(({ id }) => id).toSorted()).toEqual(['busy', 'idle'])
  await newer.close()
})

test('two servers renew copies once, again after a crash, and not at the next start', async () => {
  const ids = ['a', 'b', 'c']
  await server.documents.batch((batch) => ids.forEach((id) => batch.set(['sources', id], { id })))
  const follow = vi.fn<NonNullable<Follower['follow']>>(({ id, after }, tx) => tx.set(['mirrors', id], { after }))
  const start = (copyFormat: number) =>
    renewCopies(server, { mirror: { followers: [{ collection: 'sources', copyFormat, follow }] } })
  const told = () =>
    follow.mock.calls
      .splice(0)
      .map(([{ id }]) => id)
      .toSorted()

  await Promise.all([start(1), start(1)])
  expect(told()).toEqual(ids)
  await start(1)
  expect(told()).toEqual([])

  follow.mockImplementationOnce(() => {
    throw new SqlFailure(new Error('The connection is lost'))
  })
  await expect(start(2)).rejects.toThrow('The connection is lost')
  told()
  // A record that the follower cannot read keeps neither the others nor the server waiting.
  follow.mockImplementationOnce(() => {
    throw new TypeError('An odd record')
  })
  await start(2)
  expect(told()).toEqual(ids)
  await start(2)
  expect(told()).toEqual([])
})
