// The word index of the insurance terms: millions of entries that hold nothing but their place. They lie in a narrow
// table of their own and are read like any other list, under `owu_index/<product>/tokens/<word>/postings`.
import type { Pool } from 'pg'
import type { Path } from '@/core/database/documents'
import { termsIndexCollection } from '@/core/database/paths'
import { matchesPattern } from '../matchesPattern'
import type { Sql } from './sql'
import type { StoredDocument } from './StoredDocument'

export const postingsSql = `
create table if not exists word_postings (
  product text collate "C" not null,
  word text collate "C" not null,
  chunk text collate "C" not null,
  primary key (product, word, chunk)
);
`

const pattern = `D/${termsIndexCollection}/*/tokens/*/postings`

export function holdsPostings(collection: Path): boolean {
  return matchesPattern(pattern, collection)
}

export async function listPostings(sql: Sql, collection: Path, limit?: number): Promise<StoredDocument[]> {
  const [product, , word] = collection.slice(-4)
  const found = await sql<{ chunk: string }>(
    'select chunk from word_postings where product = $1 and word = $2 order by chunk limit $3',
    [product, word, limit ?? null],
    'list_postings',
  )
  return found.map(({ chunk }) => ({ id: chunk, version: 1, keys: {}, data: '{}', marks: null }))
}

export async function addPostings(pool: Pool, product: string, chunk: string, words: readonly string[]): Promise<void> {
  await pool.query(
    'insert into word_postings select $1, word, $2 from unnest($3::text[]) as w(word) on conflict do nothing',
    [product, chunk, words],
  )
}

export async function deletePostings(pool: Pool, product: string, chunks: readonly string[]): Promise<void> {
  await pool.query('delete from word_postings where product = $1 and chunk = any($2)', [product, chunks])
}
