import { type Condition, documentIdIn, type Path, type Stored } from '@/core/database/documents'
import type { Documents } from './contract'

const pageSize = 200
const mostBytes = 5_000_000

/**
 * Every record that matches, one by one: all clients with their histories at once would not fit into memory. With
 * `mostInAll` it ends before the page that would make them more bytes than that.
 */
export async function* inPages<T>(
  documents: Pick<Documents, 'ids' | 'bytes' | 'list'>,
  collection: Path,
  condition: Condition,
  mostInAll = Infinity,
): AsyncGenerator<Stored<T>> {
  let left = mostInAll

  async function* page(ids: string[]): AsyncGenerator<Stored<T>> {
    const constraints = [condition, documentIdIn(ids)]
    const bytes = await documents.bytes(collection, constraints)
    if (ids.length > 1 && bytes > mostBytes) {
      const half = Math.ceil(ids.length / 2)
      yield* page(ids.slice(0, half))
      yield* page(ids.slice(half))
      return
    }
    left -= bytes
    if (left >= 0) yield* await documents.list<T>(collection, constraints)
  }

  const ids = await documents.ids(collection, [condition])
  for (let start = 0; start < ids.length && left >= 0; start += pageSize)
    yield* page(ids.slice(start, start + pageSize))
}
