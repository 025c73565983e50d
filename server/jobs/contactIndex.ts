// A rule cannot look into a list of records, so each profile also holds the bare uids of its contacts.
import { usersCollection } from '@/core/database/paths'
import type { UserProfile } from '@/core/records/user'
import { recordsIn } from '../access/fields'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

const listContacts: Follower<UserProfile> = {
  collection: `D/${usersCollection}`,
  copyFormat: 1,
  complete({ after }) {
    const { contactUids: _written, ...profile } = after
    const contactUids = recordsIn(profile.externalContacts).map(({ uid }) => uid)
    return contactUids.length > 0 ? { ...profile, contactUids } : profile
  },
}

export default job({ followers: [listContacts] })
