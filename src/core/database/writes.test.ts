/*
 * Puts each write through both stages: `collectWrites` notes checked copies of what the callback
 * asks for, then `applyWrite` is folded over the notes with one shared `WriteSeries`, so a later
 * write sees what an earlier one made. The tables cover field updates, merge against set, long
 * runs of writes, and input that must be refused while it is being collected.
 */
import { expect, test } from 'vitest'
import {
  arrayRemove,
  arrayUnion,
  increment,
  removeField,
  ServerTime,
  serverTime,
  type Data,
  type Writer,
} from './documents'
import { applyWrite, collectWrites } from './writes'
import { WriteSeries } from './WriteSeries'

const path = ['notes', 'a']
/**
 * A function, so that each call builds fresh objects: a test can change its own copy or compare it
 * with an untouched one.
 */
const stored = () => ({ n: 1, list: [{ a: 1, b: 2 }, 'x'], map: { kept: 1, inner: { old: 1 } } })

/**
 * The clock stands at 5, so `serverTime()` comes out as `new ServerTime(5)`.
 */
function result(write: (batch: Writer) => void, before: Data | null = stored()): Data | null {
  const batch = collectWrites()
  write(batch)
  const series = new WriteSeries()
  return batch.writes.reduce((data, next) => applyWrite(data, next, 5, series), before)
}

// The last column holds just the top-level fields that differ. It is spread over `stored()`, so a
// changed `map` must be written out whole, siblings included.
test.each<[string, object, Data]>([
  ['a dotted key leaves siblings alone', { 'map.inner.new': 2 }, { map: { kept: 1, inner: { old: 1, new: 2 } } }],
  ['a map replaces the stored one', { map: { new: 2 } }, { map: { new: 2 } }],
  ['a segment may hold a dot', [[['map', 'a.mp4'], true]], { map: { ...stored().map, 'a.mp4': true } }],
  ['a path goes through what is no map', { 'n.deep': 1 }, { n: { deep: 1 } }],
  ['increments start from 0', { n: increment(2), m: increment(-1) }, { n: 3, m: -1 }],
  ['a union compares deeply', { list: arrayUnion({ b: 2, a: 1 }, 'y', 'y') }, { list: [{ a: 1, b: 2 }, 'x', 'y'] }],
  ['so does a removal', { list: arrayRemove({ b: 2, a: 1 }) }, { list: ['x'] }],
  ['a removed field makes no maps', { 'map.inner': removeField(), 'no.such': removeField() }, { map: { kept: 1 } }],
  ['times', { a: serverTime(), b: new Date(7) }, { a: new ServerTime(5), b: new ServerTime(7) }],
  ['undefined is left out', { n: undefined, m: { gone: undefined, nan: NaN } }, { m: { nan: null } }],
  ['NUL and half an emoji are replaced', { text: 'a\0😀\ud83d' }, { text: 'a\uFFFD😀\uFFFD' }],
  ['inherited names are plain fields', { 'valueOf.length': increment(1) }, { valueOf: { length: 1 } }],
])('update: %s', (_, changes, changed) => {
  const before = stored()
  // Strict, because a looser comparison would accept a key holding `undefined` where the field
  // should be absent.
  expect(result((batch) => batch.update(path, changes), before)).toStrictEqual({ ...stored(), ...changed })
  expect(before).toEqual(stored())
})

test('a merge lays maps over each other at every depth, a set starts afresh', () => {
  // The stored `n` is 1: a merge adds to it and gives 2, while a set counts from 0 and gives 1.
  const data = { n: increment(1), list: ['y'], map: { inner: { new: 2 } } }
  expect(result((batch) => batch.set(path, data, { merge: true }))).toEqual({
    n: 2,
    list: ['y'],
    map: { kept: 1, inner: { old: 1, new: 2 } },
  })
  expect(result((batch) => batch.set(path, data))).toEqual({ ...data, n: 1 })
})

test('thousands of items and fields are no more work than their length', () => {
  const numbers = Array.from({ length: 15_000 }, (_, n) => n)
  const grown = result((batch) => {
    batch.update(path, { list: arrayUnion(...numbers, ...numbers) })
    // The list has 2 + 15,000 items before this loop and 30,002 after it; taking away the numbers
    // and the two stored items leaves 15,000. Copying the list for each update would mean hundreds
    // of millions of copied items.
    for (const n of numbers) batch.update(path, { list: arrayUnion({ n }), [`map.f${n}`]: n })
    batch.update(path, { list: arrayRemove(...numbers, ...stored().list) })
  }) as ReturnType<typeof stored>
  expect([grown.list.length, grown.list.at(-1), Object.keys(grown.map).length]).toEqual([15_000, { n: 14_999 }, 15_002])
})

/**
 * Fifty maps inside each other, past the 40 levels that `toStorable` allows.
 */
const deep = Array.from({ length: 50 }).reduce<object>((inner) => ({ inner }), {})

// `JSON.parse` is needed for the prototype case: in an object literal, `__proto__` would set the
// prototype instead of making a field.
test.each<[string, (batch: Writer) => void]>([
  ['a collection for a document', (batch) => batch.set(['notes'], {})],
  ['an empty id', (batch) => batch.delete(['notes', ''])],
  ['a list for a document', (batch) => batch.set(path, [])],
  ['the prototype as a field', (batch) => batch.set(path, JSON.parse('{"a":{"__proto__":{"x":1}}}'))],
  ['the prototype in a path', (batch) => batch.update(path, { '__proto__.x': 1 })],
  ['a time built field by field', (batch) => batch.update(path, { 'at.$time': 1 })],
  ['a time that is text', (batch) => batch.set(path, { at: { $time: 'now' } })],
  ['an unknown operation', (batch) => batch.set(path, { n: { $op: 'increment', by: '1' } })],
  ['an operation in a list', (batch) => batch.set(path, { list: [{ at: serverTime() }] })],
  ['endless depth', (batch) => batch.set(path, deep)],
])('refuses %s', (_, write) => {
  expect(() => result(write)).toThrow(expect.objectContaining({ code: 'invalid-argument' }))
})
