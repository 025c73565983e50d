// The people who can be invited to a calendar entry.
import { toLowerTrimmed } from '@/core/contact/emails'
import { searched, searchTest } from '@/ui/nameSearch'
import type { UserProfile } from '@/core/records/user'
import { czyRolaMenadzera } from '@/core/people/roles'
import type { KsiazkaAdresowa } from '@/platform/orgChat'

export type Colleague = Pick<UserProfile, 'email' | 'name' | 'role' | 'orgId'>

export interface Invitee {
  email: string
  name: string
  orgId: string
  office: string
  isDirector: boolean
  isManager: boolean
}

export interface InviteeFilter {
  search: string
  /** Empty for all offices. */
  orgId: string
  role: 'wszyscy' | 'menadzerowie' | 'agenci'
}

/** The whole structure where its address book is at hand, else the office. Nobody is invited to an entry of his own. */
export function inviteesOf(owner: string, colleagues: readonly Colleague[], book: KsiazkaAdresowa | null): Invitee[] {
  const people =
    book?.osoby ??
    colleagues.map(({ email, name, role, orgId }) => ({
      email,
      imie: name,
      rola: role,
      orgId,
      biuro: '',
      dyrektor: false,
    }))
  return people
    .map(({ email, imie, rola, orgId, biuro, dyrektor }) => ({
      email: toLowerTrimmed(email),
      name: imie || email,
      orgId: orgId ?? '',
      office: biuro ?? '',
      isDirector: !!dyrektor,
      isManager: !!dyrektor || czyRolaMenadzera({ role: rola }),
    }))
    .filter(({ email }) => email && email !== toLowerTrimmed(owner))
}

export function matchesInviteeFilter(person: Invitee, { search, orgId, role }: InviteeFilter): boolean {
  if (orgId && person.orgId !== orgId) return false
  if (role !== 'wszyscy' && person.isManager !== (role === 'menadzerowie')) return false
  return searchTest(search)(searched([person.name, person.email]))
}
