// The people whom somebody works with: those of his structure, or without one of his office, and his contacts.
import { anyOf, type Condition, type Stored, where } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { dataPath, structuresCollection, usersCollection } from '@/core/database/paths'
import type { Struktura } from '@/core/records/organization'
import type { UserProfile } from '@/core/records/user'
import type { Reader } from '../database/contract'
import { type Actor, officesOf } from './actor'
import { recordsIn } from './fields'
import type { Attempt } from './rulesFor'

/** More than the largest structure has. */
const mostAtOnce = 2000

export interface Surroundings {
  structure: Stored<Struktura> | null
  offices: string[]
  /** The profiles of everybody in them. */
  people: Condition
}

export async function surroundingsOf(me: Actor, documents: Pick<Reader, 'find'>): Promise<Surroundings> {
  const structure = me.structure ?? (await structureOfOffice(me, documents))
  const offices = structure ? officesOf(structure) : me.office ? [me.office] : []
  const people = anyOf(where('orgId', 'in', offices), !!structure && where('strukturaId', '==', structure.id))
  return { structure, offices, people }
}

async function structureOfOffice(me: Actor, documents: Pick<Reader, 'find'>): Promise<Stored<Struktura> | null> {
  const id = me.organization?.strukturaId
  const structure = id ? await documents.find<Struktura>([structuresCollection, id]) : null
  return officesOf(structure).includes(me.orgId) ? structure : null
}

/**
 * Whether he works with each of these people. Asked about everybody whom a write adds to something that reaches them: a
 * calendar, a list, a phone.
 */
export async function worksWith(
  me: Actor,
  emails: readonly unknown[],
  write: Pick<Attempt, 'before' | 'list'>,
): Promise<boolean> {
  const contacts = recordsIn(me.profile?.externalContacts).map(({ email }) => toLowerTrimmed(email))
  const known = new Set([me.email, ...me.advisersServed().map(({ bossEmail }) => bossEmail), ...contacts])
  const others = [...new Set(emails.map(toLowerTrimmed))].filter((email) => !known.has(email))
  if (others.length === 0) return true
  if (others.length > mostAtOnce) return false

  const { people } = await surroundingsOf(me, { find: write.before })
  const found = await write.list<UserProfile>(dataPath(usersCollection), [people, where('email', 'in', others)])
  const addresses = new Set(found.map(({ email }) => toLowerTrimmed(email)))
  return others.every((email) => addresses.has(email))
}
