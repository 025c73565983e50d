// The words in which a rule says what its records' fields hold.
import { z } from 'zod'
import type { Data, ServerTime } from '@/core/database/documents'
import { isTime, ownField } from '@/core/database/storedValues'

declare const holds: unique symbol

/** Fits a record's field only when both hold exactly the same. */
export type FieldType<T> = z.ZodType & { readonly [holds]: (value: T) => T }

/**
 * One entry for every field of the record's type, so that none is forgotten. Where the type demands a value, `optional`
 * may still do without.
 */
export type FieldTypes<T> = string extends keyof T
  ? Readonly<Record<string, z.ZodType>>
  : { readonly [K in keyof T]-?: FieldType<unknown> | FieldType<NonNullable<T[K]> | null> | WhenDemanded<T[K]> }

type WhenDemanded<V> = null extends V ? never : undefined extends V ? never : FieldType<V>

/** For a schema of one's own. */
export function typed<T>(schema: z.ZodType): FieldType<T> {
  return schema as FieldType<T>
}

export const text = typed<string>(z.string())
export const number = typed<number>(z.number())
export const flag = typed<boolean>(z.boolean())
export const time = typed<ServerTime>(z.custom(isTime))
export const anything = typed<unknown>(z.unknown())

export function oneOf<const V extends string | number | boolean>(...values: V[]): FieldType<V> {
  return typed(z.literal(values))
}

export function either<A, B>(one: FieldType<A>, other: FieldType<B>): FieldType<A | B> {
  return typed(z.union([one, other]))
}

export function listOf<T>(item: FieldType<T>): FieldType<T[]> {
  return typed(z.array(item))
}

export function mapOf<T>(value: FieldType<T>): FieldType<Record<string, T>> {
  return typed(z.record(z.string(), value))
}

/** A map with these fields and perhaps others. */
export function record<T>(fields: FieldTypes<T>): FieldType<T> {
  return typed(z.looseObject(fields))
}

type Same<K extends string, T> = { readonly [name in K]: FieldType<T> }

export function all<K extends string, T>(type: FieldType<T>, ...names: K[]): Same<K, T> {
  return Object.fromEntries(names.map((name) => [name, type])) as Same<K, T>
}

export const texts = <K extends string>(...names: K[]) => all(text, ...names)
export const numbers = <K extends string>(...names: K[]) => all(number, ...names)
export const flags = <K extends string>(...names: K[]) => all(flag, ...names)

type Optional<F> = { readonly [K in keyof F]: F[K] extends FieldType<infer T> ? FieldType<T | null> : never }

/** These fields may be missing or null. */
export function optional<F extends Readonly<Record<string, z.ZodType>>>(fields: F): Optional<F> {
  const entries = Object.entries(fields).map(([name, type]) => [name, type.nullish()])
  return Object.fromEntries(entries) as Optional<F>
}

/**
 * The field to which a write gives a value of the wrong type. A record stored earlier in another form can still be
 * worked with: what it does not change, moves or copies is no fault of this write.
 */
export function wrongField(
  fields: Readonly<Record<string, z.ZodType>>,
  before: Data | null,
  after: Data,
  changed: readonly string[],
): string | undefined {
  const names = Object.keys(fields)
  const written = before ? names.filter((name) => changed.includes(name)) : names
  const wrong = written.filter((name) => !fields[name].safeParse(ownField(after, name)).success)
  if (!before || wrong.length === 0) return wrong[0]

  const known = new Set(names.flatMap((name) => faultsIn(fields, before, name)))
  return wrong.find((name) => faultsIn(fields, after, name).some((fault) => !known.has(fault)))
}

/** Each wrong value with the name of what holds it, wherever that stands. */
function faultsIn(fields: Readonly<Record<string, z.ZodType>>, data: Data, name: string): string[] {
  const value = ownField(data, name)
  const issues = fields[name].safeParse(value).error?.issues ?? []
  return issues.map(({ path }) => {
    const wrong = path.reduce<unknown>((inner, step) => (inner as Data | undefined)?.[step as string], value)
    return JSON.stringify([path.findLast((step) => typeof step === 'string') ?? name, wrong])
  })
}
