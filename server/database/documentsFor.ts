import { setTimeout as sleep } from 'node:timers/promises'
import { DatabaseError, type Path, type Transaction, type Writer } from '@/core/database/documents'
import { randomBase36 } from '@/core/database/ids'
import { toQuery } from '@/core/database/query'
import { collectWrites } from '@/core/database/writes'
import type { Documents, Rights } from './contract'
import { recordOf } from './reading/copies'
import type { Reads } from './reading/Reads'
import { transactionOver } from './transactionOver'
import type { Writes } from './writing/Writes'

const idLength = 20
const mostTransactionRuns = 30
const longestPauseMs = 200

export function documentsFor(rights: Rights | null, reads: Reads, writes: Writes): Documents {
  async function batch(write: (batch: Writer) => void): Promise<void> {
    const writer = collectWrites()
    write(writer)
    if (writer.writes.length > 0) await writes.commit({ rights, writes: writer.writes })
  }

  async function transaction<R>(run: (tx: Transaction) => Promise<R>): Promise<R> {
    for (let runs = 1; ; runs++) {
      const { tx, ...request } = beginTransaction(rights, reads)
      const result = await run(tx)
      try {
        await writes.commit({ rights, ...request })
        return result
      } catch (error) {
        const isConflict = error instanceof DatabaseError && error.code === 'aborted'
        if (!isConflict || runs === mostTransactionRuns) throw error
      }
      await sleep(Math.random() * Math.min(2 ** runs, longestPauseMs))
    }
  }

  return {
    ...reads.reader(rights),
    count: (collection, constraints) => reads.count(rights, toQuery(collection, constraints)),
    ids: (collection, constraints) => reads.ids(rights, toQuery(collection, constraints)),
    bytes: (collection, constraints) => reads.bytes(rights, toQuery(collection, constraints)),
    async add(collection, data) {
      const id = randomBase36(idLength)
      await batch((writer) => writer.create([...collection, id], data))
      return id
    },
    set: (path, data, options) => batch((writer) => writer.set(path, data, options)),
    update: (path, changes) => batch((writer) => writer.update(path, changes)),
    delete: (path) => batch((writer) => writer.delete(path)),
    batch,
    transaction,
  }
}

function beginTransaction(rights: Rights | null, reads: Reads) {
  const read: [path: Path, version: number][] = []
  const { tx, writes } = transactionOver(async <T>(path: Path) => {
    const document = await reads.get(rights, path)
    read.push([path, document?.version ?? 0])
    return document && recordOf<T>(document)
  })
  return { tx, writes, read }
}
