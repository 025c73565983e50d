// The copy of one account's lists in IndexedDB. It may be deleted at any time, so nothing here ever fails.
import { topSize, type ListMark, type Row } from '@/core/database/wire'
import { logStorageRefused } from './errors'
import { completed, openIndexedDb, resultOf } from './indexedDb'
import { pathKey } from './keys'
import { newDocumentId } from './newDocumentId'
import type { Result } from './OwnWrites'
import { nextTask } from './pacing'
import { newestRow } from './rows'

/** A copy of another format is thrown away, not converted. */
const format = 3
/** Single rows take ten times as long to read; larger blocks hold up the page. */
const rowsInBlock = 250
const blocksAtOnce = 4
const mostLists = 1000
const mostResults = 100
const longestUnusedMs = 30 * 24 * 3600_000

// heads: key. blocks: [key, number]. ids: key, the ids of each block. changes: [key, id]. results: [at, path].
const listStores = ['heads', 'blocks', 'ids', 'changes']
const allStores = [...listStores, 'results']

export interface ListHead {
  mark: ListMark
  blocks: number
  /** New whenever the blocks are written, so that a reader can tell that those he has belong together. */
  edition: string
  /** New with every write, so that a tab can tell whether the list is still as it left it. */
  stamp: string
  keptAt: number
}

export interface StoredList {
  head: ListHead
  rows: Map<string, Row>
}

export class StoredCopy {
  private database: IDBDatabase | null = null
  private isFull = false
  private knownLists = new Set<string>()

  async open(name: string): Promise<void> {
    const open = () =>
      openIndexedDb(name, format, (database) => {
        for (const store of Array.from(database.objectStoreNames)) database.deleteObjectStore(store)
        for (const store of allStores) database.createObjectStore(store)
      })
    try {
      this.database = await open().catch((error: unknown) => {
        if (!hasName(error, 'VersionError')) throw error
        indexedDB.deleteDatabase(name)
        return open()
      })
    } catch (error) {
      logStorageRefused(error)
    }
  }

  async learnLists(): Promise<void> {
    const keys = await this.read(['heads'], (tx) => resultOf<string[]>(tx.objectStore('heads').getAllKeys()))
    this.knownLists = new Set(keys)
  }

  get takesLists(): boolean {
    return this.database !== null && !this.isFull
  }

  close(): void {
    this.database?.close()
    this.database = null
  }

  /** Answers at once, and so knows nothing of what another tab has stored since this one opened the copy. */
  isKnownToHold(key: string): boolean {
    return this.knownLists.has(key)
  }

  /** `onFirstRows` gets the top of a long list before the rest is read. */
  async readList(key: string, onFirstRows?: (rows: Row[]) => void): Promise<StoredList | undefined> {
    const [head, first, changed] = (await this.read(listStores, (tx) => topOf(tx, key))) ?? []
    if (!head || !first || !changed) return undefined
    if (head.blocks > 1) onFirstRows?.([...first, ...changed])

    const blocks = [first]
    while (blocks.length < head.blocks) {
      // Asked for all at once, the blocks would stand in line before everything that the page has to draw.
      await nextTask()
      const more = await this.read(['heads', 'blocks'], (tx) => nextBlocksOf(tx, key, head, blocks.length))
      if (more === 'rewritten') return this.readList(key)
      if (!more) return undefined
      blocks.push(...more)
    }
    const rows = new Map<string, Row>()
    for (const part of [...blocks, changed]) for (const row of part) rows.set(row[0], row)
    return { head, rows }
  }

  /** The latest that any stored list of the collection says of a document. */
  findRow(collection: string, id: string): Promise<Row | undefined> {
    return this.read(listStores, async (tx) => {
      const lists = IDBKeyRange.bound(collection, `${collection}\uffff`)
      const keys = await resultOf<string[]>(tx.objectStore('heads').getAllKeys(lists))
      return newestRow(await Promise.all(keys.map((key) => rowOf(tx, key, id))))
    })
  }

  readHead(key: string): Promise<ListHead | undefined> {
    return this.read(['heads'], (tx) => headOf(tx, key))
  }

  /** Rows in the order of the screen, so that the first block holds what shows first. Gives the new stamp. */
  writeList(key: string, mark: ListMark, rows: Row[]): Promise<string | undefined> {
    this.knownLists.add(key)
    return this.write(listStores, async (tx) => {
      deleteList(tx, key)
      // A short list comes whole, in one delivery.
      const firstSize = rows.length > rowsInBlock ? topSize : rowsInBlock
      const blocks = [rows.slice(0, firstSize)]
      for (let n = firstSize; n < rows.length; n += rowsInBlock) blocks.push(rows.slice(n, n + rowsInBlock))
      for (const [n, block] of blocks.entries()) await resultOf(tx.objectStore('blocks').put(block, [key, n]))
      const ids = blocks.map((block) => block.map(([id]) => id))
      tx.objectStore('ids').put(ids, key)
      return putHead(tx, key, { mark, blocks: blocks.length, edition: newDocumentId() })
    })
  }

