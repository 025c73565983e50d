// Keeps what hangs on a hired candidate in step with his card: his place on the bench, the request for his account, and
// the account itself.
import { limitTo, type Stored, where } from '@/core/database/documents'
import { poprawnyEmail, toLowerTrimmed } from '@/core/contact/emails'
import {
  agentRequestsCollection,
  candidatesCollection,
  loginHistoryCollection,
  userPath,
  usersCollection,
} from '@/core/database/paths'
import { namesAgree } from '@/core/people/people'
import type { Kandydat, KontoAgenta } from '@/core/records/recruitment'
import type { UserProfile } from '@/core/records/user'
import { nowIso } from '@/core/time/today'
import type { Follower } from '../database/contract'
import type { AgentRequest } from '../teams/agentRequests'
import { agentName } from '../teams/newAgents'
import { job } from './frame/job'

const mayGetAccount = ({ etap, kontoAgenta, email }: Kandydat) =>
  etap === 'przyjety' && !kontoAgenta && poprawnyEmail(email)

const keepRequest: Follower<Kandydat> = {
  collection: candidatesCollection,
  copyFormat: 1,
  complete({ after }) {
    const { lawka, wniosekAgenta, odmowaKonta, ...rest } = after
    const isAskedFor = wniosekAgenta && mayGetAccount(after)
    return {
      ...rest,
      ...(lawka && after.etap !== 'przyjety' && { lawka }),
      ...(isAskedFor && { wniosekAgenta }),
      ...(odmowaKonta && !isAskedFor && !after.kontoAgenta && { odmowaKonta }),
    }
  },
  async follow({ id, before, after }, tx) {
    if (before && after && !before.wniosekAgenta) return
    const ofCandidate = where('kandydatId', '==', id)
    for (const request of await tx.list<Stored<AgentRequest>>([agentRequestsCollection], [ofCandidate])) {
      const path = [agentRequestsCollection, request.id]
      const isWaiting = request.stan === 'oczekuje'
      if (after?.wniosekAgenta && isWaiting) {
        const { imie, nazwisko, email, telefon } = after
        tx.update(path, { imie, nazwisko, email, telefon })
      } else if (isWaiting || (!after && request.stan === 'odrzucony')) {
        tx.delete(path)
      }
    }
  },
}

/** Somebody else may have made the account of a hired candidate. */
const joinCard: Follower<UserProfile> = {
  collection: `D/${usersCollection}`,
  copyFormat: null,
  async follow({ id, before, after }, tx) {
    const email = toLowerTrimmed(after?.email)
    if (before || !after || !email) return
    const same = [where('orgId', '==', after.orgId), where('email', '==', email)]
    for (const candidate of await tx.list<Stored<Kandydat>>([candidatesCollection], same)) {
      if (!mayGetAccount(candidate) || !namesAgree(agentName(candidate), after.name)) continue
      const kontoAgenta: KontoAgenta = { uid: id, email, kiedy: nowIso(), kto: after.addedBy ?? email }
      tx.update([candidatesCollection, candidate.id], { kontoAgenta })
    }
  },
}

/**
 * An account that was made for somebody who is then no longer hired shuts, with its invitation, and opens should he be
 * hired after all. Whoever has worked with it is the manager's to switch off: he leaves clients.
 */
const shutUnusedAccount: Follower<Kandydat> = {
  collection: candidatesCollection,
  copyFormat: null,
  async follow({ id, before, after }, tx) {
    const account = after?.kontoAgenta
    const isHired = after?.etap === 'przyjety'
    if (!before || !account || account.istnialo || isHired === (before.etap === 'przyjety')) return
    const profile = await tx.find<UserProfile>(userPath(account.uid))
    if (profile?.orgId !== after.orgId || !!profile.isBlocked !== isHired) return
    // He may have applied again, and been hired, before his first card is put right.
    const same = [where('orgId', '==', after.orgId), where('email', '==', profile.email)]
    const cards = isHired ? [] : await tx.list<Stored<Kandydat>>([candidatesCollection], same)
    if (cards.some((card) => card.id !== id && card.etap === 'przyjety' && card.kontoAgenta?.uid === account.uid))
      return
    // Somebody else may have had his address.
    const his = [
      where('orgId', '==', after.orgId),
      where('email', '==', account.email),
      where('uid', '==', account.uid),
    ]
    if ((await tx.list([loginHistoryCollection], [...his, limitTo(1)])).length === 0)
      tx.update(userPath(account.uid), { isBlocked: !isHired })
  },
}

export default job({ followers: [keepRequest, joinCard, shutUnusedAccount] })
