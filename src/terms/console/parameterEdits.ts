import type { ParametryOwu } from '@/core/records/terms'

export type Dane = Record<string, unknown>
/** From `dane` down to one entry of a list. */
export type EntryPath = readonly (string | number)[]

export const isDane = (value: unknown): value is Dane =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

export const rowsIn = (value: unknown): Dane[] => (Array.isArray(value) ? value.filter(isDane) : [])

export function isFormat2(parameters: Partial<ParametryOwu> | null): boolean {
  return parameters?.formatWersja === 2
}

/** A field that loses its last value is one about which the terms say nothing. */
export function withoutEntry(dane: Dane, path: EntryPath): Dane {
  const copy = structuredClone(dane)
  const parents = path
    .slice(0, -1)
    .reduce<unknown[]>((chain, key) => [...chain, (chain[chain.length - 1] as Dane | undefined)?.[key]], [copy])
  const list = parents.at(-1)
  if (!Array.isArray(list)) return copy
  list.splice(Number(path.at(-1)), 1)
  const field = parents.at(-2)
  if (path.at(-2) === 'wpisy' && list.length === 0 && isDane(field)) field.brak = true
  return copy
}
