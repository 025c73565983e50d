// Money in whole grosze. A wallet changes only together with its line in the ledger.
import type { Transaction } from '@/core/database/documents'
import { newId } from '@/core/ids'
import { nowIso } from '@/core/time/today'

/** A person's own money, his bonus money and what he may still spend on SMS. */
export type Purse = 'wlasne' | 'premia' | 'sms'

export type Wallet = Record<Purse, number>

export interface LedgerEntry {
  /** A person's uid, or a pool. */
  owner: string
  purse: Purse
  /** Grosze; negative for what was spent. */
  amount: number
  /** What is left afterwards. */
  balance: number
  kind: string
  details: string
  by: string
  at: string
}

export const walletPath = (uid: string) => ['wallets', uid]

const emptyWallet: Wallet = { wlasne: 0, premia: 0, sms: 0 }

export async function readWallet(tx: Pick<Transaction, 'find'>, uid: string): Promise<Wallet> {
  const stored = await tx.find<Wallet>(walletPath(uid))
  return { wlasne: stored?.wlasne ?? 0, premia: stored?.premia ?? 0, sms: stored?.sms ?? 0 }
}

type Booking = Pick<LedgerEntry, 'purse' | 'amount' | 'kind' | 'details' | 'by'>

/** False, and nothing written, when the purse holds too little. */
export async function book(tx: Transaction, uid: string, booking: Booking): Promise<boolean> {
  const wallet = { ...emptyWallet, ...(await readWallet(tx, uid)) }
  const balance = wallet[booking.purse] + booking.amount
  if (!Number.isSafeInteger(booking.amount) || balance < 0) return false
  tx.set(walletPath(uid), { ...wallet, [booking.purse]: balance })
  tx.create(['ledger', newId()], { ...booking, owner: uid, balance, at: nowIso() } satisfies LedgerEntry)
  return true
}
