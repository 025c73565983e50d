import { escapeLiteral } from 'pg'
import { documentId } from '@/core/database/documents'
import type { FieldFilter, Filter } from '@/core/database/filters'
import { idKey } from '@/core/database/sortKeys'

/** Spelled as in the indexes. Field names come from the layouts, never from a caller. */
export function keySql(field: string): string {
  return field === documentId ? 'id' : `((keys->>${escapeLiteral(field)}) collate "C")`
}

export function listKeySql(field: string): string {
  return `(keys->${escapeLiteral(field)})`
}

/** The filter as a test on the columns `id` and `keys`. Its values are added to `values`. */
export function filterSql(filter: Filter, values: unknown[]): string {
  if (typeof filter === 'boolean') return String(filter)
  const parameter = (value: unknown) => `$${values.push(value)}`
  if ('field' in filter) return filter.field === documentId ? idSql(filter, parameter) : fieldSql(filter, parameter)
  if (filter.op === 'not') return `((${filterSql(filter.part, values)}) is not true)`
  return `(${filter.parts.map((part) => filterSql(part, values)).join(` ${filter.op} `)})`
}

type Parameter = (value: unknown) => string

function fieldSql(filter: FieldFilter, parameter: Parameter): string {
  const column = keySql(filter.field)
  if (filter.op === 'exists') return `${column} is not null`
  if (filter.op === 'in') return oneOfSql(column, filter.keys, parameter)
  if (filter.op === 'array-contains') return `${listKeySql(filter.field)} @> ${parameter(JSON.stringify([filter.key]))}`

  // A comparison ends where the keys of its type do.
  const type = Number(filter.key[0])
  const edge = filter.op.startsWith('<') ? `>= '${type}'` : `< '${type + 1}'`
  return `(${column} ${filter.op} ${parameter(filter.key)} and ${column} ${edge})`
}

function idSql(filter: FieldFilter, parameter: Parameter): string {
  const textType = idKey('')
  const idsOf = (keys: string[]) => keys.filter((key) => key.startsWith(textType)).map((key) => key.slice(1))
  if (filter.op === 'exists') return 'true'
  if (filter.op === 'in') return oneOfSql('id', idsOf(filter.keys), parameter)
  const [id] = idsOf([filter.key])
  return filter.op === 'array-contains' || id === undefined ? 'false' : `id ${filter.op} ${parameter(id)}`
}

/** Only a plain equality lets the rest of a compound index give the order. */
function oneOfSql(column: string, keys: string[], parameter: Parameter): string {
  return keys.length === 1 ? `${column} = ${parameter(keys[0])}` : `${column} = any(${parameter(keys)})`
}
