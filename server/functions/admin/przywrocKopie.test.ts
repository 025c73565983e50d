/*
 * Takes a backup through `kopiaZapasowa`, then deletes, erases, sells or moves records, gives the
 * backup back to `przywrocKopie` and looks at what is stored. The tests share one server, one
 * owner and one manager, and nothing is cleared between them, so a later backup also holds what
 * earlier tests left. That is why most checks look at chosen records or at differences. With
 * `tylkoPolicz` a restore only counts, and the tests use this to see beforehand what would return.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Data, type Path, type Stored, where } from '@/core/database/documents'
import {
  candidatesCollection,
  dataPath,
  globalCalendarCollection,
  goalsCollection,
  hardDeadlinesCollection,
  idCeluAgenta,
  leadPath,
  mailQueueCollection,
  managerNotesCollection,
  messagesCollection,
  organizationPath,
  personalNotesCollection,
  userPath,
} from '@/core/database/paths'
import { deleteAccountConfirmation } from '@/core/people/accountWords'
import { buyListing } from '../../exchange/buyListing'
import { listingPath, listingsCollection, stockListing } from '../../exchange/marketRecords'
import { jobQueueCollection } from '../../jobs/frame/enqueue'
import { walletPath } from '../../money/wallets'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'

let server: TestServer
let owner: TestPerson
let manager: TestPerson
beforeAll(async () => {
  server = await startTestServer()
  owner = await server.addPerson('owner')
  // The token and the PIN are here to be searched for in the backup later: neither may get into
  // it.
  manager = await server.addPerson('manager', { role: 'Manager Zespołu', fcmToken: 'TOKEN', supportPin: 'PIN' })
})
afterAll(() => server.close())

const restore = (person: TestPerson, part: object) =>
  server.call(person, 'przywrocKopie', { exportVersion: 3, ...part })

/**
 * Reads the whole backup as the owner would: first the names of the sections, then each section
 * page by page.
 */
async function backup(): Promise<Record<string, Stored<Data>[]>> {
  const { sekcje } = (await server.call(owner, 'kopiaZapasowa', {})).answer as unknown as { sekcje: string[] }
  const found: Record<string, Stored<Data>[]> = {}
  for (const sekcja of sekcje) {
    found[sekcja] = []
    // Each page starts after the last id of the one before. The `!` holds because an empty page
    // ends the loop before this step runs.
    for (let po = ''; ; po = found[sekcja].at(-1)!.id) {
      const { rekordy } = (await server.call(owner, 'kopiaZapasowa', { sekcja, po })).answer as unknown as {
        rekordy: Stored<Data>[]
      }
      // Only an empty page ends a section, not a short one: 205 records take three calls, with
      // 200, 5 and 0.
      if (rekordy.length === 0) break
      found[sekcja].push(...rekordy)
    }
  }
  return found
}

test('what was lost comes back, what is newer stays, nobody is rung, and no secret is in the file', async () => {
  const { documents } = server
  const ofManager = { orgId: 'biuro', agentUid: manager.uid, agentEmail: manager.email }
  // `SECRET` stands wherever the backup has to leave something out, here in one field of a claim
  // that is itself kept.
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
  // More than one page of 200, so that the backup has to go on from an id within the same
  // collection.
  for (let n = 0; n < 205; n++) await documents.set(['ledger', `l${n}`], { n })

  const file = await backup()
  const text = JSON.stringify(file)
  for (const secret of ['SECRET', 'TOKEN', 'PIN']) expect(text).not.toContain(secret)
  expect(file.ledger).toHaveLength(205)

  // The slice takes the last three records: the deadline, the message and the waiting mail. A
  // record added above them in the list would shift it.
  const lost = [
    leadPath('anna'),
    ['szkody', 'case', 'zdarzenia', 'e1'],
    ['ledger', 'l7'],
    ...records.slice(8).map(([path]) => path),
  ]
  // Read before anything is deleted, to compare with what the restore brings.
  const before = await Promise.all(lost.map((path) => documents.find<Data>(path)))
  for (const path of lost) await documents.delete(path)
  // Changed after the backup: the restore must not put the older name back.
  await documents.update(leadPath('jan'), { name: 'Jan, poprawiony' })
  // Emptied, so that whatever is in the queue at the end was put there by the restore.
  for (const { id } of await documents.list([jobQueueCollection])) await documents.delete([jobQueueCollection, id])

  // Ids are enough for this count. Only Anna is missing from the leads, so all but one are there
  // already.
  const ids = file.leads.map(({ id }) => ({ id }))
  const count = await restore(owner, { sekcja: 'leads', rekordy: ids, tylkoPolicz: true })
  expect(count.answer).toMatchObject({ jest: ids.length - 1 })
  for (const [sekcja, rekordy] of Object.entries(file)) {
    // Sent in parts of 200, so the 205 ledger records need two calls.
    for (let start = 0; start < rekordy.length; start += 200)
      expect((await restore(owner, { sekcja, rekordy: rekordy.slice(start, start + 200) })).status).toBe(200)
  }

  // All that was lost must be equal to what it was, except for the waiting mail, which comes back
  // marked as an error and no longer as pending.
  const after = await Promise.all(lost.map((path) => documents.find<Data>(path)))
  // A mail that waited may have gone out since.
  expect(after).toEqual(
    before.map((record) => (record?.id === 'waiting' ? { ...record, status: 'error', wasRestored: true } : record)),
  )
  expect(await documents.find(leadPath('jan'))).toMatchObject({ name: 'Jan, poprawiony' })
  expect(await documents.find(['klienci_index', 'anna'])).toMatchObject({ name: 'Anna' })
  // Records that return must not set off the jobs that new ones would.
  expect(await documents.list([jobQueueCollection])).toEqual([])
})

