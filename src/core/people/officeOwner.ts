import { toLowerTrimmed } from '../contact/emails'
import type { Organization } from '../records/organization'
import type { UserProfile } from '../records/user'
import { czyRolaMenadzera, isRealOfficeId, isSuperAdminEmail } from './roles'

type Person = Pick<UserProfile, 'email' | 'role' | 'orgId'>

/**
 * Who may rename an office and ask to close it: its founder while he runs it, and otherwise each of its managers. `staff`
 * must hold whoever bears the founder's address.
 */
export function actsAsOwner(
  person: Person,
  { ownerEmail }: Pick<Organization, 'ownerEmail'>,
  staff: readonly Person[],
): boolean {
  const founder = toLowerTrimmed(ownerEmail)
  if (!founder || !isRealOfficeId(person.orgId)) return false
  const isManager = (one: Person) => one.orgId === person.orgId && czyRolaMenadzera(one)
  const isFounder = (one: Person) => toLowerTrimmed(one.email) === founder
  if (isFounder(person)) return isManager(person) || isSuperAdminEmail(person.email)
  return isManager(person) && !staff.some((one) => isManager(one) && isFounder(one))
}
