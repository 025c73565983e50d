import { toLowerTrimmed } from '../contact/emails'
import type { Organization } from '../records/organization'
import type { UserProfile } from '../records/user'
import { czyRolaMenadzera, isRealOfficeId } from './roles'

type Person = Pick<UserProfile, 'email' | 'role' | 'orgId'>

/**
 * Who may rename an office and ask to close it: its founder, and while none of its managers is he, each of them. `staff`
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
  return isFounder(person) || (isManager(person) && !staff.some((one) => isManager(one) && isFounder(one)))
}
