/*
 * Compares the key lists recorded in `document_layouts` with the current layouts and recomputes
 * the stored keys of those that differ. A layout is recorded only after its rows are done, so an
 * interrupted rebuild is repeated the next time. Indexes come last, when the keys they cover are
 * in place.
 */
import { keysOf } from '@/core/database/sortKeys'
import { addressColumns, type Address } from './address'
import { digest } from './digest'
import { keySql, listKeySql } from './filterSql'
import type { Layout, Layouts } from './Layouts'
import type { Sql } from './sql'
import { parseData } from './StoredDocument'

const indexPrefix = 'documents_keys_'
const rowsAtOnce = 500

/** Brings stored keys and indexes into line with the layouts. Does nothing when they already are. */
export async function applyLayouts(sql: Sql, layouts: Layouts): Promise<void> {
  const stored = await sql<{ pattern: string; keys: string }>('select pattern, keys from document_layouts')
  for (const layout of layouts.all) {
    const keys = JSON.stringify(layout.keys)
    if (stored.some((row) => row.pattern === layout.pattern && row.keys === keys)) continue
    await rebuildKeys(sql, layout, layouts)
    await sql('insert into document_layouts values ($1, $2) on conflict (pattern) do update set keys = $2', [
      layout.pattern,
      keys,
    ])
  }
  await sql('delete from document_layouts where pattern <> all($1)', [layouts.all.map((layout) => layout.pattern)])
  await applyIndexes(sql, layouts.all.flatMap(indexesOf))
}

async function rebuildKeys(sql: Sql, layout: Layout, layouts: Layouts): Promise<void> {
  let last: Address | undefined = { collection: '', id: '' }
  while (last) {
    const rows: (Address & { version: string; data: string })[] = await sql(
      `select collection, id, version, data from documents where ${layout.scopeSql} and (collection, id) > ($1, $2)
       order by collection, id limit ${rowsAtOnce}`,
      [last.collection, last.id],
    )
    // Asks for the keys by collection instead of taking `layout.keys`, since a collection within a
    // pattern may have a layout of its own, which goes first.
    const keys = rows.map((row) => JSON.stringify(keysOf(parseData(row.data), layouts.keysOf(row.collection))))
    // A row whose version has moved on since it was read is left alone, or it would get keys from
    // old data.
    await sql(
      `update documents d set keys = n.keys::jsonb
       from unnest($1::text[], $2::text[], $3::bigint[], $4::text[]) as n(collection, id, version, keys)
       where d.collection = n.collection and d.id = n.id and d.version = n.version`,
      [...addressColumns(rows), rows.map((row) => row.version), keys],
    )
    // Undefined after a batch that is not full, which ends the loop: 1200 rows take batches of
    // 500, 500 and 200.
    last = rows[rowsAtOnce - 1]
  }
}

function indexesOf({ indexes, listIndexes, expression, scopeSql }: Layout): string[] {
  const leading = expression ? ['collection'] : []
  return [
    ...indexes.map((fields) => `(${[...leading, ...fields.map(keySql)].join(', ')}) where ${scopeSql}`),
    ...listIndexes.map((field) => `using gin (${listKeySql(field)} jsonb_path_ops) where ${scopeSql}`),
  ]
}

async function applyIndexes(sql: Sql, definitions: string[]): Promise<void> {
  const missing = new Map(definitions.map((definition) => [indexPrefix + digest(definition), definition]))
  const existing = await sql<{ name: string }>(
    `select indexname as name from pg_indexes where schemaname = current_schema() and starts_with(indexname, $1)`,
    [indexPrefix],
  )
  // `delete` is true for an index that is still wanted, and strikes it off. What stays in
  // `missing` has yet to be created. A changed definition has another digest, so its old index is
  // dropped here.
  for (const { name } of existing) if (!missing.delete(name)) await sql(`drop index ${name}`)
  for (const [name, definition] of missing) await sql(`create index ${name} on documents ${definition}`)
}
