/*
 * Plays the life of a claim's medical files against a test server: upload, download, refusal,
 * deletion and the retention job. The claims are written straight into the database, while the
 * files go through the server functions as a signed-in person would send them. Each test then
 * looks at the replies and at what is left in documents and storage, since a file and its entry
 * must come and go together.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Data, ServerTime, serverTime } from '@/core/database/documents'
import { claimPartPath, claimPath, leadPath, supportAccessCollection } from '@/core/database/paths'
import claimRetention from '../../jobs/claimRetention'
import { medicalFilePath } from '../../files/medicalFiles'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'

let server: TestServer
let agent: TestPerson, manager: TestPerson, owner: TestPerson
const scan = Buffer.from('%PDF-1.7 Operacja serca')

beforeAll(async () => {
  server = await startTestServer()
  agent = await server.addPerson('agent')
  manager = await server.addPerson('manager', { role: 'Manager Zespołu' })
  owner = await server.addPerson('owner')
  await server.documents.set(leadPath('lead'), { name: 'Anna', orgId: 'biuro', agentUid: agent.uid })
})
afterAll(() => server.close())

/**
 * By default a personal, open claim of `agent` with consent given, which is what an upload needs.
 * The changes are spread last, so they win over these.
 */
const addClaim = (id: string, changes: Data = {}) =>
  server.documents.set(claimPath(id), {
    ...{ leadId: 'lead', orgId: 'biuro', agentUid: agent.uid, osobowa: true, status: 'zgloszona' },
    ...{ zgodaMedyczna: { jest: true }, ...changes },
  })

function upload(person: TestPerson, szkodaId: string, bytes = scan, rodzaj = 'wypis') {
  const file = { szkodaId, rodzaj, nazwa: 'wypis ze szpitala.pdf', dane: bytes.toString('base64') }
  return server.call(person, 'szkodaMedycznyWgraj', file)
}

const download = ({ token }: TestPerson, s: string, d: string) =>
  fetch(`${server.url}/fn/szkodaMedycznyPobierz?${new URLSearchParams({ s, d })}`, {
    headers: { authorization: `Bearer ${token}` },
  })

test("a medical file comes back to the claim's agent, and to nobody else", async () => {
  await addClaim('c')
  const id = String((await upload(agent, 'c')).answer.id)
  const reply = await download(agent, 'c', id)
  expect(Buffer.from(await reply.arrayBuffer()).equals(scan)).toBe(true)
  expect(reply.headers.get('cache-control')).toBe('no-store')

  const refuses = async (other: TestPerson) => {
    expect((await download(other, 'c', id)).status).toBe(403)
    expect((await upload(other, 'c')).status).toBe(403)
    expect((await server.call(other, 'szkodaMedycznyUsun', { szkodaId: 'c', dokumentId: id })).status).toBe(403)
  }
  await refuses(manager)
  await refuses(owner)
  // A support session is opened for real, with a grant of five minutes, because the owner must be
  // refused during such a visit too, not just under his own name.
  const openForSupport = { grantedAt: serverTime(), expiresAt: new ServerTime(Date.now() + 300_000) }
  await server.documents.set([supportAccessCollection, agent.uid], openForSupport)
  expect((await server.call(owner, 'startSupportSession', { targetUid: agent.uid })).status).toBe(200)
  await refuses(owner)
  // The general address for stored files refuses even the claim's agent, so the claim's own
  // function, with its checks, can't be gone round.
  const stored = `${server.url}/files/stored?${new URLSearchParams({ path: medicalFilePath('c', id) })}`
  for (const { token } of [agent, owner])
    expect((await fetch(stored, { headers: { authorization: `Bearer ${token}` } })).status).toBe(403)

  // The second call finds no entry and still answers 200, so a client may repeat a deletion whose
  // answer was lost.
  for (const _ of ['first', 'again'])
    expect((await server.call(agent, 'szkodaMedycznyUsun', { szkodaId: 'c', dokumentId: id })).status).toBe(200)
  expect(await server.files.list('szkody_medyczne/c/')).toEqual([])
  expect(await server.documents.list(claimPartPath('c', 'medyczne'))).toEqual([])
})

// The first three rows fail on the bytes, before anything is saved; the HTML is refused although
// its name ends in .pdf. The last three fail in the transaction, when the file is already stored,
// so there the empty folder proves the cleanup. The big file is about 14 million characters in
// base64, still within the function's 15 MB.
test.each([
  ['typ_niedozwolony', {}, Buffer.from('<html>')],
  ['pdf_aktywna_tresc', {}, Buffer.from('%PDF-1.7 << /S /JavaScript >>')],
  ['plik_za_duzy', {}, Buffer.concat([scan, Buffer.alloc(10 * 1024 * 1024)])],
  ['brak-zgody-medycznej', { zgodaMedyczna: null }, scan],
  ['brak-zgody-medycznej', { osobowa: false }, scan],
  ['brak-zgody-medycznej', { status: 'zamknieta' }, scan],
])('a refusal says %s of a claim with %j, and nothing stays', async (blad, changes, bytes) => {
  await addClaim('refused', changes)
  expect((await upload(agent, 'refused', bytes)).answer).toMatchObject({ blad })
  expect(await server.files.list('szkody_medyczne/refused/')).toEqual([])
})

test('personal claims go when their time is up, with all that hangs on them', async () => {
  const closed = { status: 'zamknieta', zamknietoAt: '2020-03-01T10:00:00.000Z', usunacDanePo: '' }
  await addClaim('due', { usunacDanePo: '' })
  // Uploaded while the claim is still open, as a closed one would refuse it.
  await upload(agent, 'due')
  await server.documents.set(['hard_deadlines', 'szk_due_oc_90'], { title: 'Wypłata: Anna' })
  await server.documents.update(claimPath('due'), { ...closed, usunacDanePo: '2026-03-01' })
  await addClaim('mistaken', { ...closed, deleted: true })
  await addClaim('tomorrow', { ...closed, usunacDanePo: '2026-03-02' })
  await addClaim('damage', { ...closed, osobowa: false, deleted: true })
  await addClaim('open', { usunacDanePo: '' })

  // It is 2 March in Warsaw. `due` ended on 1 March and goes; `tomorrow`, dated 2 March, stays
  // through that day. `mistaken` goes as a deleted personal claim, while `damage`, deleted too but
  // not personal, is left alone.
  await claimRetention.run!({ ...server, now: new Date('2026-03-02T03:00:00Z') })
  const left = await Promise.all(
    ['due', 'mistaken', 'tomorrow', 'damage', 'open'].map((id) => server.documents.find(claimPath(id))),
  )
  expect(left.map((claim) => claim?.id)).toEqual([undefined, undefined, 'tomorrow', 'damage', 'open'])
  expect(await server.files.list('szkody_medyczne/due/')).toEqual([])
  expect(await server.documents.list(claimPartPath('due', 'medyczne'))).toEqual([])
  expect(await server.documents.find(['hard_deadlines', 'szk_due_oc_90'])).toBeNull()
})