// `ola` and `adam` are erased on request, `eryk` is merely lost, and `early` is known as erased
// from the journal alone. Of the four listings one is bought, one withdrawn, one lost and one left
// as it was.
test('who was forgotten stays away with all that hung on him, and what was sold or withdrawn is not on offer', async () => {
  const { documents } = server
  const own = { orgId: 'biuro', agentUid: manager.uid, agentEmail: manager.email, createdAt: '2026-01-01' }
  const contact = { name: 'Kupiony', phone: '501000101', email: '', address: '' }
  const listing = stockListing({ price: 50, contact })
  const records: [Path, Data][] = [
    [leadPath('early'), { ...own, name: 'Zapomniana' }],
    [leadPath('ola'), { ...own, name: 'Zapomniana' }],
    [leadPath('eryk'), { ...own, name: 'Eryk' }],
    [['szkody', 'olas'], { ...own, leadId: 'ola', terminy: [], osobowa: false }],
    [['szkody', 'olas', 'zdarzenia', 'e1'], { opis: 'Zapomniana', kiedy: '2026-01-01', kto: manager.uid }],
    [[hardDeadlinesCollection, 'olas'], { ownerUid: manager.uid, leadId: 'ola', leadName: 'Zapomniana', title: 'x' }],
    [dataPath(globalCalendarCollection, 'calls'), { user: owner.email, leadIds: ['ola'], notes: '• Zapomniana – 501' }],
    [[candidatesCollection, 'adam'], { orgId: 'biuro', imie: 'Zapomniana' }],
    ...['bought', 'withdrawn', 'lost', 'kept'].map((id): [Path, Data] => [listingPath(id), { ...listing }]),
  ]
  // All of it is stored before the backup is made, so the file still holds the names and offers
  // that must not return.
  for (const [path, data] of records) await documents.set(path, data)
  const file = await backup()

  expect((await server.call(manager, 'gdprForgetClient', { leadId: 'ola' })).status).toBe(200)
  expect((await server.call(manager, '/api/rekrutacja/usun', { kandydatId: 'adam' })).status).toBe(200)
  expect((await server.call(owner, 'gieldaOperator', { akcja: 'wycofaj', id: 'withdrawn' })).status).toBe(200)
  // Enough in the wallet to pay the listing's price of 50.
  await documents.set(walletPath(manager.uid), { wlasne: 10_000, premia: 0, sms: 0 })
  const buyer = { uid: manager.uid, email: manager.email, orgId: 'biuro' }
  await documents.transaction((tx) => buyListing(tx, { listingId: 'bought', shownPrice: 50, buyer }))
  // An office that forgot somebody before such notes were kept has him in its journal.
  const details = 'Usunięto dane klienta na jego żądanie (ID: early).'
  // `early` is deleted below just as `eryk` is, so the ID in this text is what tells the two
  // apart.
  await documents.add(['audit_logs'], { action: 'RODO_ZAPOMNIENIE', details, orgId: 'biuro' })
  await documents.delete(['erased_records', 'from_journal'])
  const [deadline, calls] = [[hardDeadlinesCollection, 'olas'], dataPath(globalCalendarCollection, 'calls')]
  // The deadline and the calendar entry are deleted too, so that the restore has to bring them
  // back without the client whom they name.
  for (const path of [leadPath('early'), leadPath('eryk'), listingPath('lost'), listingPath('bought'), deadline, calls])
    await documents.delete(path)

  const returning: Record<string, number> = {}
  for (const [sekcja, rekordy] of Object.entries(file)) {
    // `leadId` goes along with the id, since `clientsIn` finds a record's clients by such fields.
    const ids = rekordy.map(({ id, leadId }) => ({ id, leadId }))
    // Counted before the section is restored, as afterwards its records would be there already.
    const { wraca } = (await restore(owner, { sekcja, rekordy: ids, tylkoPolicz: true })).answer
    if (wraca) returning[sekcja] = wraca as number
    expect((await restore(owner, { sekcja, rekordy })).status).toBe(200)
  }
  // Sections that bring nothing are not in `returning`, so this also proves that no other section
  // has anything to add. The lead is `eryk`; the listings are `lost` and `bought`, while
  // `withdrawn` and `kept` never went missing.
  expect(returning).toEqual({ leads: 1, market_listings: 2, globalEvents: 1, [hardDeadlinesCollection]: 1 })
  // A fresh backup serves as a search through the store: the name may not be left in any section.
  expect(JSON.stringify(await backup())).not.toContain('Zapomniana')
  expect(await documents.find(leadPath('eryk'))).toMatchObject({ name: 'Eryk' })
  const offers = await documents.list([listingsCollection], [where('onOffer', '==', true)])
  // `bought` is stored again, but not on offer.
  expect(offers.map(({ id }) => id).sort()).toEqual(['kept', 'lost'])
})

