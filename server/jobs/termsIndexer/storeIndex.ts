/*
 * Brings a product's stored chunks and search words in line with a new set of pages, writing only
 * the difference. An id holds page, place and a hash of the text, so one found on both sides needs
 * no work.
 */
import type { Pool } from 'pg'
import { termsProductPath } from '@/core/database/paths'
import type { FragmentOwu, StronaPlikuOwu } from '@/core/records/terms'
import type { Documents } from '../../database/contract'
import { addPostings, deletePostings } from '../../database/storage/postings'
import { cutIntoChunks, wordsOfChunk } from './cutIntoChunks'

const batchSize = 200

/** Makes these pages the searchable text of the product, and tells whether it has other words now. */
export async function storeIndex(
  { documents, pool }: { documents: Documents; pool: Pool },
  productId: string,
  pages: readonly StronaPlikuOwu[],
): Promise<boolean> {
  const wanted = cutIntoChunks(pages)
  const stored = await documents.list<FragmentOwu>(termsProductPath(productId, 'chunks'))
  const known = new Set(stored.map(({ id }) => id))
  const fresh = [...wanted].filter(([id]) => !known.has(id))
  const gone = [...known].filter((id) => !wanted.has(id))

  // A chunk that is stored has its words, also when this breaks off half-way.
  for (const [id, { norm = '' }] of fresh) await addPostings(pool, productId, id, wordsOfChunk(norm))
  const changes = [...fresh, ...gone.map((id) => [id, null] as const)]
  // 450 changes go out as batches of 200, 200 and 50. Each stands by itself, and a repeated run
  // compares the ids anew.
  for (let start = 0; start < changes.length; start += batchSize) {
    await documents.batch((batch) => {
      for (const [id, chunk] of changes.slice(start, start + batchSize)) {
        if (chunk) batch.set(termsProductPath(productId, 'chunks', id), chunk)
        else batch.delete(termsProductPath(productId, 'chunks', id))
      }
    })
  }
  await deletePostings(pool, productId, gone)
  return wordsIn([...wanted.values()]) !== wordsIn(stored)
}

/**
 * Sorted, so a chunk that only moved to another page has new ids but no new words. Repeats count:
 * a word that stands there once more makes a difference.
 */
function wordsIn(chunks: readonly FragmentOwu[]): string {
  const words = chunks.flatMap(({ norm = '' }) => norm.split(' '))
  return words.sort().join(' ')
}
