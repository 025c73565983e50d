// Each of these shows at once, and settles with the server's answer or, without a connection, once it is queued.
import type { Changes, Path, Writer } from '@/core/database/documents'
import { collectWrites } from '@/core/database/query'
import type { Database } from './Database'
import { checkSize } from './entries'
import { newDocumentId } from './newDocumentId'

/** All of its writes happen, or none. */
export async function runBatch(db: Database, write: (batch: Writer) => void): Promise<void> {
  const batch = collectWrites()
  write(batch)
  if (batch.writes.length === 0) return
  checkSize(batch.writes)
  const session = await db.session()
  await session.queue.add(batch.writes)
}

/** Gives the new id; one that a form has drawn makes no second record when it is sent once more. */
export async function addDocument(
  db: Database,
  collection: Path,
  data: object,
  id: string = newDocumentId(),
): Promise<string> {
  await runBatch(db, (batch) => batch.create([...collection, id], data))
  return id
}

export function setDocument(db: Database, path: Path, data: object, options?: { merge?: boolean }): Promise<void> {
  return runBatch(db, (batch) => batch.set(path, data, options))
}

export function updateDocument(db: Database, path: Path, changes: Changes): Promise<void> {
  return runBatch(db, (batch) => batch.update(path, changes))
}

export function deleteDocument(db: Database, path: Path, over?: Readonly<Record<string, string>>): Promise<void> {
  return runBatch(db, (batch) => batch.delete(path, over))
}
