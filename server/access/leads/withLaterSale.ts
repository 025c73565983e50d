import { sameValue } from '@/core/database/storedValues'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import type { LeadFields } from '@/core/records/lead'
import { entriesOf } from './historyWrites'

/** A note that waited on a phone without a connection brings the status of its time, which must not undo a later sale. */
export function withLaterSale<T extends LeadFields>(before: LeadFields, after: T): T {
  const { status, soldAt = '', activePolicy } = before
  if (status !== statusSprzedana || after.status === status || !sameValue(after.activePolicy, activePolicy))
    return after
  const known = new Set(entriesOf(before).map(({ id }) => id))
  const added = entriesOf(after).filter(({ id }) => !known.has(id))
  const isOlder = added.length > 0 && added.every(({ date }) => Date.parse(date) < Date.parse(soldAt))
  return isOlder ? { ...after, status } : after
}
