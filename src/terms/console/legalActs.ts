// What the super administrator does with legal acts. Each step is told to `log`.
import { type Path, serverTime } from '@/core/database/documents'
import { normalizujTekstOwu } from '@/core/texts/foldText'
import { dataPath, legalActPath, legalActsCollection, legalPostingsPath } from '@/core/database/paths'
import { extractKeywords } from '@/core/terms/termsWords'
import { addDocument, type Database, runBatch, updateDocument } from '@/platform/database'
import { splitIntoArticles } from './legalText'
import type { Log } from './libraryProducts'

const longestShortCode = 20
const writesPerBatch = 400

/** Does nothing without a name. */
export async function dodajAktPrawny(
  db: Database,
  act: { name: string; shortCode: string; sourceUrl: string },
  log: Log,
): Promise<void> {
  const name = act.name.trim()
  if (!name) return
  await addDocument(db, dataPath(legalActsCollection), {
    name,
    shortCode: act.shortCode.trim() || name.slice(0, longestShortCode).toUpperCase(),
    sourceUrl: act.sourceUrl.trim() || null,
    articleCount: 0,
    createdAt: serverTime(),
  })
  log(`DODANO AKT PRAWNY: ${name}`)
}

interface IngestedText {
  actId: string
  text: string
  validAsOf: string
  email: string | null
}

/** Cuts the text into articles and makes them searchable. False when it holds none. */
export async function zaindeksujAktPrawny(
  db: Database,
  { actId, text, validAsOf, email }: IngestedText,
  log: Log,
): Promise<boolean> {
  const articles = splitIntoArticles(text)
  if (articles.length === 0) {
    log('BŁĄD: nie znaleziono żadnego "Art. N." w wklejonym tekście.')
    return false
  }
  log(`Znaleziono ${articles.length} artykułów. Zapisuję fragmenty...`)
  const writes = articles.flatMap(({ chunkId, articleLabel, text: article }): [Path, object][] => [
    [legalActPath(actId, 'chunks', chunkId), { articleLabel, text: article, norm: normalizujTekstOwu(article) }],
    ...extractKeywords(article).map((word): [Path, object] => [
      [...legalPostingsPath(actId, word), chunkId],
      { chunkId },
    ]),
  ])
  for (let start = 0; start < writes.length; start += writesPerBatch) {
    await runBatch(db, (batch) => {
      for (const [path, record] of writes.slice(start, start + writesPerBatch)) batch.set(path, record)
    })
  }
  await updateDocument(db, legalActPath(actId), {
    validAsOf: validAsOf || null,
    articleCount: articles.length,
    ingestedAt: serverTime(),
    ingestedBy: email,
  })
  log(`SUKCES: zaindeksowano ${articles.length} artykułów.`)
  return true
}
