/*
 * Starts a real test server, calls the export as a manager, fetches the address it returns and
 * looks inside the ZIP. The server, the manager and the office 'biuro' are made once and shared,
 * so a test that needs other settings brings its own office or person. The text SECRET stands
 * wherever something must stay out, which lets one search over the whole archive prove that none
 * of it got through. The last test skips the function and makes addresses itself, to choose their
 * age.
 */
import { randomBytes } from 'node:crypto'
import { strFromU8, unzipSync } from 'fflate'
import { afterAll, beforeAll, expect, test } from 'vitest'
import {
  callEventsCollection,
  claimsCollection,
  directorViewsCollection,
  leadPath,
  organizationPath,
  userPath,
} from '@/core/database/paths'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'
import { archiveLink } from './gdprExportOrganization/archiveLink'

let server: TestServer
let manager: TestPerson
/**
 * Random bytes hardly compress and follow no pattern, so a lost, repeated or reordered piece would
 * show when the file is compared.
 */
const scan = randomBytes(2_500_000)
/** More than are read at once. */
const calls = 1001

beforeAll(async () => {
  server = await startTestServer()
  manager = await server.addPerson('manager', { role: 'Manager Zespołu', fcmToken: 'SECRET' })
  await server.documents.batch((batch) => {
    batch.set(organizationPath('biuro'), { name: 'Biuro', apiKey: 'SECRET' })
    batch.set(leadPath('ours'), { name: 'Żaneta Nowak', orgId: 'biuro', agentUid: manager.uid })
    batch.set(leadPath('theirs'), { name: 'SECRET', orgId: 'biuro2' })
    // The claim itself belongs to the office. SECRET stands in its rodzaj and in the document
    // nested beneath it, so neither may reach the archive.
    batch.set([claimsCollection, 'claim'], { leadId: 'kept', orgId: 'biuro', osobowa: true, rodzaj: 'SECRET' })
    batch.set([claimsCollection, 'claim', 'medyczne', 'opis'], { opis: 'SECRET' })
    for (let n = 0; n < calls; n++) batch.set([callEventsCollection, `call${n}`], { orgId: 'biuro', numerProby: n })
  })
  await server.files.save('documents/biuro/ours/skan łąki.bin', scan)
  await server.files.save('documents/biuro2/theirs/scan.bin', Buffer.from('SECRET'))
  // This file lies in the office's folder, but its lead belongs to 'biuro2': the folder alone must
  // not let a file in.
  await server.files.save('documents/biuro/theirs/added while helping.bin', Buffer.from('SECRET'))
})

afterAll(() => server.close())

const exportAs = (person: TestPerson) => server.call(person, 'gdprExportOrganization')

test("the archive holds the office's records and files, and nothing secret, medical or foreign", async () => {
  const { answer } = await exportAs(manager)
  expect(answer).toMatchObject({ klienci: 1, pliki: 1 })

  const archive = unzipSync(new Uint8Array(await (await fetch(String(answer.url))).arrayBuffer()))
  expect(JSON.parse(strFromU8(archive['klienci.json']))).toMatchObject([{ id: 'ours', name: 'Żaneta Nowak' }])
  const found: { numerProby: number }[] = JSON.parse(strFromU8(archive['polaczenia.json']))
  // The set would shrink if a page were skipped, and the length would grow if one were read twice,
  // so both are checked.
  expect(new Set(found.map(({ numerProby }) => numerProby)).size).toBe(calls)
  expect(found).toHaveLength(calls)
  expect(scan.equals(archive['pliki/documents/biuro/ours/skan łąki.bin'])).toBe(true)
  // The archive is made when the address is fetched, after the audit entry was written, so the
  // export already lists itself.
  expect(strFromU8(archive['dziennik_zdarzen.json'])).toContain('EKSPORT_DANYCH_BIURA')
  // Gathers the names of offending entries instead of a yes or no, so a failure says which list or
  // file holds the secret.
  expect(Object.keys(archive).filter((name) => Buffer.from(archive[name]).includes('SECRET'))).toEqual([])
})

