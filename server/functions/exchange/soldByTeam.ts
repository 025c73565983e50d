import { documentIdIn, where } from '@/core/database/documents'
import { marketLeadId } from '@/core/leads/marketLeads'
import { dataPath, leadIndexCollection, usersCollection } from '@/core/paths'
import { nazwaLubEmail } from '@/core/people/people'
import type { SoldByTeam } from '@/core/records/exchange'
import type { LeadIndexRecord } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import { type MarketPurchase, purchasesCollection } from '../../exchange/marketRecords'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'

/**
 * Whom a manager's people have sold on the exchange: he may have what stayed in his office erased. Of each he learns what
 * the seller sees.
 */
export default serverFunction({
  caller: 'signed-in',
  async handle({ caller, documents }): Promise<{ sold: SoldByTeam[] }> {
    const manager = caller.visits ?? caller
    if (!manager.managedOffice) throw new Refusal(403, say('server.noRight'))
    const ofOffice = [where('orgId', '==', manager.managedOffice)]
    const team = (await documents.list<UserProfile>(dataPath(usersCollection), ofOffice)).filter(
      ({ id }) => id !== manager.uid,
    )
    const bySeller = where('sellerUid', 'in', [...team.map(({ id }) => id), '-'])
    const sales = (await documents.list<MarketPurchase>([purchasesCollection], [bySeller])).filter(
      ({ sellerForgotAt }) => !sellerForgotAt,
    )
    const ids = sales.map(({ listingId }) => marketLeadId(listingId))
    const cards =
      ids.length > 0 ? await documents.list<LeadIndexRecord>([leadIndexCollection], [documentIdIn(ids)]) : []
    const sold = sales.map(({ id, listingId, sellerUid, at }) => {
      const card = cards.find((one) => one.id === marketLeadId(listingId) && one.purchasedAt === at)
      const seller = nazwaLubEmail(team.find((person) => person.id === sellerUid))
      return { id, seller, at, name: card?.name ?? '', phone: card?.phone ?? '' }
    })
    return { sold: sold.toSorted((a, b) => b.at.localeCompare(a.at)) }
  },
})
