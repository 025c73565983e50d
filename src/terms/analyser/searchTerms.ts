// Finds the passages of insurers' terms that a question is about.
import type { KotwicaOwu } from '@/core/records/terms'
import type { Database } from '@/platform/database'
import type { ProduktKatalogu } from '../catalogue'
import { type Fragment, fragmentyZKotwica, idFragmentowZeSlowem, wczytajFragmenty } from '../indexReader'
import { buildSearchTerms, detectQuestionIntent, isNumber, type QuestionIntent } from './questionWords'
import { scoreOwuChunk } from './scoreOwuChunk'

/** Lives as long as the screen, so that the next question reads less. */
export type AnalyzerChunkCache = Map<string, Fragment>

export interface TermsLibrary {
  db: Database
  analyzerChunkCache: AnalyzerChunkCache
}

export interface ScoredChunk extends Fragment {
  _score: number
}

const wordsLookedUp = 12
const mostIds = 220
const fewChunks = 10
const chunksPerAnchor = 5
const mostOfProduct = 28
const mostOfSide = 22
const longestDocumentation = 40_000

export function skipFailure(error: unknown): [] {
  console.warn('[OwuAnalyzerView] pominięty błąd:', error)
  return []
}

export async function fetchOwuChunks(
  { db, analyzerChunkCache: cache }: TermsLibrary,
  productId: string,
  ids: readonly string[],
): Promise<Fragment[]> {
  const wanted = [...new Set(ids)].filter(Boolean)
  const keyOf = (id: string) => `${productId}::${id}`
  try {
    const missing = wanted.filter((id) => !cache.has(keyOf(id)))
    for (const chunk of await wczytajFragmenty(db, productId, missing)) cache.set(keyOf(chunk.chunkId), chunk)
  } catch (error) {
    console.error('Błąd pobierania danych KELVO', error)
  }
  return wanted.flatMap((id) => cache.get(keyOf(id)) ?? [])
}

/** The best passages of one product first. */
export async function searchProductChunks(
  library: TermsLibrary,
  productId: string,
  question: string,
): Promise<ScoredChunk[]> {
  const { db } = library
  const words = buildSearchTerms(question)
  const asked = detectQuestionIntent(question)
  const lookedUp = words.filter((word) => word.length >= 3 || isNumber(word)).slice(0, wordsLookedUp)
  const perWord = asked.table || asked.suicide || asked.waiting ? 70 : 45
  const postings = await Promise.all(
    lookedUp.map((word) => idFragmentowZeSlowem(db, productId, word, perWord).catch(skipFailure)),
  )
  const chunks = await fetchOwuChunks(library, productId, mostNamed(postings.flat()).slice(0, mostIds))

  if (asked.catalog) {
    const known = new Set(chunks.map(({ chunkId }) => chunkId))
    for (const more of await Promise.all(
      catalogueAnchors.map(([anchor, limit]) => fragmentyZKotwica(db, productId, anchor, limit).catch(skipFailure)),
    )) {
      chunks.push(...more.filter(({ chunkId }) => !known.has(chunkId)))
      for (const { chunkId } of more) known.add(chunkId)
    }
  }
  if (chunks.length < fewChunks) {
    const anchors = anchorsFor(asked)
    const more = anchors.map((anchor) => fragmentyZKotwica(db, productId, anchor, chunksPerAnchor))
    chunks.push(...(await Promise.all(more)).flat())
  }
  return chunks
    .map((chunk) => ({ ...chunk, _score: scoreOwuChunk(chunk, words, question) }))
    .sort((a, b) => b._score - a._score)
    .slice(0, mostOfProduct)
}

/** An id stands there once for each word that led to it. Those with the most words come first. */
function mostNamed(ids: readonly string[]): string[] {
  const times = new Map<string, number>()
  for (const id of ids) times.set(id, (times.get(id) ?? 0) + 1)
  return ids.toSorted((a, b) => times.get(b)! - times.get(a)!)
}

const catalogueAnchors: readonly (readonly [KotwicaOwu, number])[] = [
  ['critical_illness', 25],
  ['definitions', 15],
  ['benefits', 10],
]

function anchorsFor({ table, suicide, waiting, cancer }: QuestionIntent): KotwicaOwu[] {
  const anchors: KotwicaOwu[] = ['definitions', 'exclusions']
  if (table) anchors.push('table')
  if (suicide || waiting) anchors.push('waiting_period')
  if (cancer) anchors.push('critical_illness')
  return anchors
}

/** Joins blocks until the next one would make the text too long. */
export function joinBlocks(blocks: readonly string[], longest: number): string {
  let text = ''
  for (const block of blocks) {
    if (text.length + block.length > longest) break
    text += block
  }
  return text.trim()
}

/** The best passages of all these products as one text. */
export async function documentationOf(
  library: TermsLibrary,
  products: readonly ProduktKatalogu[],
  question: string,
): Promise<string> {
  const found = await Promise.all(
    products.map(async ({ id, name, symbol }) => {
      const chunks = await searchProductChunks(library, id, question)
      return chunks.map((chunk) => ({ ...chunk, title: `${name} (${symbol || 'OWU'})` }))
    }),
  )
  const best = found
    .flat()
    .sort((a, b) => b._score - a._score)
    .slice(0, mostOfSide)
  return joinBlocks(
    best.map(({ title, text }) => `DOKUMENT: ${title}\nTREŚĆ:\n${text}\n\n`),
    longestDocumentation,
  )
}
