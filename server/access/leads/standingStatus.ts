import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { complaintStatus, listedStatuses, refundedStatus } from '@/core/leads/marketLeads'
import { standingStatus } from '@/core/leads/standingStatus'
import type { LeadFields } from '@/core/records/lead'
import { withoutFields } from '../fields'

const comesWithStatus = ['status', 'leadScore', 'notInterestedReason'] as const

/** They are no choice: whoever ends a sale or a listing is asked first. */
const setByMore: readonly string[] = [statusSprzedana, ...listedStatuses, complaintStatus, refundedStatus]

/**
 * A status may have been set long ago, on a phone without a connection. It counts while the one stands that it was set
 * over, and else only if somebody has chosen it later than that; the note about it stays in any case.
 */
export function withStandingStatus<T extends LeadFields>(before: LeadFields | null, after: T, madeAt: number): T {
  const { statusOver, isStatusChosen } = after
  if (statusOver === undefined && (!before || before.status === after.status)) return after
  const lead = withoutFields(after, ['statusOver', 'isStatusChosen']) as T
  if (!before) return lead
  const standing = standingStatus(before)
  const setAt = before.statusSetAt ?? 0
  const isNewest = isStatusChosen && madeAt >= setAt && !setByMore.includes(standing)
  if (statusOver === undefined || standing === statusOver || isNewest) {
    return { ...lead, statusSetAt: Math.max(madeAt, setAt) }
  }
  return { ...lead, ...Object.fromEntries(comesWithStatus.map((name) => [name, before[name]])) }
}
