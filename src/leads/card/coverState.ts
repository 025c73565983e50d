import { endingPolicies } from '@/core/policies/policies'
import type { Lead } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import { dzisIso, isoDateInDays } from '@/core/time/today'

const soonDays = 30

export type CoverState = 'open-ended' | 'running' | 'ending' | 'ended'

/** Of one of the client's policies, by the UTC day. The last day of a cover still belongs to it. */
export function coverState(
  lead: Pick<Lead, 'policies' | 'activePolicy'>,
  policy: Policy,
  now = new Date(),
): CoverState {
  const end = policy.endDate?.slice(0, 10)
  const today = dzisIso(now)
  if (!end) return 'open-ended'
  if (end < today) return 'ended'
  const ending = endingPolicies(lead, today, isoDateInDays(soonDays, now))
  return ending.some((one) => one.policy === policy) ? 'ending' : 'running'
}
