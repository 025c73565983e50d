// What becomes of a client's sales when his record is written.
import { complaintStatus } from '@/core/leads/marketLeads'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { userPath } from '@/core/database/paths'
import { onlyFields, sameValue } from '@/core/database/storedValues'
import { formerPolicies } from '@/core/policies/formerPolicies'
import { notesOfSale } from '@/core/policies/notesOfSale'
import { clientPolicies, withEachPolicy } from '@/core/policies/policies'
import { boughtPolicies, daysOfSale, isSaleTakenBack, keptDays, mayBeHisPurchase } from '@/core/policies/sales'
import type { LeadFields } from '@/core/records/lead'
import type { NotesOfSale, Policy } from '@/core/records/policy'
import type { UserProfile } from '@/core/records/user'
import { zakresMiesiaca } from '@/core/time/periods'
import { koniecDnia, parsujDate } from '@/core/time/readTimes'
import { accountStatePath, type AccountState } from '../../accounts/session'
import type { WriteContext } from '../../database/contract'
import type { Actor } from '../actor'
import { withoutFields } from '../fields'

/**
 * A buyer stays one as long as a sale stands on his card, and his amount is his policy's premium. Such a write may be a
 * note that waited on a phone without a connection, so the rest of it is kept.
 */
export function withKeptSale<T extends LeadFields>(before: LeadFields, after: T): T {
  if (before.status !== statusSprzedana || !holdsSale(after)) return after
  const premium = after.amount !== before.amount && after.activePolicy?.premium
  return {
    ...after,
    ...(after.status !== complaintStatus && { status: statusSprzedana }),
    ...(premium && { amount: premium }),
  }
}

/** What it renews its seller tells, as he tells what it covers. */
const toldOfSale = ['renewsNothing'] as const

/** Some companies were entered as persons by mistake, which the kind of their policy puts right. */
function soldToPerson({ policyCategory }: Policy, old: Policy): Pick<NotesOfSale, 'soldToPerson'> {
  return old.soldToPerson && policyCategory === 'group' ? { soldToPerson: false } : {}
}

/** The moment from which this agent sells nothing any more. Of older accounts it isn't known, and was before this month. */
async function leftAt(agent: string, { before, now }: Pick<WriteContext, 'before' | 'now'>) {
  const profile = await before<UserProfile>(userPath(agent))
  if (profile && !profile.isBlocked) return Infinity
  const { blockedAt } = profile ?? (await before<AccountState>(accountStatePath(agent))) ?? {}
  return parsujDate(blockedAt) ?? zakresMiesiaca(now).od
}

/**
 * A sale counts in the figures of whoever it names, shows his rates, and earns from when the policy became active. So a
 * stored one keeps its seller and its month, and a new one is that of the agent who has the client then, also if the client
 * leaves him with it. What is sold after that agent was switched off is the sale of whoever enters it.
 */
export async function withKeptNotes<T extends LeadFields>(
  me: Pick<Actor, 'uid'>,
  before: LeadFields | null,
  after: T,
  write: Pick<WriteContext, 'before' | 'now'>,
): Promise<T> {
  const { soldBy, agentUid } = before ?? {}
  const isGivenAway = agentUid && (agentUid !== after.agentUid || before?.agentEmail !== after.agentEmail)
  const lead = isGivenAway ? { ...after, soldBy: soldBy || agentUid } : after
  const { policies, activePolicy } = lead
  if (before && sameValue(before.policies, policies) && sameValue(before.activePolicy, activePolicy)) return lead

  const former = formerPolicies(before, lead)
  const all = clientPolicies(lead).filter((policy) => policy && !policy.zPaneluKlienta)
  // One may be what a colleague had sold him, and nobody had entered.
  const isOfColleague = (policy: Policy) =>
    !former.has(policy) && (!policy.soldBy || policy.soldBy === soldBy) && mayBeHisPurchase(before ?? {}, policy)
  const enteredNow = soldBy && all.find(isOfColleague)
  const agent = agentUid || lead.agentUid
  const agentLeft = agent && agent !== me.uid ? await leftAt(agent, write) : Infinity
  const noteOf = (policy: Policy): NotesOfSale => {
    const old = former.get(policy)
    const days = { ...keptDays(policy, old, write.now), ...onlyFields(policy, toldOfSale) }
    // One that he had only told of in his portal was nobody's sale.
    if (old && (old.soldBy || !old.zPaneluKlienta)) {
      return { ...withoutFields(old, [...daysOfSale, ...toldOfSale]), ...days, ...soldToPerson(policy, old) }
    }
    if (policy === enteredNow) return { ...days, soldBy }
    // Often its day alone is known.
    const isSince = (koniecDnia(days.soldAt) ?? 0) > agentLeft
    const seller = isSince ? me.uid : agent || (policy.soldBy === me.uid && me.uid)
    return seller && !policy.zPaneluKlienta ? { ...days, soldBy: seller } : days
  }
  return withEachPolicy(lead, (policy, listed) => {
    const note = noteOf(listed)
    if (sameValue(onlyFields(policy, notesOfSale), onlyFields(note, notesOfSale))) return policy
    return { ...withoutFields(policy, notesOfSale), ...onlyFields(note, notesOfSale) }
  })
}

export function takesSaleAway(before: LeadFields, after: LeadFields): boolean {
  const stored = clientPolicies(before)
  const left = clientPolicies(after)
  const ids = new Set(left.map(({ id }) => id))
  if (left.length < stored.length || stored.some(({ id }) => id && !ids.has(id)) || left.some(isSaleTakenBack))
    return true
  return before.status === statusSprzedana && after.status !== statusSprzedana && !holdsSale(after)
}

/** The amount alone is a sale whose policy nobody has entered. */
function holdsSale(lead: LeadFields): boolean {
  return !!lead.amount || boughtPolicies(lead).length > 0
}
