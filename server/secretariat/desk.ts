import { userPath } from '@/core/database/paths'
import { officeIdOf } from '@/core/people/roles'
import type { UserProfile } from '@/core/records/user'
import type { Reader } from '../database/contract'
import { assistantsOf } from './assistantUidsOf'

/** An adviser with those who serve him. */
export interface Desk {
  /** He hasn't left the office. */
  isThere: boolean
  isStaffed: boolean
  /** `person` is a uid or an e-mail. */
  isServedBy(person: unknown): boolean
}

export async function deskOf(documents: Reader, uid: string, orgId: string, now = new Date()): Promise<Desk> {
  const profile = uid ? await documents.find<UserProfile>(userPath(uid)) : null
  const assistants = profile ? await assistantsOf(documents, uid, now) : []
  return {
    isThere: !!profile && !profile.isBlocked && officeIdOf(profile) === officeIdOf({ orgId }),
    isStaffed: assistants.length > 0,
    isServedBy: (person) =>
      !!person &&
      assistants.some(({ assistantUid, assistantEmail }) => [assistantUid, assistantEmail].includes(`${person}`)),
  }
}

/**
 * What becomes of an adviser's order when its client gets another one: `holder` is whoever has it in hand. It goes along
 * as it is, or free for whoever takes it; or it stays where it is, since with the new adviser nobody would see it.
 */
export function wayOfOrder(holder: unknown, from: Desk, to: Desk): 'along' | 'free' | 'stays' {
  if (to.isServedBy(holder)) return 'along'
  const isFree = !from.isServedBy(holder)
  if (isFree && to.isStaffed) return 'free'
  return from.isThere ? 'stays' : 'free'
}
