/*
 * Decides whether a collection's path fits a pattern whose segments are separated by slashes,
 * where `*` stands for any one segment. The single test and the prepared finder split and compare
 * patterns in the same way.
 */
import type { Path } from '@/core/database/documents'
import { dataPath } from '@/core/database/paths'
import type { CollectionPattern } from './contract'

export const anyId = '*'

/**
 * `D/a/b` becomes `dataPath('a', 'b')`; any other pattern is taken segment by segment as written.
 */
export function patternSegments(pattern: CollectionPattern): Path {
  const segments = pattern.split('/')
  return segments[0] === 'D' ? dataPath(...segments.slice(1)) : segments
}

export function matchesPattern(pattern: CollectionPattern, collection: Path): boolean {
  return fits(patternSegments(pattern), collection)
}

function fits(segments: Path, collection: Path): boolean {
  return segments.length === collection.length && segments.every((part, n) => part === anyId || part === collection[n])
}

/** Finds what is meant for a collection, in their order. Every write asks for its rules and followers several times. */
export function finderOf<T extends { collection: CollectionPattern }>(items: readonly T[]): (collection: Path) => T[] {
  // Patterns are split once, here. A lookup then tests only those filed under the collection's
  // last segment.
  const byLastName = new Map<string, { segments: Path; item: T }[]>()
  for (const item of items) {
    const segments = patternSegments(item.collection)
    const name = segments[segments.length - 1]
    byLastName.set(name, [...(byLastName.get(name) ?? []), { segments, item }])
  }
  return (collection) =>
    (byLastName.get(collection[collection.length - 1]) ?? [])
      .filter(({ segments }) => fits(segments, collection))
      .map(({ item }) => item)
}
