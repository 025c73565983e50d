// A write as it travels and waits, and what it does to a document.
import {
  DatabaseError,
  ServerTime,
  type Changes,
  type Data,
  type FieldOperation,
  type Path,
  type Writer,
} from './documents'
import { invalidArgument, isMap, ownField, storableFieldName, storableText, toStorable } from './storedValues'
import { WriteSeries } from './WriteSeries'

/**
 * The path stays a list of segments, since a joined one could not tell a dot inside a name from a
 * separator.
 */
type FieldChange = [segments: string[], value: unknown]

/**
 * Operations such as increments stay unresolved in `data` and `fields`. Only `applyWrite` turns
 * them into values, so one write can be applied to different states of a document.
 */
export type Write =
  | { kind: 'create' | 'set' | 'merge'; path: Path; data: Data }
  | { kind: 'update'; path: Path; fields: FieldChange[] }
  | { kind: 'delete'; path: Path; over?: Readonly<Record<string, string>> }

const longestPath = 700
/**
 * Holds for the path of a document and, separately, for the path of a field inside it.
 */
const mostSegments = 16

/** Throws `invalid-argument` unless the value is the path of such a thing. */
export function checkPath(path: unknown, kind: 'document' | 'collection'): Path {
  // Collections and ids alternate, so `['notes']` is a collection and `['notes', 'a']` a document.
  // The array test must come first, as the later ones rely on it.
  const isPath =
    Array.isArray(path) &&
    path.length > 0 &&
    path.length <= mostSegments &&
    path.length % 2 === (kind === 'document' ? 0 : 1) &&
    path.every(isSegment) &&
    path.join('/').length <= longestPath
  if (!isPath) throw invalidArgument(`Not the path of a ${kind}`)
  return path as Path
}

/**
 * Unlike a text value, a segment with unstorable characters is refused, not repaired: a replaced
 * character would make it the path of another document.
 */
function isSegment(segment: unknown): boolean {
  return typeof segment === 'string' && segment !== '' && storableText(segment) === segment
}

/** A `Writer` that only takes notes: checked copies of what it is given. Its methods throw `invalid-argument`. */
export function collectWrites(): Writer & { writes: Write[] } {
  const writes: Write[] = []
  // Path and data are both checked before `push` runs, so a call that throws adds nothing to the
  // notes.
  const whole = (kind: 'create' | 'set' | 'merge', path: Path, data: object) => {
    writes.push({ kind, path: checkPath(path, 'document'), data: storableDocument(data) })
  }
  return {
    writes,
    create: (path, data) => whole('create', path, data),
    set: (path, data, options) => whole(options?.merge ? 'merge' : 'set', path, data),
    update(path, changes) {
      writes.push({ kind: 'update', path: checkPath(path, 'document'), fields: fieldChanges(changes) })
    },
    delete(path, over) {
      writes.push({ kind: 'delete', path: checkPath(path, 'document'), ...(over && { over }) })
    },
  }
}

/**
 * `toStorable` also accepts texts, lists and times, which `isMap` rules out here. A bare operation
 * such as `serverTime()` is a map too, hence the second test.
 */
function storableDocument(data: unknown): Data {
  const stored = toStorable(data)
  if (!isMap(stored) || isOperation(stored)) throw invalidArgument('A document is a map')
  return stored
}

/**
 * Takes an object with dotted keys or a list of pairs: `{ 'map.inner.new': 2 }` becomes `[['map',
 * 'inner', 'new'], 2]`. The pair form is the way to name a field that has a dot in it.
 */
function fieldChanges(changes: Changes): FieldChange[] {
  const pairs: unknown[] = Array.isArray(changes)
    ? changes
    : Object.entries(changes).map(([dotted, value]) => [dotted.split('.'), value])
  return pairs.flatMap((pair): FieldChange[] => {
    const [segments, value] = Array.isArray(pair) ? (pair as unknown[]) : []
    if (!Array.isArray(segments) || segments.length === 0 || segments.length > mostSegments) {
      throw invalidArgument('Not the path of a field')
    }
    // The depth starts at the length of the path, so a value reached by a long path has no more
    // room for nesting than the same value written out in maps.
    return value === undefined ? [] : [[segments.map(storableFieldName), toStorable(value, segments.length)]]
  })
}

