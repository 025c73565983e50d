/*
 * Lists the newest contacts on offer, at most 500, passing each through publicListing with the
 * caller's uid before it leaves the server. A super-admin also gets the sellers' names, looked up
 * from their profiles.
 */
import { limitTo, orderBy, where } from '@/core/database/documents'
import { userPath } from '@/core/database/paths'
import { nazwaLubEmail } from '@/core/people/people'
import type { UserProfile } from '@/core/records/user'
import { listingsCollection, type MarketListing } from '../../exchange/marketRecords'
import { publicListing } from '../../exchange/publicListing'
import { serverFunction } from '../frame/serverFunction'

const mostShown = 500

export default serverFunction({
  method: 'GET',
  caller: 'signed-in',
  async handle({ caller, documents }) {
    const newest = [where('onOffer', '==', true), orderBy('dodanyAt', 'desc'), limitTo(mostShown)]
    const listings = await documents.list<MarketListing>([listingsCollection], newest)
    const leady = listings.map((listing) => publicListing(listing, caller.uid))
    if (!caller.isSuperAdmin) return { leady }
    // Each seller is fetched once, however many listings he has; listings without a sellerUid ask
    // for no profile.
    const sellers = [...new Set(listings.map(({ sellerUid }) => sellerUid).filter(Boolean))]
    const people = await Promise.all(sellers.map((uid) => documents.find<UserProfile>(userPath(uid))))
    const nameOf = new Map(people.map((person) => [person?.id, nazwaLubEmail(person)]))
    // Both arrays keep the query's order, so leady[n] and listings[n] are the same contact.
    return { leady: leady.map((lead, n) => ({ ...lead, seller: nameOf.get(listings[n].sellerUid) })) }
  },
})
