import type { Path } from '@/core/database/documents'

/** Where a document lies in the table. */
export interface Address {
  collection: string
  id: string
}

/** Segments may hold slashes; they are escaped, or an id could pose as a path. */
export function collectionText(collection: Path): string {
  return collection.map((segment) => segment.replace(/[%/]/g, encodeURIComponent)).join('/')
}

export function collectionOf(text: string): Path {
  return text.split('/').map(decodeURIComponent)
}

export function pathOf({ collection, id }: Address): Path {
  return [...collectionOf(collection), id]
}

export function addressOf(path: Path): Address {
  return { collection: collectionText(path.slice(0, -1)), id: path[path.length - 1] }
}

/** For maps. No segment holds a NUL. */
export function addressKey({ collection, id }: Address): string {
  return `${collection}\0${id}`
}

export function addressColumns(addresses: readonly Address[]): [collections: string[], ids: string[]] {
  return [addresses.map((address) => address.collection), addresses.map((address) => address.id)]
}
