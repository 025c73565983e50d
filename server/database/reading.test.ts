import { afterAll, beforeAll, expect, test } from 'vitest'
import {
  allOf,
  anyOf,
  documentId,
  documentIdIn,
  limitTo,
  not,
  orderBy,
  ServerTime,
  where,
  type Constraint,
  type FilterValue,
} from '@/core/database/documents'
import { dataPath } from '@/core/database/paths'
import { compareRanks, fitsQuery, rankOf, toQuery } from '@/core/database/query'
import { emptyDatabase, type TestDatabase } from '../testing/emptyDatabase'
import type { CollectionLayout, Rights } from './contract'
import { inPages } from './inPages'
import { openDocumentStore, type OpenDocumentStore } from './openDocumentStore'
import { sqlOn } from './storage/sql'
import { notes, rightsOf, sampleLayouts } from './testing/sampleStore'

const long = 'x'.repeat(3000)
const ascending: FilterValue[] = [
  [null, false, true],
  [-1e21, -2.5, -1, 0, 0.5, 2, 10, 1e21],
  [new ServerTime(-1), new ServerTime(9), new ServerTime(10)],
  ['', '10', '2', 'Z', 'a', "o'x", `${long}a`, 'ż', '\uFFFD', '😀'],
].flat()
const values = [...ascending, [], ['a', 2], ['a"', null], { a: 1 }]
const things = ['things']
const idOf = (n: number) => `t${String(n).padStart(2, '0')}`
const records = [
  ...values.map((value, n) => ({ id: idOf(n), value, nested: { odd: n % 2 === 1 } })),
  { id: 'twin', value: 2 },
  { id: 'without' },
]
const layouts: CollectionLayout[] = [
  ...sampleLayouts,
  { collection: 'things', keys: ['value', 'nested.odd'], indexes: [['value']], listIndexes: ['value'] },
  { collection: 'things/*/parts', keys: ['size'], indexes: [['size']] },
]

let database: TestDatabase
let store: OpenDocumentStore

beforeAll(async () => {
  database = await emptyDatabase()
  store = await openDocumentStore({ pool: database.pool, layouts, followers: [] })
  await store.asServer.batch((batch) => {
    for (const { id, ...data } of records) batch.set([...things, id], data)
    for (const owner of ['ann', 'bob', 'cid']) batch.set([...notes, owner], { owner, topic: 'a', secret: 's' })
  })
})

afterAll(async () => {
  await store.close()
  await database.drop()
})

async function idsOf(list: Promise<{ id: string }[]>): Promise<string[]> {
  return (await list).map(({ id }) => id)
}

test('values sort by type, then by value, and come back as they went in', async () => {
  const sorted = await store.asServer.list<{ value: unknown }>(things, [
    orderBy('value'),
    limitTo(ascending.length + 1),
  ])
  expect(sorted.filter(({ id }) => id !== 'twin').map(({ value }) => value)).toStrictEqual(ascending)
})

test.each<[string, Constraint[], unknown[]]>([
  ['null is not a missing field', [where('value', '==', null)], [null]],
  ['a comparison stays within its type', [where('value', '>', 2)], [10, 1e21]],
  ['times are not numbers', [where('value', '<=', new ServerTime(9))], [new ServerTime(-1), new ServerTime(9)]],
  ['only lists contain', [where('value', 'array-contains', 'a')], [['a', 2]]],
  ['long texts differ in their ends', [where('value', 'in', [`${long}b`, 'Z'])], ['Z']],
  ['nothing is in nothing', [where('value', 'in', [])], []],
])('%s', async (_, constraints, expected) => {
  const found = await store.asServer.list<{ value: unknown }>(things, constraints)
  expect(found.map(({ value }) => value)).toEqual(expected)
})

test('the database and the browser agree on every filter and order', async () => {
  const comparisons = (['==', '<', '<=', '>', '>=', 'array-contains'] as const).flatMap((op) => [
    ...ascending.map((value) => where('value', op, value)),
    ...['t10', 5].map((value) => where(documentId, op, value)),
  ])
  const odd = where('nested.odd', '==', true)
  const queries: Constraint[][] = [
    ...comparisons.flatMap((comparison) => [[comparison], [not(comparison), orderBy('value', 'desc')]]),
    [anyOf(odd, documentIdIn(['twin', 'none'])), not(allOf(odd, where('value', '>=', ''))), orderBy('value')],
    [orderBy(documentId, 'desc'), limitTo(3)],
  ]
  for (const constraints of queries) {
    const query = toQuery(things, constraints)
    const inMemory = records
      .filter((record) => fitsQuery(query, record, record.id))
      .map((record) => rankOf(query, record, record.id))
      .toSorted((a, b) => compareRanks(query, a, b))
      .slice(0, query.limit)
    expect(await idsOf(store.asServer.list(things, constraints)), JSON.stringify(constraints)).toEqual(
      inMemory.map(({ id }) => id),
    )
    expect(await store.asServer.count(things, constraints)).toBe(inMemory.length)
  }
})

