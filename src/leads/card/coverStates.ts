import { endingPolicies, endsSoonDays, lastDaysOf } from '@/core/policies/renewals'
import type { Lead } from '@/core/records/lead'
import { dataIsoZTekstu } from '@/core/time/readTimes'
import { dzisIso, isoDateInDays } from '@/core/time/today'

export type CoverState = 'open-ended' | 'running' | 'ending' | 'ended'

/** Of each of the client's policies, by the UTC day. The last day of a cover still belongs to it. */
export function coverStates(
  lead: Pick<Lead, 'policies' | 'activePolicy' | 'clientType'>,
  now = new Date(),
): CoverState[] {
  const today = dzisIso(now)
  const ending = new Set(endingPolicies(lead, today, isoDateInDays(endsSoonDays, now)).map(({ index }) => index))
  return lastDaysOf(lead).map((lastDay, index) => {
    const end = dataIsoZTekstu(lastDay)
    if (!end) return 'open-ended'
    if (end < today) return 'ended'
    return ending.has(index) ? 'ending' : 'running'
  })
}
