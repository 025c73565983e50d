// The browser's side of the database against the real server.
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { ServerTime, type Constraint } from '@/core/database/documents'
import { topSize } from '@/core/database/wire'
import {
  addDocument,
  clearDatabaseCache,
  countDocuments,
  countUnsent,
  createDatabase,
  deleteDocument,
  increment,
  limitTo,
  listenDocument,
  newDocumentId,
  onConnectionChange,
  onLateRefusal,
  orderBy,
  readDocument,
  readList,
  readServerList,
  runTransaction,
  serverTime,
  setDatabaseAccount,
  setDocument,
  updateDocument,
  where,
  type Database,
  type DocumentDelivery,
  type LateRefusal,
  type ListDelivery,
} from '@/platform/database'
import { pause } from '@/platform/pause'
import { startCardServers, type Card, type CardServers } from '../../tests/support/cardServers'
import { FaultyLine } from '../../tests/support/faultyLine'
import { closeTab, openTab, watchList } from '../../tests/support/nodeTabs'

let servers: CardServers
/**
 * Stands between the tabs and the first server, so a test can cut or mute the connection while the
 * server itself goes on.
 */
let line: FaultyLine
/**
 * New for each test and part of its card ids, which keeps the tests apart although they share one
 * database.
 */
let uid: string
const tabs: Database[] = []

beforeAll(async () => void (servers = await startCardServers()))
afterAll(() => servers.close())

beforeEach(async () => {
  // Refusals are logged as warnings. The spy keeps them out of the output and lets a test count
  // them.
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  uid = newDocumentId()
  // The token of a tab is the person's id, and it is known only while this document exists.
  await servers.documents.set(['people', uid], {})
  line = await new FaultyLine(servers.ports[0]).open()
})

afterEach(async () => {
  // The splice empties the list as it hands the tabs over, so the next test does not close them
  // again.
  tabs.splice(0).forEach(closeTab)
  await line.close()
  vi.restoreAllMocks()
})

const cards = ['cards']
const card = (name: string) => ['cards', `${uid}-${name}`]
/**
 * Undoes what card does: the id is the uid, a hyphen and the name, so one more character than the
 * uid is cut off.
 */
const nameOf = ({ id }: { id: string }) => id.slice(uid.length + 1)
/**
 * Asks the server directly and not through the line, so it tells the truth even while the tabs are
 * cut off.
 */
const stored = (name: string) => servers.documents.find<Card>(card(name))
/**
 * Looks again every 10 ms for up to 20 seconds. It has to be awaited, else the test ends before
 * the answer is in.
 */
const soon = <T>(look: () => T) => expect.poll(look, { timeout: 20_000, interval: 10 })

/**
 * Tabs of one test share a storage name, so a tab opened after another was closed finds what that
 * one kept, as after a reload. Without storage nothing is passed on.
 */
function tab({ hasStorage = true } = {}): Database {
  tabs.push(openTab(line.address, uid, hasStorage ? uid : undefined))
  return tabs[tabs.length - 1]
}

/**
 * Writes in one batch on the server's side, so an open list is told of the cards together and no
 * tab counts them as its own writes.
 */
function seed(amounts: Record<string, number>): Promise<void> {
  return servers.documents.batch((batch) => {
    for (const [name, amount] of Object.entries(amounts)) batch.set(card(name), { owner: uid, amount })
  })
}

/**
 * The helpers are added to the watched object itself. A spread copy would freeze last at its value
 * of this moment, while the tests need it to follow the deliveries.
 */
function watch(db: Database, ...constraints: Constraint[]) {
  const deliveries: ListDelivery<Card>[] = []
  const watched = watchList<Card>(db, cards, constraints, (delivery) => deliveries.push(delivery))
  return Object.assign(watched, {
    deliveries,
    // Gives the records in their order as one string, such as "a=9 b=2 d=0", and undefined before
    // the first delivery.
    shown: () => watched.last?.records.map((record) => `${nameOf(record)}=${record.amount}`).join(' '),
    // Waits until the list comes from the server and holds no unsent write. Tests call it before
    // they break the line, so that they start from a known state.
    confirmed: () => soon(() => watched.last).toMatchObject({ fromCache: false, hasPendingWrites: false }),
  })
}

/**
 * Cutting the line is not enough, as the client takes a moment to notice. The listener may first
 * be told that it is online, which is passed over.
 */
async function goOffline(db: Database): Promise<void> {
  line.set('down')
  await new Promise<void>((resolve) => onConnectionChange(db, (isOnline) => isOnline || resolve()))
}

