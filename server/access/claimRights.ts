// Who reads a claim. Its log and its documents go with it; what it tells of the client's health is its agent's alone.
import { anyOf, type Condition, type Stored } from '@/core/database/documents'
import { matches } from '@/core/database/query'
import { leadPath } from '@/core/database/paths'
import type { SprawaSzkody } from '@/core/records/claim'
import type { Lead } from '@/core/records/lead'
import type { Reader } from '../database/contract'
import type { Actor } from './actor'
import { field, inManagedOffice } from './conditions'
import { leadsReadWhole } from './leadRights'

type OwnedClaim = Pick<SprawaSzkody, 'agentUid' | 'leadId' | 'orgId'>

export function claimsReadable(me: Actor): Condition {
  return anyOf(me.isSuperAdmin, field('agentUid').is(me.uid), inManagedOffice(me))
}

/** An assistant reads the claims of those clients that his adviser shares with him. */
export async function mayReadClaim(me: Actor, claim: Stored<OwnedClaim>, documents: Reader): Promise<boolean> {
  if (matches(claimsReadable(me), claim, claim.id)) return true
  if (!me.serves(claim.agentUid, 'clients')) return false
  const lead = await documents.find<Lead>(leadPath(claim.leadId))
  return !!lead && matches(leadsReadWhole(me), lead, lead.id)
}
