// Reads the texts of the terms by the words in them. What to look for, how much of it and what comes first is each
// search's own affair.
import type { Constraint } from '@/core/database/documents'
import { termsPostingsPath, termsProductPath } from '@/core/database/paths'
import type { FragmentOwu, KotwicaOwu } from '@/core/records/terms'
import { type Database, documentIdIn, limitTo, readList, where } from '@/platform/database'

export interface Fragment extends FragmentOwu {
  chunkId: string
}

/** The chunks that hold the word. */
export async function idFragmentowZeSlowem(
  db: Database,
  productId: string,
  word: string,
  limit: number,
): Promise<string[]> {
  return (await readList(db, termsPostingsPath(productId, word), [limitTo(limit)])).map(({ id }) => id)
}

/** The chunks that hold any of the words, in the order of the words, each once. */
export async function idFragmentowZeSlowami(
  db: Database,
  productId: string,
  words: readonly string[],
  perWord: number,
): Promise<string[]> {
  const ids = await Promise.all(words.map((word) => idFragmentowZeSlowem(db, productId, word, perWord)))
  return [...new Set(ids.flat())]
}

export async function wczytajFragmenty(db: Database, productId: string, ids: readonly string[]): Promise<Fragment[]> {
  return ids.length === 0 ? [] : readFragments(db, productId, [documentIdIn(ids)])
}

/** Chunks of one sort, whatever words they hold. */
export function fragmentyZKotwica(
  db: Database,
  productId: string,
  anchor: KotwicaOwu,
  limit: number,
): Promise<Fragment[]> {
  return readFragments(db, productId, [where('anchors', 'array-contains', anchor), limitTo(limit)])
}

async function readFragments(db: Database, productId: string, asked: Constraint[]): Promise<Fragment[]> {
  const chunks = await readList<FragmentOwu>(db, termsProductPath(productId, 'chunks'), asked)
  return chunks.map(({ id, ...chunk }) => ({ ...chunk, chunkId: id }))
}
