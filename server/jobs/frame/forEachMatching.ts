import type { Condition, Path, Stored } from '@/core/database/documents'
import type { Documents } from '../../database/contract'
import { inPages } from '../../database/inPages'

/**
 * Works through the records of all offices. Clients store what they like, and one record that fails must not hold up
 * those behind it: the first failure is thrown only at the end.
 */
export async function forEachMatching<T>(
  documents: Documents,
  collection: Path,
  condition: Condition,
  work: (record: Stored<T>) => Promise<void>,
): Promise<void> {
  await forEachRecord(inPages<T>(documents, collection, condition), work)
}

export async function forEachRecord<T>(
  records: AsyncIterable<T> | Iterable<T>,
  work: (record: T) => Promise<void>,
): Promise<void> {
  const failures: unknown[] = []
  for await (const record of records) await work(record).catch((error: unknown) => failures.push(error))
  if (failures.length > 0) throw failures[0]
}
