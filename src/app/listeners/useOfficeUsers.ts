import { documentIdIn } from '@/core/database/documents'
import { dataPath, organizationsCollection, usersCollection } from '@/core/database/paths'
import type { Organization } from '@/core/records/organization'
import type { SessionUser, UserProfile } from '@/core/records/user'
import { isSuperAdminEmail, noOfficeId } from '@/core/people/roles'
import { where } from '@/platform/database'
import { useList } from '@/ui/useLive'

/**
 * The people of the own office; for a super administrator all people and all offices. Partners of other offices, who may
 * have lent him a client.
 */
export function useOfficeUsers({ email, orgId, externalContacts = [] }: SessionUser) {
  const seesAll = isSuperAdminEmail(email)
  const users = useList<UserProfile>(
    seesAll || orgId !== noOfficeId ? dataPath(usersCollection) : null,
    seesAll ? [] : [where('orgId', '==', orgId)],
  )
  const offices = useList<Organization>(seesAll ? [organizationsCollection] : null)
  const partnerUids = externalContacts.map(({ uid }) => uid)
  const partners = useList<UserProfile>(partnerUids.length > 0 ? dataPath(usersCollection) : null, [
    documentIdIn(partnerUids),
  ])
  return {
    crmUsers: users.records,
    partners: partners.records,
    /** Until then nobody can tell what a client's adviser has set. */
    arePeopleHere: !users.loading && !partners.loading,
    allCompanies: offices.records,
  }
}
