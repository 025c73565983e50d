// Money in whole grosze. A wallet or a pool changes only together with its line in the ledger.
import type { Transaction } from '@/core/database/documents'
import { newId } from '@/core/ids'
import { nowIso } from '@/core/time/today'

/** A person's own money, his bonus money and what he may still spend on SMS. */
export type Purse = 'wlasne' | 'premia' | 'sms'

export type Wallet = Record<Purse, number>

interface StoredWallet extends Partial<Wallet> {
  /** The pool that he got his last bonus from: it sees what he buys with it. */
  pool?: string
}

export interface LedgerEntry {
  /** A person's uid, or a pool. */
  owner: string
  purse: Purse | 'pula'
  /** Grosze; negative for what was spent. */
  amount: number
  /** What is left afterwards. */
  balance: number
  kind: string
  details: string
  by: string
  at: string
  /** In whose ledger a pool's manager sees it. */
  pool?: string
  /** Who got a bonus, or gave it back. */
  recipient?: { uid: string; name: string }
  /** Grosze of a handed-out bonus that were taken back. */
  reversed?: number
}

export const ledgerCollection = 'ledger'

export const walletPath = (uid: string) => ['wallets', uid]

const emptyWallet: Wallet = { wlasne: 0, premia: 0, sms: 0 }

export async function readWallet(tx: Pick<Transaction, 'find'>, uid: string): Promise<Wallet> {
  const stored = await tx.find<Wallet>(walletPath(uid))
  return { wlasne: stored?.wlasne ?? 0, premia: stored?.premia ?? 0, sms: stored?.sms ?? 0 }
}

export type Booking = Pick<LedgerEntry, 'amount' | 'kind' | 'details' | 'by' | 'pool'> & { purse: Purse }

/**
 * False, and nothing written, when a purse holds too little. A transaction reads what was stored before it, so all
 * that it books for one person comes in one call.
 */
export async function book(tx: Transaction, uid: string, ...bookings: Booking[]): Promise<boolean> {
  const wallet = { ...emptyWallet, ...(await readWallet(tx, uid)) }
  const entries: LedgerEntry[] = []
  for (const booking of bookings) {
    const balance = wallet[booking.purse] + booking.amount
    if (!Number.isSafeInteger(booking.amount) || balance < 0) return false
    wallet[booking.purse] = balance
    entries.push({ ...booking, owner: uid, balance, at: nowIso() })
  }
  tx.set(walletPath(uid), wallet, { merge: true })
  for (const entry of entries) tx.create([ledgerCollection, newId()], entry)
  return true
}

/** What was paid, and how much of it with bonus money. */
export interface Payment {
  amount: number
  fromBonus: number
}

/** Bonus money goes first. Null, and nothing written, when he has too little. */
export async function pay(
  tx: Transaction,
  uid: string,
  amount: number,
  { kind, details, by }: Pick<LedgerEntry, 'kind' | 'details' | 'by'>,
): Promise<Payment | null> {
  const stored = await tx.find<StoredWallet>(walletPath(uid))
  const fromBonus = Math.min(stored?.premia ?? 0, amount)
  const spent: Booking[] = [
    { purse: 'premia', amount: -fromBonus, kind: 'zakup_z_premii', details, by, pool: stored?.pool },
    { purse: 'wlasne', amount: fromBonus - amount, kind, details, by },
  ]
  const isPaid = await book(tx, uid, ...spent.filter((booking) => booking.amount < 0))
  return isPaid ? { amount, fromBonus } : null
}

/** Each part goes back to the purse that it came from. */
export async function refund(
  tx: Transaction,
  uid: string,
  { amount, fromBonus }: Payment,
  details: Pick<LedgerEntry, 'details' | 'by'>,
): Promise<void> {
  const returned: Booking[] = [
    { purse: 'premia', amount: fromBonus, kind: 'zwrot', ...details },
    { purse: 'wlasne', amount: amount - fromBonus, kind: 'zwrot', ...details },
  ]
  await book(tx, uid, ...returned.filter((booking) => booking.amount > 0))
}
