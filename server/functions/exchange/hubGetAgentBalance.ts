/*
 * Tells a signed-in person how his exchange money stands: his wallet, what his sales brought him
 * and what his own purchases cost. It only reads, ties each query to the caller's uid, and adds up
 * in hundredths, dividing by 100 only in the answer.
 */
import { where } from '@/core/database/documents'
import { type MarketPurchase, purchasesCollection } from '../../exchange/marketRecords'
import { type LedgerEntry, ledgerCollection, readWallet } from '../../money/wallets'
import { serverFunction } from '../frame/serverFunction'

export default serverFunction({
  caller: 'signed-in',
  tokenHeader: 'X-Agent-Token',
  refusesVisits: true,
  async handle({ caller: { uid }, documents }) {
    const { wlasne, premia } = await readWallet(documents, uid)
    const sales = [where('owner', '==', uid), where('kind', '==', 'sprzedaz')]
    const paidOut = await documents.list<LedgerEntry>([ledgerCollection], sales)
    const purchases = await documents.list<MarketPurchase>([purchasesCollection], [where('buyerUid', '==', uid)])
    // A refunded purchase adds 0 instead of being filtered out: amounts 500 and 300 with the
    // second refunded give 500, answered as 5. With no purchases the sum stays at the starting 0.
    const wydano = purchases.reduce((sum, { amount, refundedAt }) => sum + (refundedAt ? 0 : amount), 0)
    const zarobiono = paidOut.reduce((sum, { amount }) => sum + amount, 0)
    return {
      balance: (wlasne + premia) / 100,
      wlasne: wlasne / 100,
      premia: premia / 100,
      wydano: wydano / 100,
      zarobiono: zarobiono / 100,
    }
  },
})
