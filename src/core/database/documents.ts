// The words in which client and server speak of documents. `core/database/query` gives them their meaning.

/** Segments, alternately of a collection and an id: an odd number names a collection, an even number a document. */
export type Path = readonly string[]

export type Data = Record<string, unknown>

/** A record as it is read: its fields and its id. */
export type Stored<T> = T & { id: string }

/** A time that the server wrote. Stored as `{"$time": ms}`; until the server has confirmed it, it reads as null. */
export class ServerTime {
  constructor(readonly $time: number) {}

  get seconds(): number {
    return Math.floor(this.$time / 1000)
  }

  get nanoseconds(): number {
    return (this.$time - this.seconds * 1000) * 1_000_000
  }

  toMillis(): number {
    return this.$time
  }

  toDate(): Date {
    return new Date(this.$time)
  }
}

export type DatabaseErrorCode =
  | 'permission-denied'
  | 'not-found'
  | 'already-exists'
  | 'aborted'
  | 'unavailable'
  | 'failed-precondition'
  | 'invalid-argument'
  | 'resource-exhausted'
  | 'unauthenticated'

export class DatabaseError extends Error {
  override name = 'DatabaseError'

  constructor(
    readonly code: DatabaseErrorCode,
    message: string = code,
  ) {
    super(message)
  }
}

// Asking

export type FilterValue = null | boolean | number | string | ServerTime
export type Comparison = '==' | '<' | '<=' | '>' | '>=' | 'array-contains'

/** The name under which a condition or an order means the document's id. */
export const documentId = '__id'

/** A test on the fields of one document. Queries and access rules are made of the same stuff. */
export type Condition =
  | boolean
  | { op: Comparison; field: string; value: FilterValue }
  | { op: 'in'; field: string; values: readonly FilterValue[] }
  | { op: 'and' | 'or'; parts: readonly Condition[] }
  | { op: 'not'; part: Condition }

export interface Order {
  orderBy: string
  direction: 'asc' | 'desc'
}

export interface Limit {
  limit: number
}

/** A list is asked for with any number of these; the conditions must all hold. */
export type Constraint = Condition | Order | Limit

export function where(field: string, op: 'in', values: readonly FilterValue[]): Condition
export function where(field: string, op: Comparison, value: FilterValue): Condition
export function where(field: string, op: Comparison | 'in', value: FilterValue | readonly FilterValue[]): Condition {
  return op === 'in' ? { op, field, values: value as FilterValue[] } : { op, field, value: value as FilterValue }
}

export function documentIdIn(ids: readonly string[]): Condition {
  return where(documentId, 'in', ids)
}

export function anyOf(...parts: Condition[]): Condition {
  return { op: 'or', parts }
}

export function allOf(...parts: Condition[]): Condition {
  return { op: 'and', parts }
}

export function not(part: Condition): Condition {
  return { op: 'not', part }
}

export function orderBy(field: string, direction: Order['direction'] = 'asc'): Order {
  return { orderBy: field, direction }
}

export function limitTo(limit: number): Limit {
  return { limit }
}

// Writing

/** Stands where a value would, and works on what is stored there. */
export type FieldOperation =
  | { $op: 'arrayUnion' | 'arrayRemove'; items: unknown[] }
  | { $op: 'increment'; by: number }
  | { $op: 'serverTime' | 'removeField' }

/** Appends the items that the list does not hold yet. */
export function arrayUnion(...items: unknown[]): FieldOperation {
  return { $op: 'arrayUnion', items }
}

export function arrayRemove(...items: unknown[]): FieldOperation {
  return { $op: 'arrayRemove', items }
}

export function increment(by: number): FieldOperation {
  return { $op: 'increment', by }
}

export function serverTime(): FieldOperation {
  return { $op: 'serverTime' }
}

export function removeField(): FieldOperation {
  return { $op: 'removeField' }
}

/**
 * What an update changes. In an object a dotted key reaches into a map and leaves its siblings alone; where a key
 * itself holds a dot, give pairs of segments and value. `undefined` values are left out, here and in whole documents.
 */
export type Changes = object | readonly (readonly [segments: readonly string[], value: unknown])[]

/** Collects writes that happen together or not at all. */
export interface Writer {
  /** Fails with `already-exists` when the document is there. */
  create(path: Path, data: object): void
  /** With `merge`, maps are laid over the stored ones at every depth. */
  set(path: Path, data: object, options?: { merge?: boolean }): void
  /** Fails with `not-found` when the document is missing. */
  update(path: Path, changes: Changes): void
  /** Fails with `aborted` where one of the fields that it was made `over` holds another value by now. */
  delete(path: Path, over?: Readonly<Record<string, string>>): void
}

/** Reads, then writes. It is run again when something it read has changed meanwhile, so it must do nothing else. */
export interface Transaction extends Writer {
  /** Fails with `not-found` when the document is missing. */
  read<T>(path: Path): Promise<Stored<T>>
  find<T>(path: Path): Promise<Stored<T> | null>
}
