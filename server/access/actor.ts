import { allowsScope } from '@/core/people/delegationRules'
import type { Stored } from '@/core/database/documents'
import type { Absence } from '@/core/records/office'
import type { Organization, Struktura } from '@/core/records/organization'
import type { Delegation, DelegationScopeKey } from '@/core/records/secretariat'
import type { UserProfile } from '@/core/records/user'
import { warsawToday } from '@/core/time/today'
import { czyMenadzerBiura, isRealOfficeId, noOfficeId, officeIdOf } from '@/core/people/roles'

/** Anything but "good" leaves an account only what the page needs to say so. "ended" is blocked or signed out. */
export type Standing = 'good' | 'ended' | 'no-profile' | 'awaiting-activation' | 'needs-second-factor'

/** The stored records that decide an account's rights. */
export interface AccountRecords {
  uid: string
  /** The login's address, in lower case; never the profile's. */
  email: string
  profile: Stored<UserProfile> | null
  /** The record of his office; a solo account may have one too. */
  organization: Stored<Organization> | null
  /** The structure he directs, and the records of its offices. */
  structure: Stored<Struktura> | null
  directedOrganizations: Stored<Organization>[]
  /** The delegations in force in which he is the assistant, and those in which he is the adviser. */
  advisers: Delegation[]
  assistants: Delegation[]
  /** Access of a substitute, his own or that to him, whose first day is still to come. */
  coming: Delegation[]
  /** Of colleagues for whom he stands in: those that go on or are to come. */
  standsIn: Pick<Absence, 'userUid' | 'userEmail' | 'from' | 'to'>[]
}

/** One account as rules see it. In a support session they are asked twice: about the visitor and about the visited. */
export interface Actor extends AccountRecords {
  standing: Standing
  isSuperAdmin: boolean
  /** The profile's office id; "individual" without one. */
  orgId: string
  /** `orgId`, unless it is the one that all solo accounts share. */
  ownOrgId: string | null
  /** `orgId`, when it names a real office. */
  office: string | null
  managedOffice: string | null
  directedOffices: string[]
  belongsTo(orgId: string | undefined): boolean
  manages(orgId: string | undefined): boolean
  directs(orgId: string | undefined): boolean
  /** His delegations that have one of the scopes; all of them when no scope is named. */
  advisersServed(...scopes: DelegationScopeKey[]): Delegation[]
  /** `adviser` is a uid or an e-mail. */
  serves(adviser: string | undefined, ...scopes: DelegationScopeKey[]): boolean
  /** `person` is a uid or an e-mail. */
  hasAssistant(person: string | undefined): boolean
  /** Those who are away today, while he stands in, by uid and by e-mail. */
  replaces(now?: number): string[]
}

export function officesOf(structure: Struktura | null): string[] {
  const offices = [...(structure?.biura ?? []), structure?.biuroDyrektora ?? '']
  return [...new Set(offices.filter(isRealOfficeId))]
}

export function toActor(records: AccountRecords, standing: Standing, isSuperAdmin: boolean): Actor {
  const orgId = officeIdOf(records.profile)
  const office = isRealOfficeId(orgId) ? orgId : null
  const managedOffice = czyMenadzerBiura(records.profile?.role, orgId) ? orgId : null
  const directedOffices = officesOf(records.structure)

  const advisersServed = (...scopes: DelegationScopeKey[]) =>
    records.advisers.filter((delegation) => scopes.length === 0 || allowsScope(delegation, ...scopes))

  return {
    ...records,
    standing,
    isSuperAdmin,
    orgId,
    ownOrgId: orgId === noOfficeId ? null : orgId,
    office,
    managedOffice,
    directedOffices,
    belongsTo: (id) => !!id && id === office,
    manages: (id) => !!id && id === managedOffice,
    directs: (id) => !!id && directedOffices.includes(id),
    advisersServed,
    serves: (adviser, ...scopes) =>
      advisersServed(...scopes).some(({ bossUid, bossEmail }) => isOneOf(adviser, bossUid, bossEmail)),
    replaces: (now) => {
      const today = warsawToday(now)
      return records.standsIn
        .filter(({ from, to }) => from <= today && today <= to)
        .flatMap(({ userUid, userEmail }) => [userUid, userEmail])
    },
    hasAssistant: (person) =>
      records.assistants.some(({ assistantUid, assistantEmail }) => isOneOf(person, assistantUid, assistantEmail)),
  }
}

function isOneOf(person: string | undefined, uid: string, email: string): boolean {
  return !!person && (person === uid || person === email)
}
