// What was written without a connection, in the list that only the server fills.
import 'fake-indexeddb/auto'
import { WebSocket } from 'ws'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { where } from '@/core/database/documents'
import { changesEntry } from '@/core/leads/changesEntry'
import { chosenOver } from '@/core/leads/standingStatus'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { leadCopies } from '@/platform/database/leadCopies'
import {
  dataPath,
  globalCalendarCollection,
  leadIndexCollection,
  leadPath,
  leadsCollection,
  recentHistoriesCollection,
} from '@/core/database/paths'
import type { LeadIndexRecord, RecentHistory } from '@/core/records/lead'
import {
  addDocument,
  arrayUnion,
  countUnsent,
  createDatabase,
  type Database,
  deleteDocument,
  onConnectionChange,
  onLateRefusal,
  orderBy,
  readList,
  setDatabaseAccount,
  updateDocument,
} from '@/platform/database'
import type { TestPerson } from '@server/testing/startTestServer'
import { FaultyLine } from '../support/faultyLine'
import { clientOf } from '../support/leadScreens'
import { watchList } from '../support/nodeTabs'
import { startTestOffice, type TestOffice } from '../support/testOffice'

let office: TestOffice
let agent: TestPerson
let line: FaultyLine
let db: Database

beforeAll(async () => {
  office = await startTestOffice()
  agent = await office.addPerson('agent')
  line = await new FaultyLine(Number(new URL(office.url).port)).open()
  db = createDatabase({ address: line.address, storageName: 'train', lightCopies: leadCopies, WebSocket })
  setDatabaseAccount(db, agent)
})

afterAll(async () => {
  setDatabaseAccount(db, null)
  await line.close()
  await office.close()
})

/** Writes as if it were so many minutes earlier, on a device without a connection. */
async function writtenAgo(minutes: number, write: () => Promise<unknown>) {
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() - minutes * 60_000)
  await write().finally(() => clock.mockRestore())
}
const cut = async (to: FaultyLine, tab: Database) => {
  to.set('down')
  await new Promise<void>((resolve) => onConnectionChange(tab, (isOnline) => isOnline || resolve()))
}
const mend = async (to: FaultyLine, tab: Database) => {
  to.set('up')
  await expect.poll(() => countUnsent(tab), { timeout: 20_000 }).toBe(0)
}

test('a client added offline is listed at once, changes with later writes, and never drops out on the way', async () => {
  const known = await office.addLead(agent, { name: 'Adam', history: [makeHistoryEntry('note', 'Wczoraj', 'x')] })
  const entriesForReports = async () => {
    const own = where('agentUid', '==', agent.uid)
    const copies = await readList<RecentHistory>(db, [recentHistoriesCollection], [own])
    return copies.flatMap(({ history }) => history.map(({ content }) => content))
  }
  expect(await entriesForReports()).toEqual(['Wczoraj'])
  const shown: string[] = []
  const list = watchList<LeadIndexRecord>(
    db,
    [leadIndexCollection],
    [where('deleted', '==', false), where('agentUid', '==', agent.uid), orderBy('listOrder', 'desc')],
    ({ records }) =>
      shown.push(
        records
          .map(({ name, status }) => `${name}: ${status}`)
          .sort()
          .join(),
      ),
  )
  await expect.poll(() => shown.at(-1)).toBe('Adam: Nowy')

  line.set('down')
  await new Promise<void>((resolve) => onConnectionChange(db, (isOnline) => isOnline || resolve()))
  const added = await addDocument(db, [leadsCollection], { ...clientOf(agent), name: 'Beata' })
  await updateDocument(db, leadPath(added), { status: 'Kontakt' })
  await updateDocument(db, leadPath(known), { history: arrayUnion(makeHistoryEntry('note', 'Z pociągu', agent.email)) })
  await expect.poll(() => shown.at(-1)).toBe('Adam: Nowy,Beata: Kontakt')
  await expect
    .poll(() => list.last?.records.find(({ id }) => id === known))
    .toMatchObject({ history: [{ content: 'Z pociągu' }] })
  expect(await entriesForReports()).toEqual(expect.arrayContaining(['Wczoraj', 'Z pociągu']))

  shown.length = 0
  line.set('up')
  await expect.poll(() => list.last, { timeout: 20_000 }).toMatchObject({ fromCache: false, hasPendingWrites: false })
  await expect.poll(() => list.last?.records.some((lead) => 'history' in lead)).toBe(false)
  expect(new Set(shown)).toEqual(new Set(['Adam: Nowy,Beata: Kontakt']))
  expect(await office.storedLead(added)).toMatchObject({ name: 'Beata', status: 'Kontakt' })
})

test('a number typed offline gives way to one that was typed later, and an address that nobody has changed does not', async () => {
  const lead = { phone: '600100200', address: 'Opole' }
  const id = await office.addLead(agent, lead)
  const edit = (changes: object, typedAt: Date, over = lead) =>
    updateDocument(db, leadPath(id), {
      ...changes,
      updatedAt: typedAt.toISOString(),
      history: arrayUnion({ ...changesEntry(over, changes, agent.email)!, date: typedAt.toISOString() }),
    })
  const anHourAgo = new Date(Date.now() - 3_600_000)
  await edit({ phone: '600100203' }, new Date())
  await edit({ phone: '600100202', address: 'Nysa' }, anHourAgo)
  expect(await office.storedLead(id)).toMatchObject({ phone: '600100203', address: 'Nysa' })
  // Typed just now, over what he saw there, on a computer whose clock is slow.
  await edit({ phone: '600100205' }, anHourAgo, { ...lead, phone: '600100203' })
  expect(await office.storedLead(id)).toMatchObject({ phone: '600100205' })
  await edit({ phone: '600100204' }, new Date())
  expect(await office.storedLead(id)).toMatchObject({ phone: '600100204' })
})

