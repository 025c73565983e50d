// Whoever names a client's adviser in his place stays himself. Earlier versions took whom he had named last for himself.
import { toLowerTrimmed } from '@/core/contact/emails'
import { type Stored, where } from '@/core/database/documents'
import { dataPath, needsAnalysesCollection, usersCollection } from '@/core/database/paths'
import { profilIdd, type WersjaApk } from '@/core/needs/needsDocument'
import { namesAgree } from '@/core/people/people'
import type { UserProfile } from '@/core/records/user'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

const bringBack: Follower<UserProfile> = {
  collection: `D/${usersCollection}`,
  copyFormat: 1,
  async follow({ id, path, before, after }, tx) {
    const { name = '', email, orgId = '', idd } = after ?? {}
    const named = idd?.imieNazwisko
    if (before || !named || idd.colleagues || namesAgree(name, named)) return

    const office = await tx.list<Stored<UserProfile>>(dataPath(usersCollection), [where('orgId', '==', orgId)])
    const colleague = office.find((person) => person.id !== id && namesAgree(person.name, named))
    async function newestFor(agentUid: string): Promise<WersjaApk | undefined> {
      const versions = await tx.list<WersjaApk>([needsAnalysesCollection], [where('agentUid', '==', agentUid)])
      const his = versions.filter(({ createdBy }) => createdBy === toLowerTrimmed(email))
      return his.toSorted((a, b) => b.zatwierdzono.localeCompare(a.zatwierdzono))[0]
    }
    const [last, own] = [colleague && (await newestFor(colleague.id)), await newestFor(id)]
    if (!colleague || last?.dane.agent.imieNazwisko !== named || (own && own.zatwierdzono > last.zatwierdzono)) return

    const { status, towarzystwaLista = [] } = idd
    const unnamed = {
      ...(status === 'broker' && { status }),
      towarzystwaLista,
      colleagues: { [colleague.id]: last.dane.agent },
    }
    const himself = { uid: id, name, idd: unnamed }
    tx.update(path, { idd: own ? profilIdd(own.dane.agent, himself, himself) : unnamed })
  },
}

export default job({ followers: [bringBack] })