// Four clients differ in one thing each: `mistake` is deleted after the backup, `before` was
// deleted when it was made, `complaint` is hidden by a complaint, and `archived` is deleted but
// not hidden. Only the first may return.
test('clients deleted for good come back as they are now, and a deleted colleague waits to be let in', async () => {
  const { documents } = server
  const colleague = await server.addPerson('usuniety')
  const own = { orgId: 'biuro', agentUid: manager.uid, agentEmail: manager.email, createdAt: '2026-01-01' }
  // `wasDeleted` asks for all three of these marks.
  const gone = { deleted: true, isSystemHidden: true, systemHiddenAt: '2026-02-01' }
  const clients = ['mistake', 'before', 'complaint', 'archived'].map((id) => leadPath(id))
  for (const path of clients) await documents.set(path, { ...own, name: 'Klient' })
  const [mistake, before, complaint, archived] = clients
  // Before the backup, so the file has him as hidden already.
  await documents.update(before, gone)
  const deadline = [hardDeadlinesCollection, 'open']
  await documents.set(deadline, { ownerUid: manager.uid, leadId: 'mistake', status: 'active' })
  const file = await backup()

  // The new phone shows later whether he returns as he is now or as the backup had him.
  await documents.update(mistake, { ...gone, phone: '501 000 102' })
  await documents.update(complaint, { ...gone, status: 'reklamacja' })
  // Without `isSystemHidden` this is no deletion for good, so a restore leaves it alone.
  await documents.update(archived, { deleted: true })
  await (await server.documentsOf(owner)).delete(userPath(colleague.uid))
  // The deadline notes that its client has gone; the mark must be off again once he is back.
  expect(await documents.find(deadline)).toMatchObject({ clientGone: true })

  // `deletedSince` passes over records that the backup has as hidden, so the flag must be sent
  // with the id, or `before` would look like one deleted since.
  const ids = file.leads.map(({ id, isSystemHidden }) => ({ id, isSystemHidden }))
  const count = () => restore(owner, { sekcja: 'leads', rekordy: ids, tylkoPolicz: true })
  expect((await count()).answer).toMatchObject({ wraca: 1 })
  for (const sekcja of ['leads', 'users']) await restore(owner, { sekcja, rekordy: file[sekcja] })
  // A second count finds nothing more to bring back, so restoring twice does no harm to `mistake`.
  expect((await count()).answer).toMatchObject({ wraca: 0 })

  const isHidden = async (path: Path) => (await documents.find<{ isSystemHidden?: boolean }>(path))?.isSystemHidden
  // Only the marks of deletion are taken off; the phone number changed after the backup stays.
  expect(await documents.find(mistake)).toMatchObject({ deleted: false, isSystemHidden: false, phone: '501 000 102' })
  expect(await Promise.all([before, complaint].map(isHidden))).toEqual([true, true])
  expect(await documents.find(archived)).toMatchObject({ deleted: true })
  expect(await documents.find(deadline)).not.toHaveProperty('clientGone')

  expect(await documents.find(userPath(colleague.uid))).toMatchObject({ isBlocked: true, status: 'suspended' })
  // His profile was never missing, so the restore has no reason to block him.
  expect(await documents.find(userPath(manager.uid))).not.toHaveProperty('isBlocked')
  // Opens a new session at each call, so the answer shows the account's standing at that moment.
  const standing = async () => (await server.identify(await server.accounts.openSession(colleague.uid)))?.standing
  expect(await standing()).toBe('ended')
  // The restored profile alone does not let him in; the owner has to do so.
  await server.call(owner, 'adminKonto', { uid: colleague.uid, akcja: 'przywroc' })
  expect(await standing()).toBe('good')
})

