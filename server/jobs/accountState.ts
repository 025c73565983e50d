// Blocking or deleting a profile shuts its login. Otherwise a deleted user could sign up again and still own his leads.
import { usersCollection } from '@/core/database/paths'
import type { UserProfile } from '@/core/records/user'
import { nowIso } from '@/core/time/today'
import { accountStatePath, type AccountState } from '../accounts/session'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

const shutLogin: Follower<UserProfile> = {
  collection: `D/${usersCollection}`,
  copyFormat: null,
  complete: ({ before, after }) => (after.isBlocked && !before?.isBlocked ? { ...after, blockedAt: nowIso() } : after),
  follow({ id, before, after }, tx) {
    const disabled = !after || !!after.isBlocked
    const hasChanged = after ? disabled !== !!before?.isBlocked : !!before
    if (!hasChanged) return
    const now = Date.now()
    const state: AccountState = {
      disabled,
      changedAt: now,
      ...(disabled && { sessionsEndedAt: now }),
      ...(!after && { blockedAt: (before?.isBlocked && before.blockedAt) || nowIso(now) }),
    }
    tx.set(accountStatePath(id), state, { merge: true })
  },
}

export default job({ followers: [shutLogin] })
