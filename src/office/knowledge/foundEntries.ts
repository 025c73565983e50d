import type { KnowledgeEntry } from '@/core/records/office'

export const anyCategory = 'all'

/** The answers most often given come first. */
export function foundEntries<Entry extends KnowledgeEntry>(
  entries: readonly Entry[],
  search: string,
  category: string,
): Entry[] {
  const phrase = search.trim().toLowerCase()
  return entries
    .filter((entry) => category === anyCategory || entry.category === category)
    .filter(({ question, answer, context, tags }) =>
      [question, answer, context, tags.join(' ')].some((text) => text.toLowerCase().includes(phrase)),
    )
    .toSorted((a, b) => (b.uses || 0) - (a.uses || 0) || a.question.localeCompare(b.question))
}
