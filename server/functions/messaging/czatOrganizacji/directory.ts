// The people whom somebody can write to: those of his structure, or without one, of his office.
import { documentIdIn } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { dataPath, organizationsCollection, presenceCollection, usersCollection } from '@/core/database/paths'
import { nazwaLubEmail, peopleToChoose } from '@/core/people/people'
import type { KsiazkaAdresowa, PresenceRecord } from '@/core/records/messages'
import type { Organization } from '@/core/records/organization'
import type { UserProfile } from '@/core/records/user'
import { officeIdOf } from '@/core/people/roles'
import type { Actor } from '../../../access/actor'
import { surroundingsOf } from '../../../access/people'
import type { Documents } from '../../../database/contract'

export async function peopleAround(documents: Documents, me: Actor) {
  const { structure, offices, people } = await surroundingsOf(me, documents)
  const profiles = await documents.list<UserProfile>(dataPath(usersCollection), [people])
  return { structure, offices, people: peopleToChoose(profiles) }
}

export async function addressBook(documents: Documents, me: Actor): Promise<KsiazkaAdresowa> {
  const { structure, offices, people } = await peopleAround(documents, me)
  const records = await documents.list<Organization>([organizationsCollection], [documentIdIn(offices)])
  const officeNames = new Map(records.map(({ id, companyName, name }) => [id, companyName || name]))
  const osoby = people.map((person) => ({
    email: toLowerTrimmed(person.email),
    imie: nazwaLubEmail(person),
    biuro: officeNames.get(officeIdOf(person)) ?? '',
    orgId: officeIdOf(person),
    rola: person.role,
    dyrektor: !!structure && person.strukturaId === structure.id,
    mojeBiuro: me.belongsTo(person.orgId),
  }))
  return {
    tryb: structure ? 'struktura' : 'biuro',
    czyDyrektor: !!me.structure,
    strukturaNazwa: structure?.nazwa ?? '',
    osoby: osoby.toSorted((a, b) => a.imie.localeCompare(b.imie, 'pl')),
  }
}

/** When each of them, and each of his outside contacts, was last active. */
export async function presenceAround(documents: Documents, me: Actor): Promise<Record<string, string>> {
  const { people } = await peopleAround(documents, me)
  const emails = [...people, ...(me.profile?.externalContacts ?? [])].map(({ email }) => toLowerTrimmed(email))
  const seen = await documents.list<PresenceRecord>(dataPath(presenceCollection), [
    documentIdIn(emails.filter(Boolean)),
  ])
  return Object.fromEntries(seen.map(({ id, lastActive }) => [id, lastActive]))
}
