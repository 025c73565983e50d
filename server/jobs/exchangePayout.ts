// Pays agents for the leads that they sold, a week after the purchase. A later refund is the exchange's own cost.
import { allOf, where } from '@/core/database/documents'
import { marketRules } from '@/core/leads/marketLeads'
import { userPath } from '@/core/database/paths'
import type { ComplaintRecord } from '@/core/records/exchange'
import { msPerDay } from '@/core/time/days'
import { nowIso } from '@/core/time/today'
import { complaintPath, type MarketPurchase, purchasePath, purchasesCollection } from '../exchange/marketRecords'
import { book } from '../money/wallets'
import { forEachMatching } from './frame/forEachMatching'
import { job } from './frame/job'

export default job({
  at: ['02:30'],
  async run({ documents, now }) {
    const payable = nowIso(now.getTime() - marketRules.SELLER_PAID_AFTER_DAYS * msPerDay)
    const isDue = allOf(where('owed', '>', 0), where('at', '<=', payable))
    await forEachMatching<MarketPurchase>(documents, [purchasesCollection], isDue, ({ id }) =>
      documents.transaction(async (tx) => {
        const { owed, sellerUid, listingId } = await tx.read<MarketPurchase>(purchasePath(id))
        const complaint = await tx.find<ComplaintRecord>(complaintPath(listingId))
        const isDisputed = complaint?.purchaseId === id && complaint.status === 'REKLAMACJA'
        if (owed === 0 || isDisputed || !(await tx.find(userPath(sellerUid)))) return
        const details = `Sprzedaż kontaktu ${listingId}`
        await book(tx, sellerUid, { purse: 'wlasne', amount: owed, kind: 'sprzedaz', details, by: 'KELVO' })
        tx.update(purchasePath(id), { owed: 0 })
      }),
    )
  },
})
