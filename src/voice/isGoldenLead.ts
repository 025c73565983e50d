import type { LeadFields } from '@/core/records/lead'

const lowestGoldenScore = 8
const bestScore = 10

/**
 * Rated 8 to 10 out of 10. A change of status keeps its progress from 0 to 100 in the same field, and there 10 is a
 * lead that has only begun: so a 10 counts only beside the AI's summary.
 */
export function isGoldenLead({ deleted, isSystemHidden, leadScore = 0, aiSummary }: LeadFields): boolean {
  if (deleted || isSystemHidden) return false
  return leadScore === bestScore ? !!aiSummary : leadScore >= lowestGoldenScore && leadScore < bestScore
}
