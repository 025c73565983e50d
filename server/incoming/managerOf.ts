import { type Stored, where } from '@/core/database/documents'
import { dataPath, usersCollection } from '@/core/database/paths'
import { czyRolaMenadzera, isRealOfficeId, roleMenadzerskie } from '@/core/people/roles'
import type { UserProfile } from '@/core/records/user'
import type { Reader } from '../database/contract'
import { absencesOn } from './whoIsThere'

/**
 * Sees to a client who has no adviser, or one who has left. A director has other offices too, and only steps in where
 * there is none. With a day, rather one who is there.
 */
export async function managerOf(
  documents: Pick<Reader, 'list'>,
  orgId: string | undefined,
  day?: string,
): Promise<Stored<UserProfile> | null> {
  if (!orgId || !isRealOfficeId(orgId)) return null
  const staff = await documents.list<UserProfile>(dataPath(usersCollection), [where('orgId', '==', orgId)])
  const inCharge = staff.filter((person) => czyRolaMenadzera(person) && !person.isBlocked)
  const own = inCharge.filter(({ strukturaId }) => !strukturaId)
  const away = day ? await absencesOn(documents, day, where('orgId', '==', orgId)) : []
  const there = inCharge.filter(({ id }) => !away.some(({ userUid }) => userUid === id))
  const choices = [own.filter((person) => there.includes(person)), there, own, inCharge]
  const managers = choices.find((some) => some.length > 0) ?? []
  return managers.find(({ role }) => role === roleMenadzerskie[0]) ?? managers[0] ?? null
}
