// Nobody would call whoever leaves his contact in an office that all have left, so it is closed. The next one to work there
// opens it again.
import { where } from '@/core/database/documents'
import { dataPath, organizationPath, usersCollection } from '@/core/database/paths'
import { isRealOfficeId } from '@/core/people/roles'
import type { Organization } from '@/core/records/organization'
import type { UserProfile } from '@/core/records/user'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

type FollowerTransaction = Parameters<NonNullable<Follower['follow']>>[1]

async function setClosed(tx: FollowerTransaction, orgId: string, isClosed: boolean): Promise<void> {
  const office = await tx.find<Organization>(organizationPath(orgId))
  if (office && (office.status === 'closed') !== isClosed) {
    tx.update(organizationPath(orgId), { status: isClosed ? 'closed' : 'active' })
  }
}

const followPeople: Follower<UserProfile> = {
  collection: `D/${usersCollection}`,
  copyFormat: null,
  async follow({ id, before, after }, tx) {
    if (!after) return
    const [from, to] = [before?.orgId, after.orgId]
    const isNew = from !== to || before?.isBlocked
    if (isNew && !after.isBlocked && to && isRealOfficeId(to)) await setClosed(tx, to, false)
    if (from === to || !from || !isRealOfficeId(from)) return
    const staff = await tx.list<UserProfile>(dataPath(usersCollection), [where('orgId', '==', from)])
    if (!staff.some((person) => person.id !== id && !person.isBlocked)) await setClosed(tx, from, true)
  },
}

export default job({ followers: [followPeople] })
