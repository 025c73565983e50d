// Whoever puts his insurers right in a needs analysis does so in words. Claims would go on by the list that he chose before.
import { usersCollection } from '@/core/database/paths'
import type { UserProfile } from '@/core/records/user'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

const dropOldList: Follower<UserProfile> = {
  collection: `D/${usersCollection}`,
  copyFormat: 1,
  follow({ path, after }, tx) {
    const { status, towarzystwaLista: list = [], towarzystwa } = after?.idd ?? {}
    if (status === 'broker' || list.length === 0 || !towarzystwa || towarzystwa === list.join(', ')) return
    tx.update(path, { idd: { ...after!.idd, towarzystwaLista: [] } })
  },
}

export default job({ followers: [dropOldList] })
