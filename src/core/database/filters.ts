// A condition in the form in which it is tested: values as sort keys, simplified, equal ones written alike.
import { documentId, type Comparison, type Condition, type FilterValue } from './documents'
import { compareKeys, idKey, sortKey, type Key } from './sortKeys'

/**
 * There is no `==` here, because `toFilter` turns it into an `in` with one key. `exists` holds for
 * a stored null too, since null has a key of its own.
 */
export type FieldFilter =
  | { op: Exclude<Comparison, '=='>; field: string; key: string }
  | { op: 'in'; field: string; keys: string[] }
  | { op: 'exists'; field: string }

export type Filter = boolean | FieldFilter | { op: 'and' | 'or'; parts: Filter[] } | { op: 'not'; part: Filter }

export function toFilter(condition: Condition): Filter {
  if (typeof condition === 'boolean') return condition
  if ('parts' in condition) return joinFilters(condition.op, condition.parts.map(toFilter))
  if ('part' in condition) return negateFilter(toFilter(condition.part))

  const { field } = condition
  // Ids are compared whole, whereas `sortKey` shortens long texts. This must build keys just as
  // `keyAt` does, or equal values would not match.
  const keyOf = (value: FilterValue) =>
    field === documentId && typeof value === 'string' ? idKey(value) : sortKey(value)
  if (condition.op === 'in') return oneOf(field, condition.values.map(keyOf))
  if (condition.op === '==') return oneOf(field, [keyOf(condition.value)])
  return { op: condition.op, field, key: keyOf(condition.value) }
}

/**
 * An empty list can match nothing, so it becomes `false`. Without repeats and sorted, the same
 * values in another order give the same filter.
 */
function oneOf(field: string, keys: string[]): Filter {
  return keys.length > 0 && { op: 'in', field, keys: [...new Set(keys)].toSorted() }
}

export function negateFilter(part: Filter): Filter {
  return typeof part === 'boolean' ? !part : { op: 'not', part }
}

/**
 * Parts equal to `neutral` drop out and its opposite decides the whole: `and` of `true`, A and A
 * is just A, with `false` added it is `false`. With no parts, `and` is true and `or` is false.
 */
export function joinFilters(op: 'and' | 'or', filters: Filter[]): Filter {
  const neutral = op === 'and'
  const flat = filters.flatMap((part) => (typeof part === 'object' && part.op === op ? part.parts : [part]))
  if (flat.includes(!neutral)) return !neutral
  // The JSON text serves as identity and as sort order, so repeated parts merge and the order in
  // which they were given leaves no trace.
  const byText = new Map(flat.filter((part) => part !== neutral).map((part) => [JSON.stringify(part), part]))
  const parts = [...byText].toSorted(([a], [b]) => (a < b ? -1 : 1)).map(([, part]) => part)
  return parts.length > 1 ? { op, parts } : (parts[0] ?? neutral)
}

export function passes(filter: Filter, keyOf: (field: string) => Key | undefined): boolean {
  if (typeof filter === 'boolean') return filter
  if ('field' in filter) return keyPasses(filter, keyOf(filter.field))
  if (filter.op === 'not') return !passes(filter.part, keyOf)
  const holds = (part: Filter) => passes(part, keyOf)
  return filter.op === 'and' ? filter.parts.every(holds) : filter.parts.some(holds)
}

/**
 * A missing field fails every test, so `not` around a test on it passes.
 */
function keyPasses(filter: FieldFilter, own: Key | undefined): boolean {
  if (own === undefined) return false
  if (filter.op === 'exists') return true
  if (filter.op === 'array-contains') return Array.isArray(own) && own.includes(filter.key)
  if (Array.isArray(own)) return false
  if (filter.op === 'in') return filter.keys.includes(own)
  // The first character is the value's type. A number is thus neither below nor above a text or
  // null: `< 5` leaves out a stored null.
  if (own[0] !== filter.key[0]) return false

  const order = compareKeys(own, filter.key)
  if (order === 0) return filter.op.endsWith('=')
  return filter.op.startsWith('<') ? order < 0 : order > 0
}
