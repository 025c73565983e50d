// When an account is deleted, the bonus money that its person has not spent goes back to the pools that gave it.
import { usersCollection } from '@/core/database/paths'
import type { UserProfile } from '@/core/records/user'
import type { Follower } from '../database/contract'
import { giveBackAll } from '../money/pools'
import { enqueue } from './frame/enqueue'
import { job } from './frame/job'

type Leaver = Parameters<typeof giveBackAll>[1]

const followDeletions: Follower<UserProfile> = {
  collection: `D/${usersCollection}`,
  copyFormat: null,
  follow({ id: uid, before, after }, tx) {
    if (before && !after) enqueue(tx, 'bonusesOfLeaver', { uid, email: before.email } satisfies Leaver)
  },
}

export default job<Leaver>({
  followers: [followDeletions],
  work: ({ documents, payload }) => giveBackAll(documents, payload),
})
