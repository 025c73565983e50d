import { DatabaseError, type Path, type Stored, type Transaction } from '@/core/database/documents'
import { collectWrites, reviveTimes } from '@/core/database/query'
import { translate } from '@/core/texts/text'
import type { Answer, Entry, Row } from '@/core/database/wire'
import { checkPath } from '@/core/database/writes'
import { pause } from '../pause'
import type { Connection } from './Connection'
import type { Database } from './Database'
import { checkSize } from './entries'
import { connectionNeeded, isUnavailable, logRefusal } from './errors'
import { pathKey } from './keys'
import { backOffMs } from './pacing'
import { outcomeOf } from './WriteQueue'

const mostAttempts = 12
const answerPatienceMs = 15_000

/** Runs again when something it read has changed meanwhile. Needs a connection: the error says so in a sentence. */
export async function runTransaction<R>(db: Database, run: (tx: Transaction) => Promise<R>): Promise<R> {
  const { connection, queue, nextTransactionId } = await db.session()
  await connection.reached()
  // It must read what was written before it, and must not overtake that.
  if (!(await queue.sent())) throw connectionNeeded()

  for (let attempt = 1; ; attempt++) {
    const { result, writes, read } = await rehearse(connection, run)
    if (writes.length === 0) return result
    checkSize(writes)
    const entry: Entry = { id: nextTransactionId(), writes, read }
    const answer = await commit(connection, entry)
    if (!('code' in answer)) {
      void queue.share([outcomeOf(entry, answer)])
      return result
    }
    if (answer.code !== 'aborted' || attempt === mostAttempts) {
      const error = new DatabaseError(answer.code)
      logRefusal('write', writes[0].path, error)
      throw error
    }
    await pause(backOffMs(attempt, 5, 500))
  }
}

async function rehearse<R>(connection: Connection, run: (tx: Transaction) => Promise<R>) {
  const { writes, ...writer } = collectWrites()
  const read: NonNullable<Entry['read']> = []
  const rows = new Map<string, Promise<Row>>()

  async function fetchRow(path: Path): Promise<Row> {
    try {
      const [row] = (await connection.call({ t: 'get', path })).rows
      read.push([path, row[1]])
      return row
    } catch (error) {
      logRefusal('read', path, error)
      throw error
    }
  }

  async function find<T>(path: Path): Promise<Stored<T> | null> {
    const key = pathKey(checkPath(path, 'document'))
    const row = rows.get(key) ?? fetchRow(path)
    rows.set(key, row)
    const [id, , data] = await row
    return data && ({ ...reviveTimes(data), id } as Stored<T>)
  }

  async function readExisting<T>(path: Path): Promise<Stored<T>> {
    const record = await find<T>(path)
    if (!record) throw new DatabaseError('not-found')
    return record
  }

  const result = await run({ ...writer, find, read: readExisting })
  return { result, writes, read }
}

/** Once sent it may have happened, so after a break the answer is asked for again under the same id. */
async function commit(connection: Connection, entry: Entry): Promise<Answer> {
  await connection.reached()
  const giveUpAt = Date.now() + answerPatienceMs
  for (let attempt = 0; ; attempt++) {
    try {
      return (await connection.call({ t: 'write', entries: [entry] })).answers[0]
    } catch (error) {
      if (!isUnavailable(error)) throw error
      if (Date.now() > giveUpAt) throw new DatabaseError('unavailable', translate('sek.database.brakPotwierdzenia'))
      await pause(backOffMs(attempt, 100, 1000))
    }
  }
}
