// Whoever leaves an office keeps his goals there up to this month, in which he has still sold, and none of later ones.
import { where } from '@/core/database/documents'
import { hasGoalIn } from '@/core/people/goalRules'
import { goalsCollection, usersCollection } from '@/core/database/paths'
import { isRealOfficeId } from '@/core/people/roles'
import type { CelSprzedazy } from '@/core/records/goal'
import type { UserProfile } from '@/core/records/user'
import { nowIso } from '@/core/time/today'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

const endGoals: Follower<UserProfile> = {
  collection: `D/${usersCollection}`,
  copyFormat: null,
  async follow({ id: uid, before, after }, tx) {
    // Whoever has worked alone leaves nobody: his goals come along.
    if (!before || !isRealOfficeId(before.orgId) || before.orgId === after?.orgId) return
    const left = { isBlocked: true, blockedAt: before.isBlocked ? before.blockedAt : nowIso() }
    for (const { id, orgId, miesiac } of await tx.list<CelSprzedazy>([goalsCollection], [where('agentUid', '==', uid)]))
      if (orgId === before.orgId && !hasGoalIn(miesiac, left)) tx.delete([goalsCollection, id])
  },
}

export default job({ followers: [endGoals] })
