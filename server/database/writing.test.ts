/*
 * Tests writing from the call down to the stored rows, with two sample servers on one database
 * pool and the same followers. Work is often split between both servers and started at once, so
 * that the expected totals also show what happens when writes compete. The tests share one
 * database, so each keeps to its own document names, except for `taken`, which the setup makes and
 * two tests rely on.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import {
  DatabaseError,
  increment,
  ServerTime,
  serverTime,
  where,
  type Data,
  type Writer,
} from '@/core/database/documents'
import { randomBase36 } from '@/core/database/ids'
import type { Entry } from '@/core/database/wire'
import { emptyDatabase, type TestDatabase } from '../testing/emptyDatabase'
import type { Follower, Rights } from './contract'
import { notes, rightsOf, startSampleServer, type SampleServer } from './testing/sampleStore'

const note = (id: string) => [...notes, id]
/**
 * Starts the runs together and returns their results in index order. One rejection makes the whole
 * call reject.
 */
const times = <R>(count: number, run: (n: number) => Promise<R>) =>
  Promise.all(Array.from({ length: count }, (_, n) => run(n)))

/** Notes on the topic "counted" are counted by reading and writing, and the count is copied in turn. */
const followers: Follower[] = [
  {
    collection: 'notes',
    copyFormat: null,
    // Returning the same `after` object leaves the document as it is, since the planner compares
    // by identity before it rewrites anything.
    complete: ({ after }) => (after.topic === 'counted' ? { ...after, completedAt: serverTime() } : after),
    async follow({ before, after }, tx, authorUid) {
      if (after?.topic === 'breaks') throw new TypeError('A fault in a follower')
      // Only a creation counts. With a `before`, the note was changed or deleted, and the total
      // stays as it is.
      if (before || after?.topic !== 'counted') return
      // Two notes added at once may read the same total. The version seen here makes the later one
      // be worked out again, so neither count is lost.
      const total = await tx.find<{ count: number }>(['totals', 'notes'])
      tx.set(['totals', 'notes'], { count: (total?.count ?? 0) + 1, authorUid })
    },
  },
  { collection: 'totals', copyFormat: 1, follow: ({ id, after }, tx) => tx.set(['copies', id], after ?? {}) },
  {
    collection: 'topics',
    copyFormat: 1,
    async follow({ id }, tx) {
      const found = await tx.list(notes, [where('topic', '==', id)])
      tx.set(['members', id], { ids: found.map((member) => member.id) })
    },
  },
]

let database: TestDatabase
let one: SampleServer
let other: SampleServer
const either = (n: number) => (n % 2 ? one : other)

beforeAll(async () => {
  database = await emptyDatabase()
  ;[one, other] = await times(2, () => startSampleServer(database.pool, followers))
  await one.documents.set(['people', 'ann'], {})
  await one.documents.set(note('taken'), { owner: 'ann' })
})

afterAll(async () => {
  await Promise.all([one.close(), other.close()])
  await database.drop()
})

test('a document is added, changed, deleted and made again', async () => {
  const ann = one.store.as(rightsOf('ann'))
  const id = await ann.add(notes, { owner: 'ann', at: serverTime(), map: { a: 1 } })
  await ann.set(note(id), { map: { b: 2 } }, { merge: true })
  await ann.update(note(id), { 'map.a': increment(1) })
  // The merge keeps `a: 1` beside `b: 2`, and the dotted path then raises `a` alone, which gives {
  // a: 2, b: 2 }.
  expect(await ann.find(note(id))).toEqual({ id, owner: 'ann', at: expect.any(ServerTime), map: { a: 2, b: 2 } })
  await ann.delete(note(id))
  // Deleting a document that is already gone must succeed quietly.
  await ann.delete(note(id))
  expect(await ann.find(note(id))).toBeNull()
  await ann.batch((batch) => batch.create(note(id), { owner: 'ann' }))
  expect(await ann.find(note(id))).toEqual({ id, owner: 'ann' })
})

// Each row holds the reason, the fields that the rejection must show, and the one write that
// spoils 600 good ones.
test.each<[string, object, (batch: Writer) => void]>([
  ['a missing document', { code: 'not-found' }, (batch) => batch.update(note('none'), { a: 1 })],
  ['an existing one', { code: 'already-exists' }, (batch) => batch.create(note('taken'), { owner: 'ann' })],
  ['a rule', { code: 'permission-denied' }, (batch) => batch.set(note('x'), { owner: 'bob' })],
  ['a follower', { name: 'TypeError' }, (batch) => batch.set(note('x'), { owner: 'ann', topic: 'breaks' })],
  ['its size', { code: 'invalid-argument' }, (batch) => batch.update(note('taken'), { text: 'x'.repeat(5e6) })],
  [
    'a key that no index can hold',
    { code: 'invalid-argument' },
    (batch) => batch.update(note('taken'), { topic: Array.from({ length: 99 }, () => randomBase36(199)) }),
  ],
])('a batch of 600 that fails on %s leaves nothing, and harms no write beside it', async (_, error, spoil) => {
  const batch = one.store.as(rightsOf('ann')).batch((writer) => {
    for (let n = 0; n < 600; n++) writer.set(note(`lost${n}`), { owner: 'ann', topic: 'lost' })
    spoil(writer)
  })
  // The twenty additions run while the batch fails and may share a database transaction with it.
  // If its failure took one of them along, `Promise.all` would reject.
  await Promise.all([expect(batch).rejects.toMatchObject(error), times(20, () => one.documents.add(['beside'], {}))])
  expect(await one.documents.count(notes, [where('topic', '==', 'lost')])).toBe(0)
})

