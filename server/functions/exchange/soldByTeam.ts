/*
 * Lists the sales of a manager's people by casting a wide net and then narrowing it. The query
 * finds sales by today's team and sales made under this office; the filter then keeps those that
 * officeOfSale assigns to it. Names and phones come from the lead index, matched to each sale by
 * listing and time.
 */
import { anyOf, documentIdIn, where } from '@/core/database/documents'
import { marketLeadId } from '@/core/leads/marketLeads'
import { dataPath, leadIndexCollection, usersCollection } from '@/core/database/paths'
import { nazwaLubEmail } from '@/core/people/people'
import type { SoldByTeam } from '@/core/records/exchange'
import type { LeadIndexRecord } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import { type MarketPurchase, purchasesCollection } from '../../exchange/marketRecords'
import { officeOfSale } from '../../exchange/sellersPart'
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
    // During a visit the person visited counts as the manager, so the visitor sees that person's
    // list and not his own.
    const manager = caller.visits ?? caller
    if (!manager.managedOffice) throw new Refusal(403, say('server.noRight'))
    const { managedOffice, uid } = manager
    const team = await documents.list<UserProfile>(dataPath(usersCollection), [where('orgId', '==', managedOffice)])
    // The '-' keeps the list from being empty when the office has no people; the documentIdIn
    // below does the same.
    const ofTeam = where('sellerUid', 'in', [...team.map(({ id }) => id), '-'])
    // Some have left the office since.
    const found = await documents.list<MarketPurchase>(
      [purchasesCollection],
      [anyOf(ofTeam, where('sellerOrgId', '==', managedOffice))],
    )
    // Sellers are read again by the uids found, because the team list lacks those who have since
    // moved to another office.
    const sellers = await documents.list<UserProfile>(dataPath(usersCollection), [
      documentIdIn(['-', ...new Set(found.map(({ sellerUid }) => sellerUid))]),
    ])
    const sellerOf = ({ sellerUid }: MarketPurchase) => sellers.find(({ id }) => id === sellerUid)
    // Left out are sales the seller has had forgotten, the manager's own, and those that belong to
    // another office, such as what a present team member sold elsewhere.
    const sales = found.filter(
      (sale) => !sale.sellerForgotAt && sale.sellerUid !== uid && officeOfSale(sale, sellerOf(sale)) === managedOffice,
    )
    const ids = sales.map(({ listingId }) => marketLeadId(listingId))
    const cards =
      ids.length > 0 ? await documents.list<LeadIndexRecord>([leadIndexCollection], [documentIdIn(ids)]) : []
    const sold = sales.map((sale) => {
      const { id, listingId, at } = sale
      // The listing alone is not enough: the card must also carry this sale's time, or details of
      // another purchase could appear. Without such a card the name and phone stay empty.
      const card = cards.find((one) => one.id === marketLeadId(listingId) && one.purchasedAt === at)
      const seller = nazwaLubEmail(sellerOf(sale))
      return { id, seller, at, name: card?.name ?? '', phone: card?.phone ?? '' }
    })
    return { sold: sold.toSorted((a, b) => b.at.localeCompare(a.at)) }
  },
})
