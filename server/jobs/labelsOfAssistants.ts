// Labels that an assistant gives an adviser's clients are his. In earlier versions they were hers.
import { arrayUnion, where } from '@/core/database/documents'
import { delegationsCollection, leadIndexCollection, userPath } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import type { Delegation } from '@/core/records/secretariat'
import type { UserProfile } from '@/core/records/user'
import { recordsIn } from '../access/fields'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

const handOver: Follower<Delegation> = {
  collection: delegationsCollection,
  copyFormat: 1,
  async follow({ before, after }, tx, authorUid) {
    if (before || authorUid || after?.status !== 'active') return
    const { bossUid, assistantUid } = after
    const [boss, assistant] = [
      await tx.find<UserProfile>(userPath(bossUid)),
      await tx.find<UserProfile>(userPath(assistantUid)),
    ]
    const known = new Set(recordsIn(boss?.labels).map(({ id }) => id))
    const hers = recordsIn(assistant?.labels).filter(({ id }) => !known.has(id))
    if (!boss || hers.length === 0) return
    const clients = await tx.list<LeadFields>([leadIndexCollection], [where('agentUid', '==', bossUid)])
    const worn = new Set(clients.flatMap(({ labelIds }) => labelIds ?? []))
    const given = hers.filter(({ id }) => worn.has(id))
    if (given.length > 0) tx.update(userPath(bossUid), { labels: arrayUnion(...given) })
  },
}

export default job({ followers: [handOver] })