describe('with a connection', () => {
  test('a list tells what was added, modified and removed, and keeps the other records as they are', async () => {
    await seed({ a: 1, b: 2, c: 3 })
    const list = watch(tab(), orderBy('amount', 'desc'))
    await list.confirmed()
    // By falling amount b stands second both before (c=3 b=2 a=1) and after (a=9 b=2 d=0), so
    // index 1 means the same card each time.
    const untouched = list.last?.records[1]

    await servers.documents.batch((batch) => {
      batch.update(card('a'), { amount: 9 })
      batch.delete(card('c'))
      batch.set(card('d'), { owner: uid, amount: 0 })
    })
    await soon(list.shown).toBe('a=9 b=2 d=0')
    const changes = list.last?.changes.map(({ kind, record }) => `${kind} ${nameOf(record)}`)
    expect(changes).toEqual(['removed c', 'modified a', 'added d'])
    // Compares by identity: a record that did not change must stay the very same object, not an
    // equal copy.
    expect(list.last?.records[1]).toBe(untouched)
  })

  test('equal queries share one subscription, and a late listener gets everything as added', async () => {
    await seed({ a: 1 })
    const db = tab()
    const first = watch(db, where('amount', 'in', [1, 2]))
    await first.confirmed()
    // From here on the server's answers do not come through, so the second listener can only be
    // served from what the first one already has.
    line.set('silent')
    // The values stand in another order than in the first query, and still the two must count as
    // equal.
    const second = watch(db, where('amount', 'in', [2, 1]))
    await second.confirmed()
    expect(second.last?.changes).toEqual([{ kind: 'added', record: first.last?.records[0] }])
    expect(first.deliveries).toHaveLength(1)
  })

  test('own writes show in one delivery, and never twice or backwards on their way to the server', async () => {
    await seed({ a: 0 })
    const db = tab()
    const list = watch(db)
    await list.confirmed()
    await Promise.all(Array.from({ length: 30 }, () => updateDocument(db, card('a'), { amount: increment(1) })))
    await soon(list.shown).toBe('a=30')
    await list.confirmed()
    // Thirty additions go out without waiting for each other. An amount such as 7 or 29 in some
    // delivery would mean that the list followed the answers one by one.
    expect(new Set(list.deliveries.map(({ records }) => records[0].amount))).toEqual(new Set([0, 30]))
  })

  test('a refused write is taken back, together with what builds on it', async () => {
    await seed({ a: 1 })
    const db = tab()
    const list = watch(db)
    const late = vi.fn()
    onLateRefusal(db, late)
    await list.confirmed()
    // Within the frame of the last delivery, write and refusal would cancel out.
    await pause(50)
    // The second write adds 1 to the 2 of the first, so the list shows 3. When the first is
    // refused the second has lost its ground: it fails as aborted and the list returns to 1.
    const outcomes = await Promise.allSettled([
      updateDocument(db, card('a'), { amount: 2, forbidden: true }),
      updateDocument(db, card('a'), { amount: increment(1) }),
    ])
    expect(outcomes).toMatchObject([{ reason: { code: 'permission-denied' } }, { reason: { code: 'aborted' } }])
    await soon(() => list.deliveries.map(({ records }) => records[0].amount)).toEqual([1, 3, 1])
    // Both callers were still waiting and heard of the failure through their promises, so it must
    // not be reported a second time as a late one.
    expect(late).not.toHaveBeenCalled()
  })

  test('reads, counts and transactions see the writes made before them', async () => {
    const db = tab()
    // Deliberately not awaited: the reads below start while this write is still on its way.
    void setDocument(db, card('a'), { owner: uid, amount: 1, at: serverTime() })
    const [record, list, count, amount] = await Promise.all([
      readDocument(db, card('a')),
      readList(db, cards),
      countDocuments(db, cards),
      runTransaction(db, async (tx) => (await tx.read<Card>(card('a'))).amount),
    ])
    expect(record).toMatchObject({ at: expect.any(ServerTime) })
    expect([list.length, count, amount]).toEqual([1, 1, 1])
    expect(await readDocument(db, card('none'))).toBeNull()
  })

  test('a transaction runs again when what it read has changed', async () => {
    await seed({ a: 1 })
    let runs = 0
    await runTransaction(tab(), async (tx) => {
      const { amount = 0 } = await tx.read<Card>(card('a'))
      // Changes the card behind the transaction's back, in the first run only. That run read 1 and
      // would write 2; the second reads 10 and writes 11.
      if (++runs === 1) await seed({ a: 10 })
      tx.update(card('a'), { amount: amount + 1 })
    })
    expect([runs, (await stored('a'))?.amount]).toEqual([2, 11])
  })

  test('a transaction whose answer is lost happens once', async () => {
    await seed({ a: 1 })
    const done = runTransaction(tab(), async (tx) => {
      const { amount = 0 } = await tx.read<Card>(card('a'))
      tx.update(card('a'), { amount: amount + 1 })
      // Set after the read and before the commit: the change still reaches the server, but the
      // answer does not come back.
      line.set('deaf')
    })
    await soon(() => stored('a')).toMatchObject({ amount: 2 })
    line.set('up')
    await done
    // An amount of 3 would mean that the transaction was carried out again once the line was up.
    expect(await stored('a')).toMatchObject({ amount: 2 })
  })

  test('a refusal is a logged error, never an empty list or a missing document', async () => {
    await seed({ a: 1 })
    const db = tab()
    const people = watchList(db, ['people'])
    const [deliveries, onError] = [[] as DocumentDelivery<Card>[], vi.fn()]
    listenDocument<Card>(db, card('a'), (delivery) => deliveries.push(delivery), onError)
    await soon(() => deliveries.length).toBe(1)
    // By giving the card away the person loses the right to read it, so the open listener and
    // later reads are refused.
    await updateDocument(db, card('a'), { owner: 'somebody else' })

    await soon(() => onError.mock.lastCall).toMatchObject([{ code: 'permission-denied' }])
    expect(deliveries.every(({ record }) => record)).toBe(true)
    expect([people.last, people.error?.code]).toEqual([undefined, 'permission-denied'])
    await expect(readDocument(db, card('a'))).rejects.toMatchObject({ code: 'permission-denied' })
    // One warning for each refusal: the list of people, the listener and the read.
    expect(console.warn).toHaveBeenCalledTimes(3)
  })

  test('calls wait for the first account, go on under a new token and fail when signed out', async () => {
    await seed({ a: 1 })
    const db = createDatabase({ address: line.address, WebSocket })
    // Both are called before there is an account and must wait instead of failing.
    const [early, list] = [readDocument(db, card('a')), watch(db)]
    setDatabaseAccount(db, { uid, token: 'replaced at once' })
    // Takes the place of the first token at once. That one belongs to nobody, so a call sent with
    // it would be refused.
    setDatabaseAccount(db, { uid, token: uid })
    expect(await early).toMatchObject({ amount: 1 })
    await list.confirmed()

    setDatabaseAccount(db, null)
    // There is no waiting here: signing out has to end the listeners before setDatabaseAccount
    // returns.
    expect(list.error?.code).toBe('unauthenticated')
    await expect(deleteDocument(db, card('a'))).rejects.toMatchObject({ code: 'unauthenticated' })
  })

  test('an unknown token ends listeners and calls', async () => {
    await servers.documents.delete(['people', uid])
    const db = tab()
    const list = watch(db)
    await expect(readList(db, cards)).rejects.toMatchObject({ code: 'unauthenticated' })
    await soon(() => list.error?.code).toBe('unauthenticated')
    expect(list.last).toBeUndefined()
  })

  test('a long list shows its first rows early, from the server and from the copy', async () => {
    await seed(Object.fromEntries(Array.from({ length: 1300 }, (_, n) => [`${n} ${newDocumentId()}`, n])))
    const db = tab()
    const first = watch(db, orderBy('amount'))
    await first.confirmed()
    // The first delivery holds just the top rows and says that it is not the whole list; the rest
    // follows.
    expect(first.deliveries[0].isComplete).toBe(false)
    expect(first.deliveries[0].records.map(({ amount }) => amount)).toEqual([...Array(topSize).keys()])
    expect(first.last?.records.map(({ amount }) => amount)).toEqual([...Array(1300).keys()])
    closeTab(db)

    line.set('down')
    const offline = tab()
    // Asked repeatedly, since the copy may not be readable at once. The list is watched only after
    // all 1300 rows are found there.
    await soon(() => readList(offline, cards, [orderBy('amount')])).toHaveLength(1300)
    const next = watch(offline, orderBy('amount'))
    await soon(() => next.deliveries.map(({ records }) => records.length)).toEqual([topSize, 1300])
    expect(next.deliveries[0].records[0].amount).toBe(0)
  })
})

