// Whoever no longer works with a colleague is no longer invited to what that one has planned. Else he would go on reading
// whatever is written there, and couldn't even take it out of his calendar.
import { anyOf, arrayRemove, not, where, type Writer } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { dataPath, globalCalendarCollection, organizationsCollection, usersCollection } from '@/core/database/paths'
import { officeIdOf } from '@/core/people/roles'
import type { GlobalEvent } from '@/core/records/calendar'
import type { Organization } from '@/core/records/organization'
import type { UserProfile } from '@/core/records/user'
import { msPerDay } from '@/core/time/days'
import { warsawToday } from '@/core/time/today'
import { actorOf } from '../access/identify'
import { worksWith } from '../access/people'
import type { Follower, Reader } from '../database/contract'
import { enqueue } from './frame/enqueue'
import { job } from './frame/job'

/** A person who has changed offices, or an office that has left its structure with all its people. */
type Parted = { email: string } | { orgId: string }

/**
 * A day later: two offices are joined person by person, and a slip is put right soon. Whoever works together again by then
 * has lost no meeting.
 */
const askTomorrow = (tx: Writer, parted: Parted) => enqueue(tx, 'guestsOfLeaver', parted, Date.now() + msPerDay)

const followPeople: Follower<UserProfile> = {
  collection: `D/${usersCollection}`,
  copyFormat: null,
  follow({ before, after }, tx) {
    if (!before || !after || officeIdOf(before) === officeIdOf(after)) return
    askTomorrow(tx, { email: toLowerTrimmed(after.email) })
  },
}

const followOffices: Follower<Organization> = {
  collection: organizationsCollection,
  // The invitations of those who had left before.
  copyFormat: 1,
  follow({ id, before, after }, tx) {
    const hasLeft = before?.strukturaId && before.strukturaId !== after?.strukturaId
    if (after && (!before || hasLeft)) askTomorrow(tx, { orgId: id })
  },
}

async function peopleAt(documents: Reader, field: 'orgId' | 'email', values: readonly string[]) {
  const people = await documents.list<UserProfile>(dataPath(usersCollection), [where(field, 'in', values)])
  return people.map((one) => ({ uid: one.id, email: toLowerTrimmed(one.email), office: officeIdOf(one) }))
}

export default job<Parted>({
  followers: [followPeople, followOffices],
  async work({ documents, now, payload }) {
    const staff =
      'orgId' in payload ? (await peopleAt(documents, 'orgId', [payload.orgId])).map(({ email }) => email) : []
    const leavers = 'email' in payload ? [payload.email] : staff
    if (leavers.length === 0) return
    const concerned = anyOf(
      ...leavers.map((email) => where('participants', 'array-contains', email)),
      where('user', 'in', staff),
    )
    const entries = await documents.list<GlobalEvent>(dataPath(globalCalendarCollection), [
      concerned,
      not(where('completed', '==', true)),
    ])
    const stored = { before: documents.find.bind(documents), list: documents.list.bind(documents) }
    const ahead = entries.filter(({ date, endDate }) => (endDate || date) >= warsawToday(now.getTime()))

    for (const organiser of await peopleAt(documents, 'email', [...new Set(ahead.map(({ user }) => user))])) {
      const own = ahead.filter(({ user }) => user === organiser.email)
      const me = await actorOf(organiser, documents, now)
      // A poll also leaves the names of people without an account here.
      const guests = await peopleAt(documents, 'email', [
        ...new Set(own.flatMap(({ participants }) => participants ?? [])),
      ])
      for (const { email, office } of guests) {
        if (!staff.includes(organiser.email) && !leavers.includes(email)) continue
        if (await worksWith(me, [email], stored)) continue
        // What somebody who has changed offices had planned with his colleagues stays theirs.
        const invited = own.filter(({ orgId, participants }) => orgId !== office && participants?.includes(email))
        await documents.batch((batch) => {
          for (const { id } of invited)
            batch.update(dataPath(globalCalendarCollection, id), { participants: arrayRemove(email) })
        })
      }
    }
  },
})
