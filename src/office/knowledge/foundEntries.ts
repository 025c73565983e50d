import { searched, searchTest } from '@/ui/nameSearch'
import type { KnowledgeEntry } from '@/core/records/office'

export const anyCategory = 'all'

/** The answers most often given come first. */
export function foundEntries<Entry extends KnowledgeEntry>(
  entries: readonly Entry[],
  search: string,
  category: string,
): Entry[] {
  const isFound = searchTest(search)
  return entries
    .filter((entry) => category === anyCategory || entry.category === category)
    .filter(({ question, answer, context, tags }) => isFound(searched([question, answer, context, ...tags])))
    .toSorted((a, b) => (b.uses || 0) - (a.uses || 0) || a.question.localeCompare(b.question))
}