test('a status chosen offline gives way to one that was set meanwhile, and its note stays', async () => {
  const status = (id: string, chosen: string, over: string) =>
    updateDocument(db, leadPath(id), {
      ...{ status: chosen, leadScore: 0, ...chosenOver({ status: over }) },
      history: arrayUnion(makeHistoryEntry('status', `Zmieniono status na ${chosen}.`, agent.email)),
    })
  const [met, untouched] = await Promise.all([1, 2].map(() => office.addLead(agent, { status: 'Kontakt' })))
  line.set('down')
  await new Promise<void>((resolve) => onConnectionChange(db, (isOnline) => isOnline || resolve()))
  await writtenAgo(1, async () => {
    for (const id of [met, untouched]) {
      await status(id, 'W obsłudze', 'Kontakt')
      await status(id, 'Niezainteresowany', 'W obsłudze')
    }
  })
  await office.documents.update(leadPath(met), { status: 'Umówiony', leadScore: 70 })
  line.set('up')
  await expect
    .poll(async () => (await office.storedLead(untouched)).status, { timeout: 20_000 })
    .toBe('Niezainteresowany')
  await expect.poll(async () => (await office.storedLead(met)).history).toHaveLength(2)
  expect(await office.storedLead(met)).toMatchObject({ status: 'Umówiony', leadScore: 70 })
  expect(await office.storedLead(met)).not.toHaveProperty('statusOver')
})

test('of two statuses chosen offline the later one stands, in whichever order they arrive', async () => {
  const otherLine = await new FaultyLine(Number(new URL(office.url).port)).open()
  const desk = createDatabase({ address: otherLine.address, storageName: 'desk', WebSocket })
  setDatabaseAccount(desk, agent)
  const pages = [[line, db] as const, [otherLine, desk] as const]
  for (const order of [pages, pages.toReversed()]) {
    const id = await office.addLead(agent, { status: 'Kontakt' })
    for (const [of, tab] of pages) await cut(of, tab)
    const choose = (tab: Database, status: string, minutes: number) =>
      writtenAgo(minutes, () => updateDocument(tab, leadPath(id), { status, ...chosenOver({ status: 'Kontakt' }) }))
    await choose(db, 'Niezainteresowany', 40)
    await choose(desk, 'Umówiony', 39)
    for (const [of, tab] of order) await mend(of, tab)
    expect((await office.storedLead(id)).status).toBe('Umówiony')
  }
  setDatabaseAccount(desk, null)
  await otherLine.close()
})

test('what waited gives way to newer work, and its author is told', async () => {
  const hour = (minutes: number) => new Date(Date.now() - minutes * 60_000).toISOString()
  const entry = dataPath(globalCalendarCollection, 'training')
  const colleague = await office.addPerson('colleague')
  const [sold, quiet, given] = await Promise.all([1, 2, 3].map(() => office.addLead(agent)))
  await office.documents.set(entry, { user: agent.email, orgId: 'biuro', date: '2027-01-04', time: '10:00' })
  const refused = vi.fn()
  const stop = onLateRefusal(db, refused)

  await cut(line, db)
  await writtenAgo(40, async () => {
    for (const id of [sold, quiet]) await updateDocument(db, leadPath(id), { deleted: true, archivedAt: hour(0) })
    const handOver = { agentEmail: colleague.email, agentOver: 'former@biuro.pl' }
    await updateDocument(db, leadPath(given), handOver)
    await deleteDocument(db, entry, { date: '2027-01-04', time: '10:00' })
  })
  await office.documents.update(leadPath(sold), { activePolicy: { id: 'p', premium: '900', soldAt: hour(30) } })
  await office.documents.update(entry, { date: '2027-01-11' })
  await mend(line, db)

  expect((await office.storedLead(sold)).deleted).toBeFalsy()
  expect((await office.storedLead(quiet)).deleted).toBe(true)
  expect((await office.storedLead(given)).agentUid).toBe(agent.uid)
  expect(await office.documents.find(entry)).toMatchObject({ date: '2027-01-11' })
  expect(refused.mock.calls.map(([{ error, paths }]) => [error.code, paths[0].at(-1)])).toEqual(
    [sold, given, 'training'].map((id) => ['aborted', id]),
  )
  stop()
})

test('of a sticky note changed offline and at the desk the lines of both stay', async () => {
  const id = await office.addLead(agent, { stickyNote: 'Ma psa' })
  line.set('down')
  await new Promise<void>((resolve) => onConnectionChange(db, (isOnline) => isOnline || resolve()))
  await updateDocument(db, leadPath(id), { stickyNote: 'Ma psa\nŻona Iza', stickyOver: 'Ma psa' })
  await updateDocument(db, leadPath(id), { stickyNote: 'Ma psa\nŻona Ida', stickyOver: 'Ma psa\nŻona Iza' })
  await office.documents.update(leadPath(id), { stickyNote: 'Dzwonić po 16\nMa psa' })
  line.set('up')
  await expect
    .poll(async () => (await office.storedLead(id)).stickyNote, { timeout: 20_000 })
    .toBe('Dzwonić po 16\nMa psa\nŻona Ida')
  expect(await office.storedLead(id)).not.toHaveProperty('stickyOver')
})
