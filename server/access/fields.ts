import type { Data } from '@/core/database/documents'
import { ownField, sameValue } from '@/core/database/storedValues'

export { onlyFields, recordsIn } from '@/core/database/storedValues'

/** The top-level fields whose values differ. */
export function changedFields(before: object | null, after: object | null): string[] {
  const names = new Set([...Object.keys(before ?? {}), ...Object.keys(after ?? {})])
  return [...names].filter((name) => !sameValue(ownField(before, name), ownField(after, name)))
}

export function withoutFields(record: object, names: readonly string[]): Data {
  return Object.fromEntries(Object.entries(record).filter(([name]) => !names.includes(name)))
}

/** What a write adds to a list of texts; a client may have put anything in its place. */
export function addedItems(before: unknown, after: unknown): unknown[] {
  const known = new Set<unknown>(Array.isArray(before) ? before : [])
  return Array.isArray(after) ? after.filter((item) => !known.has(item)) : []
}

/** Asked before a value from a client's record becomes part of a path. */
export function areIds(...values: unknown[]): boolean {
  return values.every((value) => typeof value === 'string' && value !== '')
}
