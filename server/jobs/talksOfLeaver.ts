// A talk that a manager has planned with somebody who is no longer of his office takes nobody's hour.
import { limitTo, where } from '@/core/database/documents'
import { oneToOneTalksCollection, userPath, usersCollection } from '@/core/database/paths'
import type { Rozmowa1na1 } from '@/core/records/team'
import type { UserProfile } from '@/core/records/user'
import { nowIso, warsawToday } from '@/core/time/today'
import type { Follower } from '../database/contract'
import { afterSlips, enqueue } from './frame/enqueue'
import { job } from './frame/job'

interface Leaver {
  uid: string
}

const plannedWith = (uid: string) => [where('agentUid', '==', uid), where('status', '==', 'zaplanowana')]

const noteLeaver: Follower<UserProfile> = {
  collection: `D/${usersCollection}`,
  // The talks of those who had left before.
  copyFormat: 1,
  async follow({ id: uid, before, after }, tx) {
    const isSame = before?.orgId === after?.orgId && !!before?.isBlocked === !!after?.isBlocked
    if (isSame) return
    const [planned] = await tx.list([oneToOneTalksCollection], [...plannedWith(uid), limitTo(1)])
    if (planned) enqueue(tx, 'talksOfLeaver', { uid } satisfies Leaver, afterSlips())
  },
}

export default job<Leaver>({
  followers: [noteLeaver],
  async work({ documents, now, payload: { uid } }) {
    const person = await documents.find<UserProfile>(userPath(uid))
    const planned = await documents.list<Rozmowa1na1>([oneToOneTalksCollection], plannedWith(uid))
    for (const { id, orgId, termin } of planned) {
      const isOfHisOffice = !!person && !person.isBlocked && person.orgId === orgId
      // One that is over may have taken place.
      if (isOfHisOffice || termin < warsawToday(now.getTime())) continue
      await documents.update([oneToOneTalksCollection, id], { status: 'odwolana', zaktualizowano: nowIso() })
    }
  },
})
