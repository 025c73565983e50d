import { limitTo, orderBy, where } from '@/core/database/documents'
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
    return { leady: listings.map((listing) => publicListing(listing, caller.uid)) }
  },
})
