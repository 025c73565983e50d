// The values that documents are made of: JSON, with times as `{"$time": ms}`.
import { DatabaseError, ServerTime, type Data } from './documents'

const deepestNesting = 40
const longestFieldName = 1000
/** PostgreSQL refuses NUL and half an emoji. */
const unstorableCharacters = /[\0\p{Surrogate}]/gu
/** Far quicker, and most texts fail it. */
const maybeUnstorable = /[\0\ud800-\udfff]/

/** True also for a time that has lost its class, as it does in JSON and in the browser's storage. */
export function isTime(value: unknown): value is { $time: number } {
  return typeof value === 'object' && value !== null && typeof (value as Data).$time === 'number'
}

export function isMap(value: unknown): value is Data {
  return typeof value === 'object' && value !== null && !Array.isArray(value) && !isTime(value)
}

export function ownField(map: unknown, name: string): unknown {
  return isMap(map) && Object.hasOwn(map, name) ? map[name] : undefined
}

export function onlyFields(record: object, names: readonly string[]): Data {
  return Object.fromEntries(Object.entries(record).filter(([name]) => names.includes(name)))
}

export function withoutFields(record: object, names: readonly string[]): Data {
  return Object.fromEntries(Object.entries(record).filter(([name]) => !names.includes(name)))
}

/** Clients write what they like: a field that should hold a list of records may hold anything. */
export function recordsIn<T extends object>(list: readonly T[] | undefined): T[] {
  return Array.isArray(list) ? list.filter((item) => typeof item === 'object' && item !== null) : []
}

export function storableText(text: string): string {
  return maybeUnstorable.test(text) ? text.replace(unstorableCharacters, '\uFFFD') : text
}

/** Deep equality; the order of a map's fields does not count. */
export function sameValue(a: unknown, b: unknown): boolean {
  if (a === b) return true
  if (isTime(a)) return isTime(b) && a.$time === b.$time
  if (Array.isArray(a)) return Array.isArray(b) && a.length === b.length && a.every((item, n) => sameValue(item, b[n]))
  if (!isMap(a) || !isMap(b)) return false
  const names = Object.keys(a)
  return names.length === Object.keys(b).length && names.every((name) => sameValue(a[name], ownField(b, name)))
}

/** Gives the times in freshly parsed data their class back, in place. */
export function reviveTimes<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value
  if (isTime(value)) return (value instanceof ServerTime ? value : new ServerTime(value.$time)) as T
  // Every record of a long list passes here: `for…in` is slow on arrays, and so is writing back what has not changed.
  if (Array.isArray(value)) for (let n = 0; n < value.length; n++) reviveAt(value, n)
  else for (const name in value) reviveAt(value, name)
  return value
}

function reviveAt<T>(holder: T, name: keyof T): void {
  const revived = reviveTimes(holder[name])
  if (revived instanceof ServerTime) holder[name] = revived
}

export function invalidArgument(reason: string): DatabaseError {
  return new DatabaseError('invalid-argument', reason)
}

export function storableFieldName(name: unknown): string {
  const isReserved = name === '__proto__' || name === '$op' || name === '$time'
  if (typeof name !== 'string' || isReserved || name.length > longestFieldName) throw invalidArgument('Bad field name')
  return storableText(name)
}

/**
 * A copy as it can be stored: without `undefined`, with dates as times, with null for numbers that JSON lacks.
 * Field operations may stand in maps, but not inside lists. Throws `invalid-argument` for anything else.
 */
export function toStorable(value: unknown, depth = 0, isInList = false): unknown {
  if (value === null || value === undefined) return null
  if (typeof value === 'boolean') return value
  if (typeof value === 'string') return storableText(value)
  if (typeof value === 'number') return Number.isFinite(value) ? value : null
  if (typeof value !== 'object') throw invalidArgument(`A ${typeof value} cannot be stored`)
  if (depth > deepestNesting) throw invalidArgument('Nested too deeply')
  if (Array.isArray(value)) return Array.from(value, (item) => toStorable(item, depth + 1, true))
  if (value instanceof Date) return storableTime({ $time: value.getTime() })
  if ('$time' in value) return storableTime(value)
  if ('$op' in value && !isInList) return storableOperation(value, depth)

  const map: Data = {}
  for (const [name, inner] of Object.entries(value)) {
    if (inner !== undefined) map[storableFieldName(name)] = toStorable(inner, depth + 1, isInList)
  }
  return map
}

function storableTime(time: { $time: unknown }): ServerTime {
  if (!Number.isFinite(time.$time) || Object.keys(time).length > 1) throw invalidArgument('Bad time')
  return new ServerTime(time.$time as number)
}

function storableOperation({ $op, items, by }: Data, depth: number): Data {
  if ($op === 'serverTime' || $op === 'removeField') return { $op }
  if ($op === 'increment' && Number.isFinite(by)) return { $op, by }
  if (($op === 'arrayUnion' || $op === 'arrayRemove') && Array.isArray(items)) {
    return { $op, items: toStorable(items, depth) }
  }
  throw invalidArgument('Bad field operation')
}
