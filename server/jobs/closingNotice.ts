// The system's owner hears of a request to close an office.
import { where } from '@/core/database/documents'
import { dataPath, organizationsCollection, usersCollection } from '@/core/database/paths'
import { officeName } from '@/core/people/officeName'
import type { Organization } from '@/core/records/organization'
import type { UserProfile } from '@/core/records/user'
import { SUPER_ADMIN_EMAIL } from '@/core/settings'
import type { Follower } from '../database/contract'
import { sayTo } from '../say'
import { tellPerson } from '../tellPerson'
import { job } from './frame/job'

const followRequests: Follower<Organization> = {
  collection: organizationsCollection,
  copyFormat: null,
  tellsPeople: true,
  async follow({ id, before, after }, tx) {
    if (after?.status !== 'deletion_requested' || before?.status === 'deletion_requested') return
    const values = { office: officeName({ ...after, id }), who: after.deletedBy ?? '' }
    const [owner] = await tx.list<UserProfile>(dataPath(usersCollection), [where('email', '==', SUPER_ADMIN_EMAIL)])
    tellPerson(tx, SUPER_ADMIN_EMAIL, sayTo(owner)('server.closingRequested', values))
  },
}

export default job({ followers: [followRequests] })
