// The lead rules as questions, for server functions and stored files.
import { allOf, not, type Condition } from '@/core/database/documents'
import { matches } from '@/core/database/query'
import type { LeadFields } from '@/core/records/lead'
import type { Actor } from './actor'
import { shortLeads } from './leads/leadCopies'
import { mayChangeField } from './leads/leadFields'
import { isInChargeOf, leadsReadable, rolesOn } from './leads/leadRoles'

type Acting = { actors: readonly Actor[] }

export function leadsReadWhole(me: Actor): Condition {
  return allOf(leadsReadable(me), not(shortLeads(me).rows))
}

/** Whoever gets only a shortened copy of the lead gets nothing that belongs to it, its files least of all. */
export function mayReadLead({ actors }: Acting, lead: LeadFields): boolean {
  return actors.some((actor) => matches(leadsReadWhole(actor), lead, ''))
}

export function mayChangeLeadFields({ actors }: Acting, lead: LeadFields, fields: readonly string[]): boolean {
  return actors.some((actor) => {
    const roles = rolesOn(actor, lead)
    return roles.length > 0 && fields.every((name) => mayChangeField(roles, name))
  })
}

/**
 * The needs analysis belongs to a sale and tells of the client: whoever enters the one and changes the other approves it,
 * in her own name, and reads it. `leadPermissions` says the same to the page.
 */
export function mayAnalyseNeeds(acting: Acting, lead: LeadFields): boolean {
  return mayChangeLeadFields(acting, lead, ['policies', 'needs'])
}

export function ownsLead({ actors }: Acting, lead: LeadFields): boolean {
  return actors.some((actor) => rolesOn(actor, lead).includes('owner'))
}

export function ownsOrManagesLead({ actors }: Acting, lead: LeadFields): boolean {
  return actors.some((actor) => isInChargeOf(actor, lead))
}