describe('without a connection', () => {
  test.each([
    ['refuses it', 'alter table answers rename to away', 'alter table away rename to answers'],
    ['does not answer', 'begin; lock table documents', 'commit'],
  ])('while the database %s, a write counts as done and the person hears that it waits', async (_, breakIt, mendIt) => {
    await seed({ a: 1 })
    const db = tab()
    const states: boolean[] = []
    onConnectionChange(db, (isOnline) => states.push(isOnline))
    await watch(db).confirmed()

    // Takes a connection of its own, because begin and commit have to run on the same one. Queries
    // through the pool could land on different ones.
    const operator = await servers.pool.connect()
    await operator.query(breakIt)
    // Resolves although the database has not taken the write, which is what lets a person go on
    // working.
    await updateDocument(db, card('a'), { amount: 2 })
    await soon(() => states).toEqual([true, false])
    await operator.query(mendIt)
    operator.release()
    await soon(() => states).toEqual([true, false, true])
    await soon(() => stored('a')).toMatchObject({ amount: 2 })
  })

  test('after silence a write counts as done; it arrives once although its answer was lost', async () => {
    await seed({ a: 0 })
    const db = tab()
    const list = watch(db)
    await list.confirmed()
    // What the tab sends still arrives, but it hears nothing back and cannot know whether the
    // write was carried out.
    line.set('deaf')
    await updateDocument(db, card('a'), { amount: increment(1) })
    expect(list.last?.hasPendingWrites).toBe(true)
    await soon(() => stored('a')).toMatchObject({ amount: 1 })

    line.set('up')
    await list.confirmed()
    // The increment must not be applied a second time, neither on the server nor for a moment in
    // the list.
    expect(list.deliveries.map(({ records }) => records[0].amount)).not.toContain(2)
    expect(await stored('a')).toMatchObject({ amount: 1 })
  })

  test('a queued write that is refused after a reload is taken back and reported', async () => {
    await seed({ a: 1 })
    const before = tab()
    await watch(before).confirmed()
    // The client has to know that it is offline, so that the write is queued and its caller is let
    // go before the refusal.
    await goOffline(before)
    await updateDocument(before, card('a'), { amount: 2, forbidden: true })
    closeTab(before)

    const db = tab()
    const list = watch(db)
    // The new tab shows the copy with the queued write on top, before the server has seen either.
    await soon(list.shown).toBe('a=2')
    line.set('up')
    await soon(list.shown).toBe('a=1')
    const refusals: LateRefusal[] = []
    // Registered after the refusal and still told of it at once, so a refusal that comes before
    // anyone listens is kept and not lost.
    onLateRefusal(db, (refusal) => refusals.push(refusal))
    expect(refusals).toMatchObject([{ error: { code: 'permission-denied' }, paths: [card('a')] }])
  })

  test('documents are found in lists that are not open, with own writes; others are unavailable', async () => {
    await seed({ a: 1, b: 2 })
    const before = tab()
    await watch(before).confirmed()
    expect(await readDocument(before, card('none'))).toBeNull()
    closeTab(before)
    const between = tab()
    // This tab has no list open. Its change to b must still reach the stored copy, as the 3 below
    // shows.
    await updateDocument(between, card('b'), { amount: 3 })
    closeTab(between)

    line.set('down')
    const db = tab()
    await updateDocument(db, card('a'), { amount: increment(10) })
    const [ofKnown, ofUnknown] = [vi.fn(), vi.fn()]
    listenDocument(db, card('none'), ofUnknown)
    listenDocument(db, card('a'), ofKnown)
    expect(await readDocument(db, card('a'))).toMatchObject({ amount: 11 })
    expect(await readList(db, cards)).toMatchObject([{ amount: 11 }, { amount: 3 }])
    await expect(readServerList(db, cards)).rejects.toMatchObject({ code: 'unavailable' })
    await expect(readDocument(db, card('none'))).rejects.toMatchObject({ code: 'unavailable' })
    // Although the copy holds both cards, a limited list is not made up from it, and the call
    // fails instead.
    await expect(readList(db, cards, [limitTo(1)])).rejects.toMatchObject({ code: 'unavailable' })
    await soon(() => ofKnown.mock.lastCall).toMatchObject([{ record: { amount: 11 }, fromCache: true }])
    // The client cannot tell a missing document from one it has not seen, so the listener stays
    // silent and does not report it as gone.
    expect(ofUnknown).not.toHaveBeenCalled()
  })

  test('a write moves a record from one list to another', async () => {
    await seed({ a: 1, b: 20 })
    const db = tab()
    const [small, large] = [watch(db, where('amount', '<', 10)), watch(db, where('amount', '>=', 10))]
    await Promise.all([small.confirmed(), large.confirmed()])
    await goOffline(db)
    // Adding 10 makes 11, which no longer fits below 10. The card has to leave the one list and
    // enter the other without help from the server.
    await updateDocument(db, card('a'), { amount: increment(10) })
    await soon(() => [small.shown(), large.shown()]).toEqual(['', 'a=11 b=20'])
  })

  test('a time that the server has yet to write reads as null and counts as the latest', async () => {
    await servers.documents.set(card('old'), { owner: uid, at: serverTime() })
    const db = tab()
    const newest = watch(db, orderBy('at', 'desc'), limitTo(1))
    await newest.confirmed()
    await goOffline(db)
    const id = await addDocument(db, cards, { owner: uid, at: serverTime() })
    // With room for one record, the new card pushes out the old one: its open time sorts after
    // known times, though it reads as null.
    await soon(() => newest.last?.records).toEqual([{ id, owner: uid, at: null }])
    line.set('up')
    await soon(() => newest.last?.records).toEqual([{ id, owner: uid, at: expect.any(ServerTime) }])
  })

  test('a transaction says that it needs one', async () => {
    line.set('down')
    await expect(runTransaction(tab(), async (tx) => tx.delete(card('a')))).rejects.toMatchObject({
      code: 'unavailable',
      message: expect.stringContaining('potrzebne jest połączenie'),
    })
  })

  test.each([
    ['absent', () => tab({ hasStorage: false })],
    [
      'refused',
      () => {
        // Firefox then refuses this, too.
        vi.spyOn(globalThis, 'BroadcastChannel').mockImplementation(function () {
          throw new DOMException('No storage', 'SecurityError')
        })
        return failing(IDBFactory.prototype, 'open', 'SecurityError')
      },
    ],
    ['full', () => failing(IDBObjectStore.prototype, 'add', 'QuotaExceededError')],
  ])('where storage is %s, a write is done only with the answer', async (_, open) => {
    await seed({ a: 1 })
    const db = open()
    const list = watch(db)
    await list.confirmed()
    await goOffline(db)
    // Looks at the server as soon as the write resolves. Had it resolved while offline, the amount
    // found would still be 1.
    const done = updateDocument(db, card('a'), { amount: 2 }).then(() => stored('a'))
    await soon(list.shown).toBe('a=2')
    await expect(countDocuments(db, cards)).rejects.toMatchObject({ code: 'unavailable' })
    line.set('up')
    expect(await done).toMatchObject({ amount: 2 })
  })

  // The spy is in place before the tab opens, so storage fails from the start. The mocks are
  // restored after each test.
  function failing<M extends string>(owner: Record<M, unknown>, method: M, errorName: string): Database {
    vi.spyOn(owner as Record<string, () => void>, method as string).mockImplementation(() => {
      throw new DOMException('No storage', errorName)
    })
    return tab()
  }
})