  /** Lays changed rows beside the blocks, but only if the list still has this stamp. */
  addChanges(
    key: string,
    stamp: string,
    mark: ListMark,
    rows: Row[],
  ): Promise<{ stamp: string; singleRows: number } | undefined> {
    return this.write(['heads', 'changes'], async (tx) => {
      const head = await headOf(tx, key)
      if (head?.stamp !== stamp) return undefined
      const changes = tx.objectStore('changes')
      for (const row of rows) changes.put(row, [key, row[0]])
      const singleRows = await resultOf<number>(changes.count(partsOf(key)))
      return { stamp: putHead(tx, key, { ...head, mark }), singleRows }
    })
  }

  async removeList(key: string): Promise<void> {
    await this.write(listStores, (tx) => deleteList(tx, key))
  }

  /** Queries that name a day or a client are seldom asked again, and would pile up. */
  async removeUnusedLists(now = Date.now()): Promise<void> {
    await this.write(listStores, async (tx) => {
      const heads = tx.objectStore('heads')
      const [keys, all] = await Promise.all([
        resultOf<string[]>(heads.getAllKeys()),
        resultOf<ListHead[]>(heads.getAll()),
      ])
      const lists = keys.map((key, n) => ({ key, age: now - all[n].keptAt })).sort((a, b) => a.age - b.age)
      for (const [n, { key, age }] of lists.entries()) if (n >= mostLists || age > longestUnusedMs) deleteList(tx, key)
    })
  }

  async readResults(): Promise<Result[]> {
    return (await this.read(['results'], (tx) => resultOf<Result[]>(tx.objectStore('results').getAll()))) ?? []
  }

  /** So that lists which are not open show own writes too, should they next be opened without a connection. */
  async addResults(results: readonly Result[]): Promise<void> {
    await this.write(['results'], async (tx) => {
      const store = tx.objectStore('results')
      for (const result of results.slice(-mostResults)) store.put(result, [result.at, pathKey(result.path)])
      const keys = await resultOf<IDBValidKey[]>(store.getAllKeys())
      for (const key of keys.slice(0, -mostResults)) store.delete(key)
    })
  }

  async clear(): Promise<void> {
    const stores = [...listStores, 'results']
    await this.run(stores, 'readwrite', (tx) => stores.forEach((store) => tx.objectStore(store).clear())).catch(
      () => {},
    )
  }

  /** Leaves the room to the queue, for the life of this page. */
  async giveUpRoom(): Promise<void> {
    this.isFull = true
    await this.clear()
  }

  private read<R>(stores: string[], work: (tx: IDBTransaction) => Promise<R>): Promise<R | undefined> {
    return this.run(stores, 'readonly', work).catch(() => undefined)
  }

  private async write<R>(stores: string[], work: (tx: IDBTransaction) => R | Promise<R>): Promise<R | undefined> {
    if (this.isFull) return undefined
    try {
      return await this.run(stores, 'readwrite', work)
    } catch (error) {
      if (hasName(error, 'QuotaExceededError')) await this.giveUpRoom()
      return undefined
    }
  }

  private async run<R>(stores: string[], mode: IDBTransactionMode, work: (tx: IDBTransaction) => R | Promise<R>) {
    return this.database
      ? completed(this.database.transaction(stores, mode, { durability: 'relaxed' }), work)
      : undefined
  }
}

function hasName(error: unknown, name: string): boolean {
  return (error as Error | null)?.name === name
}

function partsOf(key: string): IDBKeyRange {
  return IDBKeyRange.bound([key], [key, []])
}

function headOf(tx: IDBTransaction, key: string): Promise<ListHead | undefined> {
  return resultOf(tx.objectStore('heads').get(key))
}

function blockOf(tx: IDBTransaction, key: string, n: number): Promise<Row[]> {
  return resultOf(tx.objectStore('blocks').get([key, n]))
}

function topOf(tx: IDBTransaction, key: string) {
  const changed = resultOf<Row[]>(tx.objectStore('changes').getAll(partsOf(key)))
  return Promise.all([headOf(tx, key), blockOf(tx, key, 0), changed])
}

/** One request a block: each is unpacked in a task of its own. */
async function nextBlocksOf(tx: IDBTransaction, key: string, head: ListHead, from: number) {
  const length = Math.min(blocksAtOnce, head.blocks - from)
  const blocks = Array.from({ length }, (_, n) => blockOf(tx, key, from + n))
  const [present, ...read] = await Promise.all([headOf(tx, key), ...blocks])
  return present?.edition === head.edition ? read : 'rewritten'
}

function putHead(tx: IDBTransaction, key: string, list: Omit<ListHead, 'stamp' | 'keptAt'>): string {
  const head: ListHead = { ...list, stamp: newDocumentId(), keptAt: Date.now() }
  tx.objectStore('heads').put(head, key)
  return head.stamp
}

function deleteList(tx: IDBTransaction, key: string): void {
  for (const store of ['heads', 'ids']) tx.objectStore(store).delete(key)
  for (const store of ['blocks', 'changes']) tx.objectStore(store).delete(partsOf(key))
}

async function rowOf(tx: IDBTransaction, key: string, id: string): Promise<Row | undefined> {
  const changed = await resultOf<Row | undefined>(tx.objectStore('changes').get([key, id]))
  if (changed) return changed
  const ids = await resultOf<string[][]>(tx.objectStore('ids').get(key))
  const n = ids.findIndex((block) => block.includes(id))
  if (n < 0) return undefined
  return (await blockOf(tx, key, n)).find((row) => row[0] === id)
}
