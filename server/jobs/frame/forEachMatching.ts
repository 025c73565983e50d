import { type Condition, documentId, limitTo, type Path, type Stored, where } from '@/core/database/documents'
import type { Reader } from '../../database/contract'

const pageSize = 200

/**
 * Works through the records of all offices. Clients store what they like, and one record that fails must not hold up
 * those behind it: the first failure is thrown only at the end.
 */
export async function forEachMatching<T>(
  documents: Reader,
  collection: Path,
  condition: Condition,
  work: (record: Stored<T>) => Promise<void>,
): Promise<void> {
  const failures: unknown[] = []
  let page: Stored<T>[] = []
  do {
    const isAhead = where(documentId, '>', page.at(-1)?.id ?? '')
    page = await documents.list<T>(collection, [condition, isAhead, limitTo(pageSize)])
    for (const record of page) await work(record).catch((error: unknown) => failures.push(error))
  } while (page.length === pageSize)
  if (failures.length > 0) throw failures[0]
}
