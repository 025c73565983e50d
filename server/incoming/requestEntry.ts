import { makeHistoryEntry } from '@/core/leads/leadHistory'
import type { HistoryEntry } from '@/core/records/lead'

/**
 * What a client whom the office knows has written. It stands among the facts on his card, where whoever rings him looks
 * first, and tells of nothing that we have done.
 */
export function requestEntry(text: string, author: string): HistoryEntry {
  return { ...makeHistoryEntry('note', text, author), what: ['auto'] }
}