/**
 * The document after a write; null when it is deleted. `before` is left alone, and what did not change is shared with
 * it. `now` becomes the value of `serverTime()`. Throws `not-found` and `already-exists`. Writes that share a `series`
 * must follow each other, with nobody looking at the document in between.
 */
export function applyWrite(
  before: Data | null,
  write: Write,
  now: number | null,
  series = new WriteSeries(),
): Data | null {
  // Comes before any look at `before`, so deleting a missing document is no error.
  if (write.kind === 'delete') return null
  const draft = { now, series }
  if (write.kind === 'update') {
    if (!before) throw new DatabaseError('not-found')
    // Each change works on the result of the one before, so their order counts when two paths
    // overlap.
    return write.fields.reduce((data, [segments, value]) => withField(data, segments, value, draft), before)
  }
  if (write.kind === 'create' && before) throw new DatabaseError('already-exists')
  // With null underneath, create and set still pass through `laidOver`, because operations in the
  // data have to be resolved; they then start from nothing.
  return laidOver(write.kind === 'merge' ? before : null, write.data, draft)
}

/**
 * Handed unchanged through the recursion. With `now` null, `serverTime()` resolves to null.
 */
interface Draft {
  now: number | null
  series: WriteSeries
}

/**
 * Walks down one segment a call and sets the new inner map into its parent on the way back. A
 * stored value that is no map gives way: `n.deep` over `n: 1` yields `{ n: { deep: 1 } }`.
 */
function withField(map: unknown, [name = '', ...deeper]: string[], value: unknown, draft: Draft): Data {
  const own = ownField(map, name)
  const result = draft.series.editable(map)
  // Only an operation gets to see the old value; a plain map gets `undefined` and so replaces what
  // was stored. In the other branch, removing `no.such` stops where `no` is missing, so that no
  // empty map is left behind.
  if (deeper.length === 0) put(result, name, resolved(isOperation(value) ? own : undefined, value, draft))
  else if (isMap(own) || ownField(value, '$op') !== 'removeField') result[name] = withField(own, deeper, value, draft)
  return result
}

/**
 * Calls `resolved` for each field, which comes back here for a map inside a map; that is how a
 * merge reaches every depth. Fields that `map` does not name stay as they were.
 */
function laidOver(stored: unknown, map: Data, draft: Draft): Data {
  const result = draft.series.editable(stored)
  for (const [name, value] of Object.entries(map)) put(result, name, resolved(ownField(stored, name), value, draft))
  return result
}

/**
 * `undefined` can only come from `removeField` here, as `toStorable` has dropped it or made it
 * null elsewhere.
 */
function put(map: Data, name: string, value: unknown): void {
  if (value === undefined) delete map[name]
  else map[name] = value
}

function isOperation(value: unknown): value is FieldOperation {
  return isMap(value) && '$op' in value
}

/**
 * A stored value of the wrong type counts as absent: `increment(2)` over a text gives 2, and a
 * union over a number starts from an empty list.
 */
function resolved(stored: unknown, value: unknown, draft: Draft): unknown {
  if (!isOperation(value)) return isMap(value) ? laidOver(stored, value, draft) : value
  const list: unknown[] = Array.isArray(stored) ? stored : []
  switch (value.$op) {
    case 'serverTime':
      return draft.now === null ? null : new ServerTime(draft.now)
    case 'increment':
      return (typeof stored === 'number' ? stored : 0) + value.by
    case 'arrayUnion':
      return draft.series.union(list, value.items)
    case 'arrayRemove':
      return draft.series.without(list, value.items)
    case 'removeField':
      return undefined
  }
}
