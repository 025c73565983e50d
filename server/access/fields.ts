import type { Data } from '@/core/database/documents'
import { ownField, sameValue } from '@/core/database/storedValues'

export { onlyFields, recordsIn, withoutFields } from '@/core/database/storedValues'

/** The top-level fields whose values differ. */
export function changedFields(before: object | null, after: object | null): string[] {
  const [old, now] = [before ?? {}, after ?? {}] as Data[]
  const added = Object.keys(now).filter((name) => !Object.hasOwn(old, name) && now[name] !== undefined)
  return [...Object.keys(old).filter((name) => !sameValue(old[name], ownField(now, name))), ...added]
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
