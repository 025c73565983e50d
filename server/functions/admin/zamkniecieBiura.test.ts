import { afterAll, beforeAll, expect, test } from 'vitest'
import { where } from '@/core/database/documents'
import { dataPath, leadPath, organizationPath, userPath } from '@/core/paths'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'

let server: TestServer
let owner: TestPerson
beforeAll(async () => {
  server = await startTestServer()
  owner = await server.addPerson('owner', { language: 'de' })
})
afterAll(() => server.close())

const textsFor = async (email: string) => {
  const messages = await server.documents.list<{ text: string }>(dataPath('messages'), [
    where('recipientEmail', '==', email),
  ])
  return messages.map(({ text }) => text).join()
}

test.each([
  [true, 'closed', true],
  [false, 'active', false],
])('a request to close an office, confirmed: %s', async (zamknij, status, isBlocked) => {
  const orgId = `biuro-${status}`
  const manager = await server.addPerson(`manager-${status}`, { orgId, role: 'Manager Zespołu' })
  const answer = { orgId, zamknij }
  await server.documents.set(organizationPath(orgId), { name: 'Biuro Anny', ownerEmail: manager.email })
  await server.documents.set(leadPath(orgId), { orgId, name: 'Klient' })
  expect((await server.call(owner, 'zamkniecieBiura', answer)).status).toBe(409)

  const asks = { status: 'deletion_requested', deletedBy: manager.email }
  await (await server.documentsOf(manager)).update(organizationPath(orgId), asks)
  expect(await textsFor(owner.email)).toContain('Schließung des Büros Biuro Anny')
  expect((await server.call(manager, 'zamkniecieBiura', answer)).status).toBe(403)
  expect((await server.call(owner, 'zamkniecieBiura', answer)).status).toBe(200)

  expect(await server.documents.find(organizationPath(orgId))).toMatchObject({ status })
  expect(!!(await server.documents.find<{ isBlocked?: boolean }>(userPath(manager.uid)))?.isBlocked).toBe(isBlocked)
  expect(await server.documents.find(leadPath(orgId))).toMatchObject({ name: 'Klient' })
  expect((await textsFor(manager.email)).includes('odrzucił')).toBe(!zamknij)

  if (!zamknij) return
  await server.call(owner, 'adminKonto', { uid: manager.uid, akcja: 'przywroc' })
  expect(await server.documents.find(organizationPath(orgId))).toMatchObject({ status: 'active' })
})
