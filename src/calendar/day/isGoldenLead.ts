import { scoreScale } from '@/core/leads/leadVocabulary'
import type { LeadFields } from '@/core/records/lead'

const lowestGoldenScore = 8

/** Rated 8 to 10 out of 10. */
export function isGoldenLead(lead: LeadFields): boolean {
  const { deleted, isSystemHidden, leadScore = 0 } = lead
  return !deleted && !isSystemHidden && leadScore >= lowestGoldenScore && scoreScale(lead) === 10
}
