import type { Path } from '@/core/database/documents'
import { dataPath } from '@/core/database/paths'
import type { CollectionPattern } from './contract'

export const anyId = '*'

export function patternSegments(pattern: CollectionPattern): Path {
  const segments = pattern.split('/')
  return segments[0] === 'D' ? dataPath(...segments.slice(1)) : segments
}

export function matchesPattern(pattern: CollectionPattern, collection: Path): boolean {
  // Asked for every rule and follower on every write; most are told apart by their last name alone.
  if (!pattern.endsWith(collection[collection.length - 1])) return false
  const segments = patternSegments(pattern)
  return segments.length === collection.length && segments.every((part, n) => part === anyId || part === collection[n])
}
