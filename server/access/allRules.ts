/*
 * Gathers the collections' rules from the modules of the rules folder and finds them by path.
 * Every export of those modules is taken for a set of rules, so a helper exported there would land
 * in the list too. The layouts and both lookups are drawn from that one list.
 */
import type { Path } from '@/core/database/documents'
import type { CollectionLayout } from '../database/contract'
import { anyId, finderOf } from '../database/matchesPattern'
import type { CollectionRules } from './rulesFor'

const files = import.meta.glob<Record<string, CollectionRules>>(['./rules/*.ts', '!**/*.test.ts'], { eager: true })

export const allRules = Object.values(files).flatMap((file) => Object.values(file))

export const collectionLayouts: CollectionLayout[] = allRules.map(
  ({ collection, keys = [], indexes, listIndexes, isReadInBulk }) => ({
    collection,
    keys,
    indexes,
    listIndexes,
    isReadInBulk,
  }),
)

const rulesFound = finderOf(allRules)

export function rulesOf(collection: Path): CollectionRules | undefined {
  return rulesFound(collection)[0]
}

/** The rules of the sub-collections that each of its records may have. */
export function rulesUnder({ collection }: CollectionRules): CollectionRules[] {
  // The closing slash keeps out the collection itself; another slash in the rest marks a deeper
  // level, which is left out.
  const beginning = `${collection}/${anyId}/`
  return allRules.filter(
    (rules) => rules.collection.startsWith(beginning) && !rules.collection.slice(beginning.length).includes('/'),
  )
}
