import { type Condition, type Constraint, limitTo, type Path, type Stored } from '@/core/database/documents'
import type { Reader } from './contract'

/** The first `most` of a list, and whatever behind them is still open: that must not drop out of sight. */
export async function latestAndOpen<T>(
  documents: Reader,
  collection: Path,
  newestFirst: readonly Constraint[],
  isOpen: Condition,
  most: number,
): Promise<Stored<T>[]> {
  const [latest, open] = await Promise.all([
    documents.list<T>(collection, [...newestFirst, limitTo(most)]),
    documents.list<T>(collection, [...newestFirst, isOpen]),
  ])
  const listed = new Set(latest.map(({ id }) => id))
  return [...latest, ...open.filter(({ id }) => !listed.has(id))]
}