test('two servers lose no increment and no transaction', async () => {
  await one.documents.set(note('busy'), { plain: 0, read: 0 })
  await Promise.all([
    times(100, (n) => either(n).documents.update(note('busy'), { plain: increment(1) })),
    times(20, (n) =>
      either(n).documents.transaction(async (tx) => {
        const { read } = await tx.read<{ read: number }>(note('busy'))
        // This is correct only if the callback runs again after a conflict: two transactions that
        // both read 4 would otherwise both write 5.
        tx.update(note('busy'), { read: read + 1 })
      }),
    ),
  ])
  expect(await other.documents.find(note('busy'))).toMatchObject({ plain: 100, read: 20 })
})

test('followers complete, follow in turn and lose nothing to each other', async () => {
  const ids = await times(40, (n) => either(n).store.as(rightsOf('ann')).add(notes, { owner: 'ann', topic: 'counted' }))
  // The count gets here in two rounds: the follower of `notes` writes the total, and that write is
  // then told to the follower of `totals`, which copies it.
  expect(await one.documents.find(['copies', 'notes'])).toMatchObject({ count: 40, authorUid: 'ann' })
  expect(await one.documents.find(note(ids[0]))).toMatchObject({ completedAt: expect.any(ServerTime) })
})

test("a follower's list shows the batch", async () => {
  await times(2, (n) => one.documents.set(note(`m${n}`), { topic: 'club' }))
  await one.documents.batch((batch) => {
    batch.update(note('m0'), { topic: 'left' })
    batch.set(note('m2'), { topic: 'club' })
    batch.set(['topics', 'club'], {})
  })
  // The stored rows alone would give m0 and m1. The list must already leave out m0, which the
  // batch moves away, and include m2, which it adds.
  expect(await one.documents.find(['members', 'club'])).toMatchObject({ ids: ['m1', 'm2'] })
})

test.each([
  [true, false, 'rejected'],
  [false, true, 'fulfilled'],
])('a rule that read %s decides again when that has become %s', async (first, then, status) => {
  await other.documents.set(['gates', 'g'], { isOpen: first })
  // Lets the first server take in the gate's first state, so that its rule starts from a value
  // that is about to become outdated.
  await one.store.engine.feed.catchUp()
  let hasChanged = false
  const rights: Rights = {
    ...rightsOf('ann'),
    async checkWrite({ after }, context) {
      const gate = await context.before<Data>(['gates', 'g'])
      // The gate changes just after the rule has read it, and on the first run only. Changing it
      // on each run would make every plan stale.
      if (!hasChanged) await other.documents.set(['gates', 'g'], { isOpen: then })
      hasChanged = true
      // A refusal rests on what was read just as a permission does. In the second row the first
      // run refuses, but the gate has changed since, so the rule runs again and lets the write
      // through.
      if (!gate?.isOpen) throw new DatabaseError('permission-denied')
      return after
    },
  }
  expect(await Promise.allSettled([one.store.as(rights).add(notes, {})])).toMatchObject([{ status }])
})

test('an entry happens once, whichever servers it is sent to and however often', async () => {
  const clients = await times(4, (n) => either(n).connect('ann'))
  const entries = [
    clients[0].entry((batch) => batch.create(note('once'), { owner: 'ann', rank: 0 })),
    ...Array.from({ length: 10 }, () =>
      clients[0].entry((batch) => batch.update(note('once'), { rank: increment(1) })),
    ),
  ]
  // All four clients send the same eleven entries, so each increment arrives four times, and the
  // rank must still end at 10.
  const answers = await times(4, (n) => clients[n].write(...entries))
  expect(answers.flat().filter((answer) => 'code' in answer)).toEqual([])

  const [again] = await clients[1].write(entries[0])
  const row = ['once', expect.any(Number), { owner: 'ann', rank: 10 }, [entries[10].id]]
  // Sent again, the first entry gets its first answer back, while the row shows the document as it
  // is now. Its last item names only the last entry, because a document keeps one mark for a
  // sender.
  expect(again).toEqual({ ...answers[0][0], rows: [[note('once'), row]] })
})

test('a refusal stays, and takes along what builds on it', async () => {
  const ann = await one.connect('ann')
  const early = ann.entry((batch) => batch.update(note('late'), { rank: 1 }))
  const malformed = { ...ann.entry(() => {}), writes: [{ kind: 'set', path: note('x'), data: 1 }] } as unknown as Entry
  // The update itself is allowed, so a refusal can come only from `more` or from the topic.
  const own = (more: Partial<Entry>, topic = '') => ann.entry((batch) => batch.update(note('taken'), { topic }), more)
  const entries = [
    early,
    malformed,
    own({ after: [early.id] }),
    own({ after: [malformed.id] }),
    own({ read: [[note('taken'), 0]] }),
    own({}, 'breaks'),
    own({ read: [[note('late'), 0]] }),
  ]
  const codes = async () => (await ann.write(...entries)).map((answer) => ('code' in answer ? answer.code : 'done'))
  // Version 0 stands for a missing document. `taken` exists, so reading it at 0 is aborted,
  // whereas `late` is still missing and the last entry passes.
  const expected = ['not-found', 'invalid-argument', 'aborted', 'aborted', 'aborted', 'failed-precondition', 'done']

  expect(await codes()).toEqual(expected)
  // From here on the first entry could succeed and the last would no longer match its read. The
  // same answers must come back all the same, as they were decided once.
  await one.documents.set(note('late'), { owner: 'ann' })
  expect(await codes()).toEqual(expected)
})
