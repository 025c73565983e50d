import { type Condition, documentId, limitTo, type Path, type Stored, where } from '@/core/database/documents'
import type { Reader } from './contract'

const pageSize = 200

/** Every record that matches, one by one: all clients with their histories at once would not fit into memory. */
export async function* inPages<T>(
  documents: Reader,
  collection: Path,
  condition: Condition,
): AsyncGenerator<Stored<T>> {
  let page: Stored<T>[] = []
  do {
    const isAhead = where(documentId, '>', page.at(-1)?.id ?? '')
    page = await documents.list<T>(collection, [condition, isAhead, limitTo(pageSize)])
    yield* page
  } while (page.length === pageSize)
}
