import type { Account } from '@/core/accountWords'
import { userPath } from '@/core/paths'
import type { UserProfile } from '@/core/records/user'
import { db, listenDocument } from '@/platform/database'
import { mergeUser } from '../session/mergeUser'
import { standingOf } from '../session/standingOf'
import { listenToLeadIndex } from './listenToLeadIndex'

/**
 * Asks for the leads while the code of the main interface is still on its way. A list stays open for a few seconds
 * after its last listener has left, and that is where the root finds it.
 */
export function openLeadsAhead(account: Account): void {
  const leaveProfile = listenDocument<UserProfile>(db, userPath((account.visit ?? account).uid), ({ record }) => {
    leaveProfile()
    if (!record) return
    const user = mergeUser(account, record)
    const leaveLeads = listenToLeadIndex({ ...user, ...standingOf(user, account) }, false, () => leaveLeads())
  })
}
