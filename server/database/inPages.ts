import { type Condition, documentIdIn, type Path, type Stored } from '@/core/database/documents'
import type { Documents } from './contract'

const pageSize = 200

/** Every record that matches, one by one: all clients with their histories at once would not fit into memory. */
export async function* inPages<T>(
  documents: Pick<Documents, 'ids' | 'list'>,
  collection: Path,
  condition: Condition,
): AsyncGenerator<Stored<T>> {
  const ids = await documents.ids(collection, [condition])
  for (let start = 0; start < ids.length; start += pageSize) {
    yield* await documents.list<T>(collection, [condition, documentIdIn(ids.slice(start, start + pageSize))])
  }
}
