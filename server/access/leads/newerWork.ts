import { toLowerTrimmed } from '@/core/contact/emails'
import { DatabaseError } from '@/core/database/documents'
import { isAgreedMeeting } from '@/core/leads/leadVocabulary'
import { clientPolicies } from '@/core/policies/policies'
import { hourOfSale } from '@/core/policies/sales'
import type { LeadFields } from '@/core/records/lead'
import { parsujDate } from '@/core/time/readTimes'
import type { WriteContext } from '../../database/contract'
import { leavesMarket } from '../../exchange/listLead'
import { recordsIn, withoutFields } from '../fields'

/** A slow line is no wait. */
const leastWaitMs = 10_000

/** A client is given away by the agent who had him then, and not by the next one. */
export function withStandingAgent<T extends LeadFields>(before: LeadFields | null, after: T): T {
  const { agentOver } = after
  if (agentOver === undefined) return after
  if (before && toLowerTrimmed(before.agentEmail) !== toLowerTrimmed(agentOver)) throw new DatabaseError('aborted')
  return withoutFields(after, ['agentOver']) as T
}

/**
 * Whoever gives a client away, archives him or takes him off the exchange without a connection doesn't know what others
 * have done since. So it is refused, and he hears of it and can do it again.
 */
export function refuseOverNewerWork(
  before: LeadFields | null,
  after: LeadFields,
  { now, madeAt }: Pick<WriteContext, 'now' | 'madeAt'>,
): void {
  if (!before || now - madeAt < leastWaitMs) return
  if (leavesMarket(before, after)) throw new DatabaseError('failed-precondition')
  if (!before.deleted && after.deleted && hasWorkSince(before, madeAt)) throw new DatabaseError('aborted')
}

function hasWorkSince(lead: LeadFields, moment: number): boolean {
  return (
    clientPolicies(lead).some((policy) => (hourOfSale(policy) ?? 0) > moment) ||
    recordsIn(lead.meetings).some((item) => isAgreedMeeting(item) && (parsujDate(item.createdAt) ?? 0) > moment)
  )
}
