import { filterSql, keySql } from '../storage/filterSql'
import type { Sql } from '../storage/sql'
import type { StoredDocument } from '../storage/StoredDocument'
import type { Selection } from './Selection'

export function whereSql({ scopeSql, filter }: Selection, values: unknown[]): string {
  return `${scopeSql} and ${filterSql(filter, values)}`
}

export function orderSql({ order }: Selection): string {
  const direction = order?.direction === 'desc' ? 'desc' : 'asc'
  return `order by ${order ? `${keySql(order.orderBy)} ${direction}, ` : ''}id ${direction}`
}

/** The columns of a `StoredDocument`. Parsing keys is a good part of a long read, so they come only where needed. */
export function columnsSql({ trim, required }: Selection, data = 'data'): string {
  const keys = trim || required !== true ? 'keys' : `'{}'::jsonb as keys`
  return `id, version::float8 as version, ${keys}, ${data} as data, marks`
}

/** In the query's order. */
export function selectDocuments(sql: Sql, selection: Selection, columns = columnsSql(selection)) {
  const values: unknown[] = [selection.limit ?? null]
  return sql<StoredDocument>(
    `select ${columns} from documents where ${whereSql(selection, values)} ${orderSql(selection)} limit $1`,
    values,
  )
}

export async function countDocuments(sql: Sql, selection: Selection): Promise<number> {
  const values: unknown[] = [selection.limit ?? null]
  const [{ count }] = await sql<{ count: number }>(
    `select count(*)::int from (select from documents where ${whereSql(selection, values)} limit $1) counted`,
    values,
  )
  return count
}

/** Of up to `most`, else of all, in no order. PostgreSQL knows the length of a long text without reading it. */
export async function measureDocuments(sql: Sql, selection: Selection, most: number | null = null) {
  const values: unknown[] = [most]
  const [size] = await sql<{ count: number; bytes: number }>(
    `select count(*)::int, coalesce(sum(octet_length(data)), 0)::float8 as bytes
     from (select data from documents where ${whereSql(selection, values)} limit $1) measured`,
    values,
  )
  return size
}
