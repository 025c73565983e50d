// Where the only manager deletes her account, nobody in the office can give her clients an adviser, nor make a new manager.
import { not, where, type Writer } from '@/core/database/documents'
import { dataPath, leadIndexCollection, organizationPath, usersCollection } from '@/core/database/paths'
import { isCountedClient } from '@/core/leads/leadVocabulary'
import { officeName } from '@/core/people/officeName'
import { czyRolaMenadzera, isRealOfficeId } from '@/core/people/roles'
import type { LeadIndexRecord } from '@/core/records/lead'
import type { Organization } from '@/core/records/organization'
import type { UserProfile } from '@/core/records/user'
import { SUPER_ADMIN_EMAIL } from '@/core/settings'
import type { Caller } from '../../../access/caller'
import type { Documents } from '../../../database/contract'
import { sayTo } from '../../../say'
import { tellPerson } from '../../../tellPerson'

/** Gives what to write when her account ends, if the owner has to know. */
export async function tellOwner(
  documents: Documents,
  { uid, email, orgId, profile }: Caller,
): Promise<((writer: Writer) => void) | null> {
  if (!isRealOfficeId(orgId) || !czyRolaMenadzera(profile)) return null
  const office = await documents.find<Organization>(organizationPath(orgId))
  const staff = await documents.list<UserProfile>(dataPath(usersCollection), [where('orgId', '==', orgId)])
  const present = staff.filter((person) => person.id !== uid && !person.isBlocked)
  // An office in which she was alone has ended with her.
  if (!office || present.some(czyRolaMenadzera)) return null
  const advisers = present.map(({ id }) => id)
  const waiting = [where('orgId', '==', orgId), not(where('agentUid', 'in', advisers))]
  const n = (await documents.list<LeadIndexRecord>([leadIndexCollection], waiting)).filter(isCountedClient).length
  const [owner] = await documents.list<UserProfile>(dataPath(usersCollection), [
    where('email', '==', SUPER_ADMIN_EMAIL),
  ])
  const values = { who: email, office: officeName(office), n }
  return (writer) => tellPerson(writer, SUPER_ADMIN_EMAIL, sayTo(owner)('server.officeWithoutManager', values))
}
