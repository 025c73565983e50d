/*
 * Runs a test server and checks when an office stops and starts taking contacts from outside.
 * `takers` asks the three public entrances of an office, and the tests compare its answers before
 * and after each change. The first test takes a request to be closed through both answers, the
 * second moves, suspends, restores and deletes the people of an office. Both share one server and
 * one owner, whose language is German.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { where } from '@/core/database/documents'
import {
  dataPath,
  jobOffersCollection,
  leadPath,
  organizationPath,
  referrersCollection,
  userPath,
} from '@/core/database/paths'
import { hashOfKey } from '../settings/kluczApiBiura'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'

let server: TestServer
let owner: TestPerson
beforeAll(async () => {
  server = await startTestServer()
  owner = await server.addPerson('owner', { language: 'de' })
})
afterAll(() => server.close())

/**
 * Joins all texts to one address, so that a test can search them at once; without messages it
 * gives an empty string.
 */
const textsFor = async (email: string) => {
  const messages = await server.documents.list<{ text: string }>(dataPath('messages'), [
    where('recipientEmail', '==', email),
  ])
  return messages.map(({ text }) => text).join()
}

const [offer, link] = ['a1b2c3d4e5f6a7b8c9d0e1f2', 'a1b2c3d4e5f6']

/** What its key, a referrer's link and a job's page answer to whoever leaves a contact there. */
async function takers(orgId: string): Promise<number[]> {
  const { documents, url } = server
  // All three records are written anew on each call and point to the office asked about, so a
  // changed answer comes from the state of the office and its people. The referrer and the job
  // offer have fixed ids: calls for two offices must not overlap.
  await documents.set(['api_keys', orgId], { orgId, hash: hashOfKey(`key-of-${orgId}`) })
  await documents.set([referrersCollection, 'r'], { orgId, kod: link, status: 'aktywny', agentUid: '' })
  await documents.set([jobOffersCollection, offer], { orgId, aktywna: true })
  const headers = { 'content-type': 'application/json', authorization: `Bearer key-of-${orgId}` }
  const body = JSON.stringify({ phone: '601100200' })
  const answers = await Promise.all([
    fetch(`${url}/fn/inboundLead`, { method: 'POST', headers, body }),
    fetch(`${url}/api/polecam/strona?t=klient&k=${link}`),
    fetch(`${url}/api/rekrutacja/strona?s=${offer}`),
  ])
  // The order is that of the requests: key, referrer's link, job page. An open office gives 200,
  // 200, 200 and a closed one 403, 404, 404.
  return answers.map(({ status }) => status)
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
  // The office has no status yet, so there is no request to answer.
  expect((await server.call(owner, 'zamkniecieBiura', answer)).status).toBe(409)
  expect(await takers(orgId)).toEqual([200, 200, 200])

  const asks = { status: 'deletion_requested', deletedBy: manager.email }
  // The request is written with the manager's own access, not the server's, and it is this write
  // that brings the owner the German message.
  await (await server.documentsOf(manager)).update(organizationPath(orgId), asks)
  expect(await textsFor(owner.email)).toContain('Schließung des Büros Biuro Anny')
  // Whoever asks for the closing cannot grant it himself.
  expect((await server.call(manager, 'zamkniecieBiura', answer)).status).toBe(403)
  expect((await server.call(owner, 'zamkniecieBiura', answer)).status).toBe(200)

  expect(await server.documents.find(organizationPath(orgId))).toMatchObject({ status })
  expect(!!(await server.documents.find<{ isBlocked?: boolean }>(userPath(manager.uid)))?.isBlocked).toBe(isBlocked)
  expect(await server.documents.find(leadPath(orgId))).toMatchObject({ name: 'Klient' })
  // Only a refusal is told to the asker.
  expect((await textsFor(manager.email)).includes('odrzucił')).toBe(!zamknij)

  // What follows needs a closed office; after a refusal it is active already.
  if (!zamknij) return
  expect(await takers(orgId)).toEqual([403, 404, 404])
  // Bringing back one blocked account is enough to reopen the whole office.
  await server.call(owner, 'adminKonto', { uid: manager.uid, akcja: 'przywroc' })
  expect(await server.documents.find(organizationPath(orgId))).toMatchObject({ status: 'active' })
})

test('an office that its last one leaves takes nobody until somebody works there again', async () => {
  const { documents, addPerson, call } = server
  await documents.set(organizationPath('left'), { name: 'Biuro Ewy', status: 'active' })
  await documents.set(organizationPath('next'), { name: 'Biuro Jana', status: 'active' })
  const [first, last] = [await addPerson('first', { orgId: 'left' }), await addPerson('last', { orgId: 'left' })]
  const move = ({ uid }: TestPerson, orgId: string) => call(owner, 'adminKonto', { uid, akcja: 'przenies', orgId })
  // One of two people goes, so the office still takes contacts; only the second move empties it.
  await move(first, 'next')
  expect(await takers('left')).toEqual([200, 200, 200])
  await move(last, 'next')
  expect(await takers('left')).toEqual([403, 404, 404])
  await move(first, 'left')
  expect(await takers('left')).toEqual([200, 200, 200])
  // The only person there is suspended, which counts like an empty office. Further down, deleting
  // the profile has the same effect.
  await call(owner, 'adminKonto', { uid: first.uid, akcja: 'zawies' })
  expect(await takers('left')).toEqual([403, 404, 404])
  await call(owner, 'adminKonto', { uid: first.uid, akcja: 'przywroc' })
  expect(await takers('left')).toEqual([200, 200, 200])
  await documents.delete(userPath(first.uid))
  expect(await takers('left')).toEqual([403, 404, 404])
})
