import { where, type Stored } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { dataPath, userPath, usersCollection } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import { officeIdOf } from '@/core/people/roles'
import type { Reader } from '../../database/contract'

export interface LeadOwner {
  agentUid: string
  agentEmail: string
}

export const noOwner: LeadOwner = { agentUid: '', agentEmail: '' }

export function ownerOf(lead: LeadFields | null): LeadOwner {
  return { agentUid: lead?.agentUid || '', agentEmail: toLowerTrimmed(lead?.agentEmail) }
}

/** Of a client who is on sale, the office that he comes back to. */
export function officeOfLead({ orgId, beforeListing }: LeadFields): string {
  return officeIdOf({ orgId: beforeListing?.orgId ?? orgId })
}

/**
 * The owner that a write names by e-mail, by uid or by both. Null when that is no member of the lead's office, or when
 * the two name different people.
 */
export async function findOwner(
  before: LeadFields | null,
  after: LeadFields,
  reader: Reader,
): Promise<LeadOwner | null> {
  const old = ownerOf(before)
  const { agentUid, agentEmail } = ownerOf(after)
  const byEmail = agentEmail !== old.agentEmail
  const byUid = agentUid !== old.agentUid
  if (!byEmail && !byUid) return old

  const orgId = officeOfLead(after)
  const isNobody = byEmail ? !agentEmail : !agentUid
  const member = isNobody
    ? null
    : await (byEmail ? findByEmail(agentEmail, orgId, reader) : findByUid(agentUid, reader))
  if (!isNobody && (!member || officeIdOf(member) !== orgId)) return null

  const owner = member ? { agentUid: member.id, agentEmail: toLowerTrimmed(member.email) } : noOwner
  return byUid && owner.agentUid !== agentUid ? null : owner
}

async function findByEmail(email: string, orgId: string, reader: Reader): Promise<Stored<UserProfile> | undefined> {
  const profiles = await reader.list<UserProfile>(dataPath(usersCollection), [where('email', '==', email)])
  return profiles.find((profile) => officeIdOf(profile) === orgId)
}

async function findByUid(uid: unknown, reader: Reader): Promise<Stored<UserProfile> | null> {
  return typeof uid === 'string' ? reader.find<UserProfile>(userPath(uid)) : null
}
