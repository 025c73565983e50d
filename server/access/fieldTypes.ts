// The words in which a rule says what its records' fields hold. A schema library would list every fault of a value: for
// one write of a few megabytes that takes minutes, in which nobody else is served. These stop at the first.
import type { Data, ServerTime } from '@/core/database/documents'
import { isMap, isTime, ownField } from '@/core/database/storedValues'
import { httpLink } from '@/core/texts/links'
import { longestLine, longestList, longestText } from '@/core/limits/textLimits'

/**
 * Asked about each wrong value; `name` is that of the field that holds it, also through lists. One that is only too long
 * comes with its `size`.
 */
type Forgive = (name: string, wrong: unknown, size?: number) => boolean
type Check = (value: unknown, name: string, forgive: Forgive) => boolean
type Checks = Readonly<Record<string, Check>>

declare const holds: unique symbol

/** Fits a record's field only when both hold exactly the same. */
export type FieldType<T> = Check & { readonly [holds]: (value: T) => T }

/**
 * One entry for every field of the record's type, so that none is forgotten. Where the type demands a value, `optional`
 * may still do without.
 */
export type FieldTypes<T> = string extends keyof T
  ? Checks
  : { readonly [K in keyof T]-?: FieldType<unknown> | FieldType<NonNullable<T[K]> | null> | WhenDemanded<T[K]> }

type WhenDemanded<V> = null extends V ? never : undefined extends V ? never : FieldType<V>

/** For what the words below cannot say, such as `typed<Terms>(anything)`. */
export function typed<T>(check: Check): FieldType<T> {
  return check as FieldType<T>
}

function plain<T>(fits: (value: unknown) => boolean): FieldType<T> {
  return typed((value, name, forgive) => fits(value) || forgive(name, value))
}

export function textUpTo(longest: number): FieldType<string> {
  return typed((value, name, forgive) =>
    typeof value === 'string' ? value.length <= longest || forgive(name, value, value.length) : forgive(name, value),
  )
}
/** What people write at length. */
export const longText = textUpTo(longestText)
/** Names, addresses, numbers, amounts. */
export const text = textUpTo(longestLine)
export const number = plain<number>((value) => typeof value === 'number')
export const flag = plain<boolean>((value) => typeof value === 'boolean')
/** One beyond the calendar would be a time for the database, but no date for the screens. */
export const time = plain<ServerTime>((value) => isTime(value) && !Number.isNaN(new Date(value.$time).getTime()))
export const anything = plain<unknown>(() => true)

/** Empty, or an address that may be shown to strangers. */
export const secureLink = (longest: number) =>
  plain<string>(
    (value) =>
      typeof value === 'string' && value.length <= longest && (value === '' || httpLink(value).startsWith('https:')),
  )

export function oneOf<const V extends string | number | boolean>(...values: V[]): FieldType<V> {
  return plain((value) => values.includes(value as V))
}

export function either<A, B>(one: FieldType<A>, other: FieldType<B>): FieldType<A | B> {
  return typed(
    (value, name, forgive) =>
      one(value, name, never) ||
      other(value, name, never) ||
      // Both are asked, so that the faults of either are known.
      [one(value, name, forgive), other(value, name, forgive)].includes(true),
  )
}

export function listOf<T>(item: FieldType<T>, most = longestList): FieldType<T[]> {
  return typed((value, name, forgive) =>
    Array.isArray(value)
      ? (value.length <= most || forgive(name, value, value.length)) && value.every((one) => item(one, name, forgive))
      : forgive(name, value),
  )
}

export function mapOf<T>(type: FieldType<T>, most = longestList): FieldType<Record<string, T>> {
  return typed((value, name, forgive) => {
    if (!isMap(value)) return forgive(name, value)
    const held = Object.values(value)
    return (held.length <= most || forgive(name, value, held.length)) && held.every((one) => type(one, name, forgive))
  })
}

/** A map with these fields and perhaps others. */
export function record<T>(fields: FieldTypes<T>): FieldType<T> {
  const known = Object.entries<Check>(fields)
  return typed((value, holder, forgive) =>
    isMap(value) ? known.every(([name, type]) => type(value[name], name, forgive)) : forgive(holder, value),
  )
}

type Same<K extends string, T> = { readonly [name in K]: FieldType<T> }

export function all<K extends string, T>(type: FieldType<T>, ...names: K[]): Same<K, T> {
  return Object.fromEntries(names.map((name) => [name, type])) as Same<K, T>
}

export const texts = <K extends string>(...names: K[]) => all(text, ...names)
export const longTexts = <K extends string>(...names: K[]) => all(longText, ...names)
export const numbers = <K extends string>(...names: K[]) => all(number, ...names)
export const flags = <K extends string>(...names: K[]) => all(flag, ...names)

type Optional<F> = { readonly [K in keyof F]: F[K] extends FieldType<infer T> ? FieldType<T | null> : never }

/** These fields may be missing or null. */
export function optional<F extends Checks>(fields: F): Optional<F> {
  const orNothing =
    (type: Check): Check =>
    (value, name, forgive) =>
      value === undefined || value === null || type(value, name, forgive)
  return Object.fromEntries(Object.entries(fields).map(([name, type]) => [name, orNothing(type)])) as Optional<F>
}

const never: Forgive = () => false

/**
 * The field to which a write gives a value of the wrong type. A record stored earlier in another form can still be
 * worked with: what it does not change, moves or copies is no fault of this write. What was too long already may be
 * changed, but not grow.
 */
export function wrongField(
  fields: Checks,
  before: Data | null,
  after: Data,
  changed: readonly string[],
): string | undefined {
  const names = Object.keys(fields)
  const firstWrong = (among: readonly string[], forgive: Forgive) =>
    among.find((name) => !fields[name](ownField(after, name), name, forgive))

  const written = before ? names.filter((name) => changed.includes(name)) : names
  const wrong = firstWrong(written, never)
  if (!before || !wrong) return wrong
  return firstWrong(written, faultsOf(fields, before))
}

/** Forgives what is wrong in this record already. */
function faultsOf(fields: Checks, record: Data): Forgive {
  const wrong = new Set<string>()
  const longest = new Map<string, number>()
  for (const [name, check] of Object.entries(fields)) {
    check(ownField(record, name), name, (holder, value, size) => {
      if (size === undefined) wrong.add(JSON.stringify([holder, value]))
      else longest.set(holder, Math.max(size, longest.get(holder) ?? 0))
      return true
    })
  }
  return (name, value, size) =>
    size === undefined ? wrong.has(JSON.stringify([name, value])) : size <= (longest.get(name) ?? 0)
}
