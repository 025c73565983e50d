// Whoever deletes his account leaves his clients in the office. Should he come back there under the same address, which
// they still bear, they are his again.
import { limitTo, not, where } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/emails'
import { leadIndexCollection, leadPath, leadsCollection, userPath, usersCollection } from '@/core/paths'
import { isRealOfficeId } from '@/core/people/roles'
import type { LeadFields } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import { ownerOf } from '../access/leads/findOwner'
import type { Follower } from '../database/contract'
import { enqueue } from './frame/enqueue'
import { job } from './frame/job'

interface Returner {
  uid: string
  email: string
  orgId: string
}

const clientsLeftBy = ({ uid, email, orgId }: Returner) => [
  where('agentEmail', '==', email),
  where('orgId', '==', orgId),
  not(where('agentUid', '==', uid)),
]

const noteReturner: Follower<UserProfile> = {
  collection: `D/${usersCollection}`,
  copyFormat: null,
  async follow({ id: uid, before, after }, tx) {
    const [email, orgId] = [toLowerTrimmed(after?.email), after?.orgId]
    if (before || !email || !orgId || !isRealOfficeId(orgId)) return
    const returner: Returner = { uid, email, orgId }
    const [left] = await tx.list([leadIndexCollection], [...clientsLeftBy(returner), limitTo(1)])
    if (left) enqueue(tx, 'clientsOfReturner', returner)
  },
}

export default job<Returner>({
  followers: [noteReturner],
  async work({ documents, payload }) {
    const { uid, email } = payload
    for (const id of await documents.ids([leadsCollection], clientsLeftBy(payload))) {
      await documents.transaction(async (tx) => {
        const { agentUid, agentEmail } = ownerOf(await tx.find<LeadFields>(leadPath(id)))
        if (agentEmail !== email || !agentUid || (await tx.find(userPath(agentUid)))) return
        tx.update(leadPath(id), { agentUid: uid })
      })
    }
  },
})
