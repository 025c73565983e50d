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

/** Where somebody works who can sign in. */
function workplaceOf(person: UserProfile | null): string | null {
  return person && !person.isBlocked && isRealOfficeId(person.orgId) ? person.orgId! : null
}

const followPeople: Follower<UserProfile> = {
  collection: `D/${usersCollection}`,
  copyFormat: null,
  async follow({ before, after }, tx) {
    const [from, to] = [before, after].map(workplaceOf)
    if (from === to) return
    if (to) await setClosed(tx, to, false)
    if (!from) return
    const staff = await tx.list<UserProfile>(dataPath(usersCollection), [where('orgId', '==', from)])
    if (!staff.some(workplaceOf)) await setClosed(tx, from, true)
  },
}

export default job({ followers: [followPeople] })
