import { changedSince, wasTypedOver } from '@/core/leads/changesEntry'
import { onlyFields } from '@/core/database/storedValues'
import type { LeadFields } from '@/core/records/lead'
import { minutaMs } from '@/core/time/days'
import { entriesOf } from './historyWrites'

/** Devices' clocks differ by less. */
const leastWaitMs = 5 * minutaMs

/**
 * A number or an address may have been typed long ago, on a phone without a connection. What somebody has typed since
 * stays, and the history has both. Whoever has typed over that very value has seen it, and only his clock is slow.
 */
export function withStandingContact<T extends LeadFields>(before: LeadFields | null, after: T, now: number): T {
  const typedAt = after.updatedAt ?? ''
  if (!before || typedAt === before.updatedAt || !(now - Date.parse(typedAt) > leastWaitMs)) return after
  const known = new Set(entriesOf(before).map(({ id }) => id))
  const added = entriesOf(after).filter(({ id }) => !known.has(id))
  // Of the sticky note the lines of both stay.
  const later = changedSince(before, typedAt).filter(
    (field) => field !== 'stickyNote' && !wasTypedOver(before, onlyFields(after, [field]), added),
  )
  return later.length > 0 ? { ...after, ...onlyFields(before, later) } : after
}
