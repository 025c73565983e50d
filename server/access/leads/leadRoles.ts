// What a person is to a lead: as a condition for lists, and as roles for one record.
import {
  allowsScope,
  delegationScopeKeys,
  isLeadServedBySecretariat,
  lacksAmounts,
  leadScopes,
} from '@/core/people/delegationRules'
import { allOf, anyOf, not, type Condition } from '@/core/database/documents'
import type { LeadFields } from '@/core/records/lead'
import type { Delegation, DelegationIntake, DelegationScopeKey } from '@/core/records/secretariat'
import type { Actor } from '../actor'
import { field, inDirectedOffices, inManagedOffice } from '../conditions'

/**
 * An assistant has the scopes of his delegation as roles. Finance is none where he gets no sums: he would write the policies
 * back without their numbers and premiums. A super administrator counts as a manager.
 */
export type LeadRole = 'owner' | 'manager' | 'supporter' | DelegationScopeKey

/**
 * What concerns the clients whom his advisers share with their secretariat: `owner` names the field with the adviser's
 * uid, and beside it stands the client's `secretariatMode`.
 */
export function ofServedClients(advisers: readonly Delegation[], owner: string): Condition {
  const servedWith = (intake: DelegationIntake) => {
    const delegations = advisers.filter((served) => (served.intake ?? 'all') === intake)
    return field(owner).in(delegations.map(({ bossUid }) => bossUid))
  }
  return anyOf(
    allOf(servedWith('all'), not(field('secretariatMode').is('private'))),
    allOf(servedWith('selected'), field('secretariatMode').is('shared')),
  )
}

/** The leads on which he has a role; as an assistant, by one of these scopes. */
export function leadsWorkedOn(me: Actor, scopes = leadScopes): Condition {
  return anyOf(
    me.isSuperAdmin,
    field('agentUid').is(me.uid),
    // Only within his office: else whoever registers a deleted account's address would inherit its clients.
    allOf(field('agentEmail').is(me.email), field('orgId').is(me.ownOrgId)),
    allOf(field('supporterEmail').is(me.email), field('isSupportActive').is(true)),
    inManagedOffice(me),
    ofServedClients(me.advisersServed(...scopes), 'agentUid'),
  )
}

export function leadsSold(me: Actor): Condition {
  return field('originalOwnerId').is(me.uid)
}

/** What decides who may read a lead, and how much of it. Copies of it bear them too. */
export const keysOfReaders = [
  ...['agentUid', 'agentEmail', 'orgId', 'supporterEmail', 'originalOwnerId'],
  ...['isSupportActive', 'secretariatMode', 'status'],
] as const satisfies (keyof LeadFields)[]

export function leadsReadable(me: Actor): Condition {
  return anyOf(leadsWorkedOn(me), inDirectedOffices(me), leadsSold(me))
}

export function rolesOn(me: Actor, lead: LeadFields): LeadRole[] {
  const roles: LeadRole[] = []
  if (lead.agentUid === me.uid || (lead.agentEmail === me.email && lead.orgId === me.ownOrgId && me.ownOrgId)) {
    roles.push('owner')
  }
  if (me.isSuperAdmin || me.manages(lead.orgId)) roles.push('manager')
  if (lead.supporterEmail === me.email && lead.isSupportActive === true) roles.push('supporter')

  const delegation = me.advisersServed(...leadScopes).find(({ bossUid }) => bossUid === lead.agentUid)
  if (delegation && isLeadServedBySecretariat(lead, delegation)) {
    const isGiven = (scope: DelegationScopeKey) => scope !== 'finance' || !lacksAmounts(delegation)
    roles.push(...delegationScopeKeys.filter((scope) => allowsScope(delegation, scope) && isGiven(scope)))
  }
  return roles
}

export function worksOnLead(me: Actor, lead: LeadFields): boolean {
  return rolesOn(me, lead).length > 0
}

export function isInChargeOf(me: Actor, lead: LeadFields | null): boolean {
  return !!lead && rolesOn(me, lead).some((role) => role === 'owner' || role === 'manager')
}
