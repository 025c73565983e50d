import type { Policy } from '@/core/records/policy'
import { dzisIso, isoDateInDays } from '@/core/time/today'

const soonDays = 30

export type CoverState = 'open-ended' | 'running' | 'ending' | 'ended'

/** By the UTC day. The last day of a cover still belongs to it. */
export function coverState({ endDate }: Pick<Policy, 'endDate'>, now = new Date()): CoverState {
  const end = endDate?.slice(0, 10)
  if (!end) return 'open-ended'
  if (end < dzisIso(now)) return 'ended'
  return end <= isoDateInDays(soonDays, now) ? 'ending' : 'running'
}
