// Whoever deletes his account leaves his clients in the office. Should he come back there under the same address, which
// they still bear, at once or after working elsewhere, they are his again, with his goals, his referrers, his own deadlines,
// his licences and all that he has sold to clients who are there. A new colleague who gets his address has the clients alone.
import { type Data, limitTo, not, where } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { onlyFields } from '@/core/database/storedValues'
import {
  agentLicencesCollection,
  formerSalesCollection,
  formerSalesId,
  goalsCollection,
  hardDeadlinesCollection,
  idCeluAgenta,
  leadIndexCollection,
  leadPath,
  leadsCollection,
  loginHistoryCollection,
  referralsCollection,
  referrersCollection,
  userPath,
  usersCollection,
} from '@/core/database/paths'
import { namesAgree } from '@/core/people/people'
import { isRealOfficeId } from '@/core/people/roles'
import { withEachPolicy } from '@/core/policies/policies'
import type { CelSprzedazy } from '@/core/records/goal'
import type { LeadFields } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import type { UprawnieniaAgenta } from '@/core/records/team'
import type { LoginHistoryEntry, UserProfile } from '@/core/records/user'
import { withoutFields } from '../access/fields'
import { ownerOf } from '../access/leads/findOwner'
import type { Documents, Follower } from '../database/contract'
import { enqueue } from './frame/enqueue'
import { job } from './frame/job'

interface Returner {
  uid: string
  email: string
  orgId: string
  /** At that moment, as the office has entered him or whoever moves him there has read it: later he can change it himself. */
  name?: string
}

const clientsLeftBy = ({ uid, email, orgId }: Returner) => [
  where('agentEmail', '==', email),
  where('orgId', '==', orgId),
  not(where('agentUid', '==', uid)),
]

const formerSignIns = ({ uid, email, orgId }: Returner) => [
  where('orgId', '==', orgId),
  where('email', '==', email),
  not(where('uid', '==', uid)),
]

const noteReturner: Follower<UserProfile> = {
  collection: `D/${usersCollection}`,
  copyFormat: null,
  async follow({ id: uid, before, after }, tx) {
    const [email, orgId] = [toLowerTrimmed(after?.email), after?.orgId]
    if (before?.orgId === orgId || !email || !orgId || !isRealOfficeId(orgId)) return
    const returner: Returner = { uid, email, orgId, name: after?.name }
    const [left] = await tx.list([leadIndexCollection], [...clientsLeftBy(returner), limitTo(1)])
    const [signIn] = await tx.list([loginHistoryCollection], [...formerSignIns(returner), limitTo(1)])
    if (left || signIn) enqueue(tx, 'clientsOfReturner', returner)
  },
}

/** By the names under which accounts that are gone were signed in to. */
async function formerUids(documents: Documents, returner: Returner): Promise<Set<string>> {
  const signIns = await documents.list<LoginHistoryEntry>([loginHistoryCollection], formerSignIns(returner))
  // Without a profile an entry has the address for a name.
  const his = signIns.filter(({ name }) => name !== returner.email && namesAgree(name, returner.name))
  const own = new Set(his.flatMap(({ uid }) => uid || []))
  for (const uid of own) if (await documents.find(userPath(uid))) own.delete(uid)
  return own
}

/** With another goal of this month for the same person the office would count two. */
async function takeGoals(documents: Documents, formerUid: string, { uid, orgId }: Returner): Promise<void> {
  const ofFormer = [where('agentUid', '==', formerUid), where('orgId', '==', orgId)]
  for (const { id, ...goal } of await documents.list<CelSprzedazy>([goalsCollection], ofFormer)) {
    const path = [goalsCollection, idCeluAgenta(uid, goal.miesiac)]
    await documents.transaction(async (tx) => {
      if (!(await tx.find(path))) tx.set(path, { ...goal, agentUid: uid })
      tx.delete([goalsCollection, id])
    })
  }
}

/** Unless he has others by now. */
async function takeLicences(documents: Documents, formerUid: string, { uid, orgId }: Returner): Promise<void> {
  const [former, own] = [formerUid, uid].map((id) => [agentLicencesCollection, id])
  await documents.transaction(async (tx) => {
    const kept = await tx.find<UprawnieniaAgenta>(former)
    if (kept?.orgId !== orgId || (await tx.find(own))) return
    tx.set(own, { ...withoutFields(kept, ['id', 'agentName']), agentUid: uid })
    tx.delete(former)
  })
}

const soldAgainBy = (uid: string, formerUid: string, lead: LeadFields) => {
  const withSeller = <T extends Pick<Policy, 'soldBy'>>(sold: T) =>
    sold.soldBy === formerUid ? { ...sold, soldBy: uid } : sold
  return onlyFields(withSeller(withEachPolicy(lead, withSeller)), ['soldBy', 'policies', 'activePolicy'])
}

/** To clients whom a colleague had got before. */
async function takeFormerSales(documents: Documents, formerUid: string, { uid, orgId }: Returner): Promise<void> {
  const his = [where('seller', '==', formerUid), where('orgId', '==', orgId)]
  for (const id of await documents.ids([formerSalesCollection], his)) {
    const path = leadPath(id.slice(0, -formerSalesId('', formerUid).length))
    await documents.transaction(async (tx) => {
      const lead = await tx.find<LeadFields>(path)
      if (lead) tx.update(path, soldAgainBy(uid, formerUid, lead))
    })
  }
}

/** Those of clients go with them. */
async function takeMatters(documents: Documents, formerUid: string, { uid, orgId }: Returner): Promise<void> {
  const ofOffice = where('orgId', '==', orgId)
  const matters = [
    { collection: referrersCollection, owner: 'agentUid', which: ofOffice },
    { collection: referralsCollection, owner: 'agentUid', which: ofOffice },
    { collection: hardDeadlinesCollection, owner: 'ownerUid', which: where('leadId', '==', null) },
  ]
  for (const { collection, owner, which } of matters) {
    for (const id of await documents.ids([collection], [where(owner, '==', formerUid), which])) {
      await documents.transaction(async (tx) => {
        const matter = await tx.find<Data>([collection, id])
        if (matter?.[owner] === formerUid) tx.update([collection, id], { [owner]: uid })
      })
    }
  }
}

export default job<Returner>({
  followers: [noteReturner],
  async work({ documents, payload }) {
    const { uid, email } = payload
    const own = await formerUids(documents, payload)
    for (const formerUid of own) {
      await takeGoals(documents, formerUid, payload)
      await takeMatters(documents, formerUid, payload)
      await takeLicences(documents, formerUid, payload)
      await takeFormerSales(documents, formerUid, payload)
    }
    for (const id of await documents.ids([leadsCollection], clientsLeftBy(payload))) {
      await documents.transaction(async (tx) => {
        const lead = await tx.find<LeadFields>(leadPath(id))
        const { agentUid, agentEmail } = ownerOf(lead)
        if (!lead || agentEmail !== email || !agentUid || (await tx.find(userPath(agentUid)))) return
        tx.update(leadPath(id), { agentUid: uid, ...(own.has(agentUid) && soldAgainBy(uid, agentUid, lead)) })
      })
    }
  },
})