test('an id with a slash cannot pose as a path', async () => {
  await store.asServer.set(['things', 'a/parts/b', 'parts', '1'], { size: 1 })
  expect(await store.asServer.list(['things', 'a', 'parts', 'b', 'parts'])).toEqual([])
  expect(await store.asServer.count(['things', 'a/parts/b', 'parts'], [where('size', '==', 1)])).toBe(1)
})

test('a reader gets the rows he may see, trimmed where he must', async () => {
  const ann = store.as(rightsOf('ann', { glimpses: ['bob'] }))
  const trimmed = { id: 'bob', owner: 'bob', topic: 'a' }
  expect(await ann.list(notes)).toEqual([{ id: 'ann', owner: 'ann', topic: 'a', secret: 's' }, trimmed])
  expect(await ann.find([...notes, 'bob'])).toEqual(trimmed)
  expect(await ann.find([...notes, 'nobody'])).toBeNull()
  expect(await ann.count(notes)).toBe(2)
  expect(await idsOf(ann.list(notes, [where('owner', '==', 'ann'), where('secret', '==', 's')]))).toEqual(['ann'])
})

test.each<[string, string, (documents: ReturnType<OpenDocumentStore['as']>) => Promise<unknown>]>([
  ["another's document", 'permission-denied', (ann) => ann.find([...notes, 'cid'])],
  ['a plainly forbidden list', 'permission-denied', (ann) => ann.list(notes, [where('owner', '==', 'cid')])],
  ['a closed collection', 'permission-denied', (ann) => ann.list(things, [where('any', '==', 1)])],
  ['a missing document in it', 'permission-denied', (ann) => ann.find([...things, 'none'])],
  ['updating one', 'permission-denied', (ann) => ann.update([...things, 'none'], { a: 1 })],
  ['deleting one', 'permission-denied', (ann) => ann.delete([...things, 'none'])],
  ['a filter on a hidden field', 'permission-denied', (ann) => ann.count(notes, [where('secret', '>', 'r')])],
  ['an order by it', 'permission-denied', (ann) => ann.list(notes, [orderBy('secret')])],
  ['a field without a key', 'invalid-argument', (ann) => ann.list(notes, [not(where('text', '==', ''))])],
])('%s: %s', async (_, code, ask) => {
  await expect(ask(store.as(rightsOf('ann', { glimpses: ['bob'] })))).rejects.toMatchObject({ code })
})

test('reading once and counting may be wider than listening', async () => {
  const asked: unknown[] = []
  const rights: Rights = {
    ...rightsOf('ann'),
    count: () => true,
    async readOnce(_, condition) {
      asked.push(condition)
      return where('owner', '==', 'cid')
    },
  }
  expect(await store.as(rights).count(notes)).toBe(3)
  expect(await idsOf(store.as(rights).list(notes))).toEqual(['ann', 'cid'])
  expect(await store.as(rights).find([...notes, 'cid'])).toMatchObject({ owner: 'cid' })
  expect(asked.at(-1)).toMatchObject({ parts: expect.arrayContaining([where('topic', '==', 'a')]) })
})

test('a changed layout gives stored documents their keys and the table its indexes', async () => {
  const own = await emptyDatabase()
  const open = (layout: Omit<CollectionLayout, 'collection'>) =>
    openDocumentStore({ pool: own.pool, layouts: [{ collection: 'D/cases/*/steps', ...layout }], followers: [] })
  const steps = dataPath('cases', 'c', 'steps')
  const before = await open({ keys: ['a'], indexes: [['a']] })
  await before.asServer.batch((batch) => {
    for (let n = 0; n < 1200; n++) batch.set([...steps, String(n)], { a: n, b: n % 2 })
  })
  await before.close()

  const after = await open({ keys: ['b'], indexes: [['b']] })
  expect(await after.asServer.count(steps, [where('b', '==', 1)])).toBe(600)
  const { rows } = await own.pool.query(`select indexdef from pg_indexes where indexname like 'documents_keys_%'`)
  expect(rows).toEqual([{ indexdef: expect.stringContaining("'b'") }])
  await after.close()
  await own.drop()
})

test('reading page by page gives every record, or ends before they are too many bytes', async () => {
  const read = async (mostInAll?: number) => {
    const found: string[] = []
    for await (const { id } of inPages(store.asServer, things, true, mostInAll)) found.push(id)
    return found.sort()
  }
  expect(await read()).toEqual(records.map(({ id }) => id).sort())
  expect(await read(1000)).toEqual([])
})

test('an answer that would fill the memory is refused, and its connection goes on', async () => {
  const sql = sqlOn(database.pool, 1000)
  const many = (rows: number) => sql("select repeat('x', 100) as data from generate_series(1, $1::int)", [rows])
  await expect(many(11)).rejects.toMatchObject({ code: 'resource-exhausted' })
  expect(await many(10)).toHaveLength(10)
})
