// Wallets and purchases from before they told whose bonus money it was: the ledger knows.
import { where } from '@/core/database/documents'
import type { Follower } from '../database/contract'
import { type MarketPurchase, purchasePath, purchasesCollection } from '../exchange/marketRecords'
import { type BonusShare, type LedgerEntry, ledgerCollection, type StoredWallet, walletPath } from '../money/wallets'
import { job } from './frame/job'

/** What is left comes from the newest bonuses, for the oldest money is spent first. */
const shareWallet: Follower<StoredWallet> = {
  collection: 'wallets',
  copyFormat: 1,
  async follow({ id, after }, tx) {
    if (!after?.premia || after.bonuses) return
    const toHim = [where('recipient.uid', '==', id), where('kind', '==', 'rozdzial')]
    const given = await tx.list<LedgerEntry>([ledgerCollection], toHim)
    const bonuses: BonusShare[] = []
    let left = after.premia
    for (const { owner: pool, amount, reversed = 0 } of given.toSorted((a, b) => b.at.localeCompare(a.at))) {
      const share = Math.min(left, -amount - reversed)
      if (share > 0) bonuses.unshift({ pool, amount: share })
      left -= share
    }
    if (left > 0) bonuses.unshift({ pool: '', amount: left })
    tx.update(walletPath(id), { bonuses })
  },
}

const sharePurchase: Follower<MarketPurchase> = {
  collection: purchasesCollection,
  copyFormat: 1,
  async follow({ id, after }, tx) {
    if (!after || after.bonuses) return
    const { fromBonus, listingId, buyerUid } = after
    const spent = [where('owner', '==', buyerUid), where('kind', '==', 'zakup_z_premii')]
    const line = (fromBonus > 0 ? await tx.list<LedgerEntry>([ledgerCollection], spent) : []).find(
      ({ details, amount }) => details.endsWith(` ${listingId}`) && amount === -fromBonus,
    )
    const bonuses = fromBonus > 0 ? [{ pool: line?.pool ?? '', amount: fromBonus }] : []
    tx.update(purchasePath(id), { bonuses })
  },
}

export default job({ followers: [shareWallet, sharePurchase] })