describe('signing out', () => {
  test('sends the queue first, ends the other tabs and leaves no copy', async () => {
    await seed({ a: 1 })
    const [db, other] = [tab(), tab()]
    const elsewhere = watch(other)
    await Promise.all([watch(db).confirmed(), elsewhere.confirmed()])
    // Not awaited: clearing the cache must itself wait until this write has been sent.
    void updateDocument(db, card('a'), { amount: 2 })
    await clearDatabaseCache(db)

    await soon(() => stored('a')).toMatchObject({ amount: 2 })
    await soon(() => elsewhere.error?.code).toBe('unauthenticated')
    // The copy's name contains the uid, so databases left by other tests do not count.
    expect((await indexedDB.databases()).filter(({ name }) => name?.includes(`copy:${uid}`))).toEqual([])
  })

  test('keeps what is unsent for the same person, and for nobody else', async () => {
    line.set('down')
    const db = tab()
    await setDocument(db, card('a'), { owner: uid })
    await clearDatabaseCache(db)
    line.set('up')

    await servers.documents.set(['people', 'colleague'], {})
    setDatabaseAccount(db, { uid: 'colleague', token: 'colleague' })
    // Once this write is done the connection is known to work, so the missing card a was really
    // held back and not merely late.
    await setDocument(db, card('b'), { owner: 'colleague' })
    expect(await stored('a')).toBeNull()
    setDatabaseAccount(db, { uid, token: uid })
    await soon(() => stored('a')).not.toBeNull()
  })

  test('tells how much is unsent, and deletes it on request', async () => {
    line.set('down')
    const db = tab()
    await setDocument(db, card('a'), { owner: uid })
    expect(await countUnsent(db)).toBe(1)
    await clearDatabaseCache(db, true)
    line.set('up')
    setDatabaseAccount(db, { uid, token: uid })
    // Gives a card a left in the queue the chance to go out. That it is still missing afterwards
    // shows that the queue was deleted.
    await setDocument(db, card('b'), { owner: uid })
    expect([await countUnsent(db), await stored('a')]).toEqual([0, null])
  })
})
