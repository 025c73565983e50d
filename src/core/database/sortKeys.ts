// SQL, server and browser never compare values, only these keys, byte by byte. So they cannot disagree.
import { documentId, type Data } from './documents'
import { isTime, ownField, storableText } from './storedValues'

/** A list has the keys of its items. */
export type Key = string | string[]
export type Keys = Record<string, Key>

/** An index entry has room for about 2,700 bytes and holds up to three keys. */
const longestText = 200
/** Sorts after the bracket with which the text of a list begins. */
const mapKey = '{'
const numberBytes = new DataView(new ArrayBuffer(8))

/** Text that sorts like the value. Its first character tells the type: null, boolean, number, time, text. */
export function sortKey(value: unknown): string {
  if (value === null) return '0'
  if (typeof value === 'boolean') return value ? '1t' : '1f'
  if (typeof value === 'number') return `2${numberKey(value)}`
  if (typeof value === 'string') return `4${shortened(storableText(value))}`
  return isTime(value) ? `3${numberKey(value.$time)}` : mapKey
}

/** Ids are compared whole. */
export function idKey(id: string): string {
  return `4${id}`
}

/** The key of a field, dotted for a nested one; undefined when the document lacks it. */
export function keyAt(data: object, field: string, id: string): Key | undefined {
  if (field === documentId) return idKey(id)
  const value = field.includes('.') ? field.split('.').reduce<unknown>(ownField, data) : ownField(data, field)
  if (value === undefined) return undefined
  return Array.isArray(value) ? value.map(sortKey) : sortKey(value)
}

export function keysOf(data: Data, fields: readonly string[]): Keys {
  const keys: Keys = {}
  for (const field of fields) {
    const key = field === documentId ? undefined : keyAt(data, field, '')
    if (key !== undefined) keys[field] = key
  }
  return keys
}

/** Compares like PostgreSQL's "C" collation (bytes of UTF-8), which differs from `<` for emoji. */
export function compareKeys(a: string, b: string): number {
  const length = Math.min(a.length, b.length)
  for (let n = 0; n < length; n++) {
    const x = a.charCodeAt(n)
    const y = b.charCodeAt(n)
    if (x !== y) return byteOrder(x) - byteOrder(y)
  }
  return a.length - b.length
}

function byteOrder(unit: number): number {
  if (unit >= 0xe000) return unit - 0x800
  return unit >= 0xd800 ? unit + 0x2000 : unit
}

function numberKey(value: number): string {
  numberBytes.setFloat64(0, value === 0 ? 0 : value)
  const high = numberBytes.getUint32(0)
  const low = numberBytes.getUint32(4)
  return value < 0 ? hex(~high) + hex(~low) : hex(high ^ 0x8000_0000) + hex(low)
}

function shortened(text: string): string {
  if (text.length <= longestText) return text
  let first = 0x811c_9dc5
  let second = text.length
  for (let n = 0; n < text.length; n++) {
    first = Math.imul(first ^ text.charCodeAt(n), 0x0100_0193)
    second = Math.imul(second ^ (second >>> 15) ^ text.charCodeAt(n), 0x5bd1_e995)
  }
  return storableText(text.slice(0, longestText)) + hex(first) + hex(second)
}

function hex(word: number): string {
  return (word >>> 0).toString(16).padStart(8, '0')
}
