import { allOf, arrayRemove, not, where } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { dataPath, globalCalendarCollection, usersCollection } from '@/core/database/paths'
import type { GlobalEvent } from '@/core/records/calendar'
import type { UserProfile } from '@/core/records/user'
import { warsawToday } from '@/core/time/today'
import type { Documents } from '../database/contract'
import type { Leaver } from './lifecycle'

/**
 * What he has planned with colleagues is the first one's who can still sign in: else nobody could move or cancel it. What
 * is over would only be hers to catch up on. Her assistants go on seeing that she is busy, and not what she was invited to.
 */
export async function passMeetingsOn(documents: Documents, { email }: Pick<Leaver, 'email'>): Promise<void> {
  const isOpen = allOf(where('user', '==', email), not(where('completed', '==', true)))
  for (const entry of await documents.list<GlobalEvent>(dataPath(globalCalendarCollection), [isOpen])) {
    const { id, date, endDate, participants } = entry
    if (!participants?.length || (endDate || date) < warsawToday()) continue
    const invited = where('email', 'in', participants)
    const people = await documents.list<UserProfile>(dataPath(usersCollection), [invited])
    const present = people.filter(({ isBlocked }) => !isBlocked).map((person) => toLowerTrimmed(person.email))
    const user = participants.find((guest) => present.includes(guest))
    const path = dataPath(globalCalendarCollection, id)
    if (user) await documents.update(path, { user, participants: arrayRemove(user), hideFromSecretariat: true })
  }
}