test('while the office protects its advisers, their clients are masked, and nothing else tells of them', async () => {
  const adviser = await server.addPerson('doradca', { orgId: 'chronione' })
  const boss = await server.addPerson('boss', { role: 'Manager Zespołu', orgId: 'chronione' })
  const his = { orgId: 'chronione', agentUid: adviser.uid, agentEmail: adviser.email }
  const own = { orgId: 'chronione', agentUid: boss.uid, agentEmail: boss.email }
  const named = (leadId: string) => ({ orgId: 'chronione', leadId, leadName: 'Ewa Tajna' })
  await server.documents.batch((batch) => {
    batch.set(organizationPath('chronione'), { name: 'Biuro' })
    batch.set(leadPath('hidden'), { ...his, name: 'Ewa Tajna', phone: '600700800' })
    // Also the adviser's client, but with a sold policy: this name is expected in full below.
    batch.set(leadPath('bought'), { ...his, name: 'Jan Jawny', status: 'Polisa sprzedana' })
    batch.set(leadPath('own'), { ...own, name: 'Ola Jawna' })
    batch.set([claimsCollection, 'hiddenClaim'], named('hidden'))
    batch.set([callEventsCollection, 'hiddenCall'], named('hidden'))
    batch.set([callEventsCollection, 'ownCall'], { orgId: 'chronione', leadId: 'own' })
    batch.set([directorViewsCollection, 'directorVisit'], { orgId: 'chronione', leadId: 'hidden' })
  })
  // The file name holds the client's name too, so even a path in the archive would give it away.
  // The third folder is named after the claim, not the client.
  for (const path of ['documents/chronione/hidden', 'documents/chronione/own', 'szkody/chronione/hiddenClaim'])
    await server.files.save(`${path}/Ewa Tajna.bin`, scan)
  const contents = async () => {
    const { answer } = await exportAs(boss)
    const archive = unzipSync(new Uint8Array(await (await fetch(String(answer.url))).arrayBuffer()))
    const texts = Object.entries(archive).filter(([name]) => name.endsWith('.json'))
    const files = Object.keys(archive).filter((name) => name.startsWith('pliki/'))
    return { pliki: answer.pliki, files, text: texts.map(([, content]) => strFromU8(content)).join() }
  }

  const hidden = await contents()
  expect(hidden).toMatchObject({ pliki: 1, files: ['pliki/documents/chronione/own/Ewa Tajna.bin'] })
  for (const shown of ['Ewa T.***', 'Jan Jawny', 'Ola Jawna', 'ownCall', 'directorVisit'])
    expect(hidden.text).toContain(shown)
  for (const secret of ['Tajna', '600700800', 'hiddenCall', 'hiddenClaim']) expect(hidden.text).not.toContain(secret)

  // Until now the office had no such field and its clients were masked: protection holds unless it
  // is set to false.
  await server.documents.update(organizationPath('chronione'), { ochronaDanychAgentow: false })
  expect((await contents()).text).toContain('Ewa Tajna')
})

test('an adviser gets no export', async () => {
  expect((await exportAs(await server.addPerson('agent'))).status).toBe(403)
})

test('the address fails after an hour, when it was changed, and once its manager is switched off', async () => {
  const deputy = await server.addPerson('deputy', { role: 'Administrator Biura' })
  // An address made 55 minutes ago has 5 left, and one made 61 minutes ago ended a minute ago.
  const madeAgo = (minutes: number) => archiveLink(server.secret, 'biuro', deputy.uid, Date.now() - minutes * 60_000)
  async function statusOf(url: string) {
    const response = await fetch(url)
    await response.arrayBuffer()
    return response.status
  }

  expect(await statusOf(madeAgo(55))).toBe(200)
  expect(await statusOf(madeAgo(61))).toBe(403)
  // Puts a 9 before the digits, which moves the end far into the future, so only the signature can
  // refuse this one.
  expect(await statusOf(madeAgo(61).replace('until=', 'until=9'))).toBe(403)
  await server.documents.update(userPath(deputy.uid), { isBlocked: true })
  // The address is brand new and rightly signed; it fails because the person is looked up again
  // when it is fetched.
  expect(await statusOf(madeAgo(0))).toBe(403)
})
