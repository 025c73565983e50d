// The names under which documents and lists are found, in memory and in storage.
import type { Path } from '@/core/database/documents'
import { toFilter } from '@/core/database/filters'
import type { Query } from '@/core/database/query'

/** Not the joined segments: an id may hold any character. */
export function pathKey(path: Path): string {
  return JSON.stringify(path)
}

export function placeOf(document: Path): [collection: string, id: string] {
  return [pathKey(document.slice(0, -1)), document[document.length - 1]]
}

/** The same for queries that mean the same. It begins with the key of the collection. */
export function listKey({ collection, where, order, limit, id }: Query): string {
  return pathKey(collection) + JSON.stringify([toFilter(where), order?.orderBy, order?.direction, limit, id])
}
