// Whoever joined an office before his clients could come along leaves them there when his account is deleted: under the
// office in which he was alone nobody would find them.
import { userPath, usersCollection } from '@/core/database/paths'
import { isRealOfficeId } from '@/core/people/roles'
import type { UserProfile } from '@/core/records/user'
import type { Follower } from '../database/contract'
import type { Mover } from '../lifecycle/lifecycle'
import { moveClients } from '../lifecycle/moveRecords'
import { enqueue } from './frame/enqueue'
import { job } from './frame/job'

const noteLeaver: Follower<UserProfile> = {
  collection: `D/${usersCollection}`,
  copyFormat: null,
  follow({ id: uid, before, after }, tx) {
    const orgId = before?.orgId
    if (after || !before?.email || !orgId || !isRealOfficeId(orgId)) return
    enqueue(tx, 'clientsOfLeaver', { uid, email: before.email, from: orgId, to: orgId })
  },
}

export default job<Mover>({
  followers: [noteLeaver],
  async work({ documents, payload }) {
    if (!(await documents.find(userPath(payload.uid)))) await moveClients(documents, payload)
  },
})
