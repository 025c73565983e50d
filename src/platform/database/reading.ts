import { type Constraint, type Data, DatabaseError, type Path, type Stored } from '@/core/database/documents'
import { documentQuery, toQuery, type Query } from '@/core/database/query'
import { blockSize, type Row } from '@/core/database/wire'
import { checkPath } from '@/core/database/writes'
import { places } from '@/core/limits/places'
import type { Database } from './Database'
import { connectionNeeded, isUnavailable, logRefusal } from './errors'
import { fetchList } from './fetchList'
import { pathKey, listKey } from './keys'
import { Picture } from './Picture'
import type { ConfirmedList } from './rows'
import type { Session } from './Session'

/** Without a connection: the document as the device has it, or `unavailable`; never "missing". */
export async function readDocument<T>(db: Database, path: Path): Promise<Stored<T> | null> {
  const query = documentQuery(checkPath(path, 'document'))
  const session = await db.session()
  const records = await read(session, query, {
    fromServer: () => session.connection.call({ t: 'get', path }),
    async fromDevice() {
      const row = await session.rowOnDevice(pathKey(query.collection), path[path.length - 1])
      const found = recordsOf(session, query, { rows: byId(row ? [row] : []), mark: null })
      return found.length > 0 ? found : undefined
    },
  })
  return (records[0] ?? null) as Stored<T> | null
}

/** Without a connection: the list as it was last read or listened to, or `unavailable`. */
export async function readList<T>(
  db: Database,
  collection: Path,
  constraints: readonly Constraint[] = [],
): Promise<Stored<T>[]> {
  const query = toQuery(checkPath(collection, 'collection'), constraints)
  const session = await db.session()
  const records = await read(session, query, {
    fromServer: () => session.connection.call({ t: 'read', query }),
    async fromDevice() {
      const list = await listOnDevice(session, query)
      return list && recordsOf(session, query, list)
    },
  })
  return records as Stored<T>[]
}

/** Whether a long list still arrives is seen by its blocks. */
const longestPauseMs = 30_000

/**
 * For thousands of whole records. They come in blocks, as a live list does at first, so neither a slow line nor the work
 * of reading them counts as a lost connection. `onProgress` is told how many there are so far.
 */
export async function readLongList<T>(
  db: Database,
  collection: Path,
  constraints: readonly Constraint[] = [],
  onProgress?: (count: number) => void,
): Promise<Stored<T>[]> {
  const query = toQuery(checkPath(collection, 'collection'), constraints)
  const session = await db.session()
  const records = await read(session, query, {
    fromServer: async () => ({ rows: await inTurn(() => inBlocks(session, query, onProgress)) }),
    async fromDevice() {
      const list = await listOnDevice(session, query)
      return list && recordsOf(session, query, list)
    },
  })
  return records as Stored<T>[]
}

/**
 * As `readLongList`, for whoever writes what he does not find in it: needs a connection, since the device's copy may lack some.
 */
export async function readServerList<T>(
  db: Database,
  collection: Path,
  constraints: readonly Constraint[] = [],
): Promise<Stored<T>[]> {
  const query = toQuery(checkPath(collection, 'collection'), constraints)
  const session = await db.session()
  const records = await read(session, query, {
    fromServer: async () => ({ rows: await inTurn(() => inBlocks(session, query)) }),
  })
  return records as Stored<T>[]
}

/** As many as the server reads for one account at a time. What waits behind them must not count as stalled. */
const inTurn = places(4)

async function inBlocks(session: Session, query: Query, onProgress?: (count: number) => void): Promise<Row[]> {
  const { address, connection } = session
  const rows: Row[] = []
  const stalled = new AbortController()
  const wait = () => setTimeout(() => stalled.abort(), longestPauseMs)
  let pause = wait()
  try {
    await fetchList({ address, token: connection.token, query, signal: stalled.signal }, (block) => {
      clearTimeout(pause)
      pause = wait()
      for (const row of block) rows.push(row)
      onProgress?.(rows.length)
    })
    return rows
  } catch (error) {
    throw error instanceof DatabaseError ? error : connectionNeeded()
  } finally {
    clearTimeout(pause)
  }
}

/** Needs a connection. */
export async function countDocuments(
  db: Database,
  collection: Path,
  constraints: readonly Constraint[] = [],
): Promise<number> {
  const query = toQuery(checkPath(collection, 'collection'), constraints)
  const session = await db.session()
  try {
    await ownWritesArrived(session, query)
    return (await session.connection.call({ t: 'count', query })).count
  } catch (error) {
    logRefusal('count', collection, error)
    throw error
  }
}

interface Sources {
  fromServer(): Promise<{ rows: Row[] }>
  fromDevice?(): Promise<Stored<Data>[] | undefined>
}

async function read(session: Session, query: Query, { fromServer, fromDevice }: Sources): Promise<Stored<Data>[]> {
  const atHand = session.connection.state === 'offline' ? await fromDevice?.() : undefined
  if (atHand) return atHand
  try {
    await ownWritesArrived(session, query)
    const mark = { view: '', position: session.ownWrites.position }
    const { rows } = await fromServer()
    if (rows.length <= blockSize) void session.copy.writeList(readOnceKey(query), mark, rows)
    return recordsOf(session, query, { rows: byId(rows), mark })
  } catch (error) {
    logRefusal('read', query.collection, error)
    if (!isUnavailable(error)) void session.copy.removeList(readOnceKey(query))
    const kept = isUnavailable(error) ? await fromDevice?.() : undefined
    if (!kept) throw error
    return kept
  }
}

async function ownWritesArrived({ connection, ownWrites, queue }: Session, query: Query): Promise<void> {
  await connection.reached()
  if (ownWrites.hasUnsentIn(pathKey(query.collection))) await queue.sent()
}

/** Apart from the live list of the same query: rights differ, and there is no position to listen from. */
function readOnceKey(query: Query): string {
  return `${listKey(query)} read once`
}

async function listOnDevice(session: Session, query: Query): Promise<ConfirmedList | undefined> {
  const open = session.openList(listKey(query))
  if (open?.mark) return open
  const stored = await Promise.all([listKey(query), readOnceKey(query)].map((key) => session.copy.readList(key)))
  const [latest] = stored.filter((list) => list !== undefined).sort((a, b) => b.head.keptAt - a.head.keptAt)
  return latest && { rows: latest.rows, mark: latest.head.mark }
}

function byId(rows: Row[]): Map<string, Row> {
  return new Map(rows.map((row) => [row[0], row]))
}

function recordsOf(session: Session, query: Query, list: ConfirmedList): Stored<Data>[] {
  const picture = new Picture(query, list, session)
  picture.update()
  return picture.records()
}
