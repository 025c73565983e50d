// The system's owner hears of a request to close an office.
import { organizationsCollection } from '@/core/paths'
import { officeName } from '@/core/people/officeName'
import type { Organization } from '@/core/records/organization'
import { SUPER_ADMIN_EMAIL } from '@/core/settings'
import { translate } from '@/core/text'
import type { Follower } from '../database/contract'
import { tellPerson } from '../tellPerson'
import { job } from './frame/job'

const followRequests: Follower<Organization> = {
  collection: organizationsCollection,
  copyFormat: null,
  tellsPeople: true,
  follow({ id, before, after }, tx) {
    if (after?.status !== 'deletion_requested' || before?.status === 'deletion_requested') return
    const values = { office: officeName({ ...after, id }), who: after.deletedBy ?? '' }
    tellPerson(tx, SUPER_ADMIN_EMAIL, translate('server.closingRequested', values))
  },
}

export default job({ followers: [followRequests] })