// The note and the goal belong to the old office, and moving the agent puts them aside under other
// ids. A restore that looked only for their old ids would take them for lost.
test('what was put aside when somebody changed offices is not missing, and his new manager can write about him', async () => {
  const { documents } = server
  const [agentUid, newManager] = [
    (await server.addPerson('przeniesiony')).uid,
    await server.addPerson('nowy-menadzer', { role: 'Manager Zespołu', orgId: 'nowe' }),
  ]
  await documents.set(organizationPath('nowe'), { name: 'Nowe biuro' })
  // The note's id is the agent's own, so the new office's note about him needs the same path.
  const note = [managerNotesCollection, agentUid]
  const put = {
    [managerNotesCollection]: note,
    [goalsCollection]: [goalsCollection, idCeluAgenta(agentUid, '2026-01')],
  }
  for (const path of Object.values(put)) await documents.set(path, { orgId: 'biuro', agentUid, miesiac: '2026-01' })
  const file = await backup()
  await server.call(owner, 'adminKonto', { uid: agentUid, akcja: 'przenies', orgId: 'nowe' })

  for (const sekcja of Object.keys(put)) {
    // `whereStored` works out the id of a record put aside from its own id and its `orgId`, so the
    // count needs both.
    const ids = file[sekcja].map(({ id, orgId }) => ({ id, orgId }))
    expect((await restore(owner, { sekcja, rekordy: ids, tylkoPolicz: true })).answer).toMatchObject({ wraca: 0 })
    await restore(owner, { sekcja, rekordy: file[sekcja] })
  }
  // Had the restore put the old office's note back here, the new manager would be writing over
  // another office's record.
  await (await server.documentsOf(newManager)).set(note, { orgId: 'nowe', agentUid, tekst: 'Zaczyna u nas' })

  // Of two that earlier restores have left, neither is missing.
  await documents.set(put[goalsCollection], { orgId: 'biuro', agentUid, miesiac: '2026-01' })
  // One goal lies under its own id, the other where the move put it. Both are stored, so both are
  // in the backup and neither counts as returning.
  const rekordy = (await backup())[goalsCollection]
  expect(rekordy).toHaveLength(2)
  expect((await restore(owner, { sekcja: goalsCollection, rekordy, tylkoPolicz: true })).answer).toMatchObject({
    wraca: 0,
  })
})

// Each record of his office and his own has the word `Odchodzi` in its text, so one search at the
// end finds whatever came back.
test('whoever deleted his account stays away, with his business and his notes', async () => {
  const { documents } = server
  const leaving = await server.addPerson('odchodzi', { orgId: 'jego', role: 'Manager Zespołu' })
  const own = { orgId: 'jego', agentUid: leaving.uid, agentEmail: leaving.email }
  const records: [Path, Data][] = [
    [['organizations', 'jego'], { name: 'Biuro Odchodzi' }],
    [leadPath('jego-klient'), { ...own, name: 'Odchodzi z nim' }],
    [['szkody', 'jego-szkoda'], { ...own, leadId: 'jego-klient', opis: 'Odchodzi', terminy: [], osobowa: false }],
    [dataPath(personalNotesCollection, 'jego-notatka'), { user: leaving.email, text: 'Odchodzi' }],
    [dataPath(globalCalendarCollection, 'jego-termin'), { user: leaving.email, orgId: 'jego', notes: 'Odchodzi' }],
  ]
  for (const [path, data] of records) await documents.set(path, data)
  // Made while he is still there, so the file holds all that must stay away.
  const file = await backup()
  expect((await server.call(leaving, 'deleteMyAccount', { confirm: deleteAccountConfirmation })).status).toBe(200)

  for (const [sekcja, rekordy] of Object.entries(file))
    for (let start = 0; start < rekordy.length; start += 200)
      expect((await restore(owner, { sekcja, rekordy: rekordy.slice(start, start + 200) })).status).toBe(200)
  // The journal and the records of what was erased are taken out, and every other section is
  // searched, ids and emails too, in upper or lower case.
  const { auditLogs: _journal, erased_records: _ids, ...after } = await backup()
  expect(JSON.stringify(after)).not.toMatch(/odchodzi/i)
})

// The manager sends a part that is valid in form, so his 403 is about who he is. The owner's 400
// is about the record, which has a name but no id.
test('only the owner gets or restores a backup, and nothing without an id', async () => {
  const part = { sekcja: 'leads', rekordy: [{ id: 'x' }] }
  expect((await server.call(manager, 'kopiaZapasowa', {})).status).toBe(403)
  expect((await restore(manager, part)).status).toBe(403)
  expect((await restore(owner, { ...part, rekordy: [{ name: 'x' }] })).status).toBe(400)
})
