/*
 * Fills a test's database with what trade on the exchange needs: a listing to buy and money to pay
 * for it.
 */
import { listingPath, type MarketListing, stockListing } from '../exchange/marketRecords'
import { book } from '../money/wallets'
import type { TestServer } from './startTestServer'

type Documents = TestServer['documents']

export const stockContact = {
  name: 'Anna Kowalska',
  phone: '+48 601 234 567',
  email: 'anna.kowalska@example.com',
  address: 'Lipowa 3, Poznań',
}

/** Puts a contact of the exchange itself on sale. */
export function addStock(documents: Documents, id: string, more: Partial<MarketListing> = {}) {
  const details = { category: 'Życie', location: 'Poznań', clientAge: 38, verifiedDesc: 'Chce chronić rodzinę.' }
  // `more` is spread last, so a test can replace any default, the price of 50 and the contact
  // included.
  return documents.set(listingPath(id), stockListing({ ...details, contact: stockContact, price: 50, ...more }))
}

/** Whole PLN into his own purse, or as a bonus. */
export function giveMoney(
  documents: Documents,
  { uid }: { uid: string },
  pln: number,
  purse: 'wlasne' | 'premia' = 'wlasne',
) {
  // Wallets count in hundredths, so 50 PLN is booked as 5000. A fraction of a grosz would not be a
  // whole amount.
  return documents.transaction((tx) =>
    book(tx, uid, { purse, amount: pln * 100, kind: 'doladowanie', details: '', by: 'test' }),
  )
}
