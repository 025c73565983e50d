/*
 * Sells one listing to the signed-in caller inside a database transaction, handing buyListing the
 * price the buyer was shown and answering with the price it returns.
 */
import { z } from 'zod'
import { buyListing } from '../../exchange/buyListing'
import { serverFunction } from '../frame/serverFunction'

export default serverFunction({
  caller: 'signed-in',
  refusesVisits: true,
  body: z.object({
    leadId: z.string().min(1).max(100),
    /** The price in PLN that the buyer was shown. */
    cena: z.number(),
  }),
  async handle({ body, caller, documents }) {
    const order = { listingId: body.leadId, shownPrice: body.cena, buyer: caller }
    return { cena: await documents.transaction((tx) => buyListing(tx, order)) }
  },
})
