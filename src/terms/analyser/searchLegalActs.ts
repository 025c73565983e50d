// Finds the articles of legal acts that a question is about.
import type { Stored } from '@/core/database/documents'
import { legalActPath, legalPostingsPath } from '@/core/database/paths'
import type { AktPrawny, ArtykulAktu } from '@/core/records/terms'
import { type Database, documentIdIn, limitTo, readList } from '@/platform/database'
import { legalSearchTerms } from './questionWords'
import { joinBlocks, skipFailure } from './searchTerms'

export interface LegalArticleHit extends Omit<ArtykulAktu, 'norm'> {
  actId: string
  chunkId: string
  _score: number
}

const articlesPerWord = 30
const mostOfAct = 60
const mostHits = 20
const longestContext = 30_000

export async function searchLegalActs(
  db: Database,
  actIds: readonly string[],
  question: string,
): Promise<LegalArticleHit[]> {
  const words = legalSearchTerms(question)
  const hits = await Promise.all(actIds.map((actId) => searchAct(db, actId, words)))
  return hits
    .flat()
    .sort((a, b) => b._score - a._score)
    .slice(0, mostHits)
}

async function searchAct(db: Database, actId: string, words: readonly string[]): Promise<LegalArticleHit[]> {
  const postings = await Promise.all(
    words.map((word) => readList(db, legalPostingsPath(actId, word), [limitTo(articlesPerWord)]).catch(skipFailure)),
  )
  const ids = [...new Set(postings.flat().map(({ id }) => id))].slice(0, mostOfAct)
  if (ids.length === 0) return []
  const articles = await readList<ArtykulAktu>(db, legalActPath(actId, 'chunks'), [documentIdIn(ids)]).catch(
    skipFailure,
  )
  return articles.map(({ id, articleLabel, text, norm }) => ({
    actId,
    chunkId: id,
    articleLabel,
    text,
    _score: words.filter((word) => norm.includes(word)).length,
  }))
}

export function buildLegalContext(hits: readonly LegalArticleHit[], acts: readonly Stored<AktPrawny>[]): string {
  const nameOf = (actId: string) => acts.find(({ id }) => id === actId)?.name || actId
  const blocks = hits.map(({ actId, articleLabel, text }) => `USTAWA: ${nameOf(actId)}\n${articleLabel}\n${text}\n\n`)
  return joinBlocks(blocks, longestContext)
}
