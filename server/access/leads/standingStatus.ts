import { withoutFields } from '../fields'
import { standingStatus } from '@/core/leads/standingStatus'
import type { LeadFields } from '@/core/records/lead'

const comesWithStatus = ['status', 'leadScore', 'notInterestedReason'] as const

/**
 * A status may have been chosen long ago, on a phone without a connection. It counts only while the one stands that it
 * was chosen over; the note about it stays in any case.
 */
export function withStandingStatus<T extends LeadFields>(before: LeadFields | null, after: T): T {
  const { statusOver } = after
  if (statusOver === undefined) return after
  const lead = withoutFields(after, ['statusOver']) as T
  if (!before || standingStatus(before) === statusOver) return lead
  return { ...lead, ...Object.fromEntries(comesWithStatus.map((name) => [name, before[name]])) }
}
