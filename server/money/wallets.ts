// Money in whole grosze. A wallet or a pool changes only together with its line in the ledger.
import { limitTo, orderBy, type Transaction, where } from '@/core/database/documents'
import { newId } from '@/core/database/ids'
import { nowIso } from '@/core/time/today'
import type { Reader } from '../database/contract'

/** A person's own money, his bonus money and what he may still spend on SMS. */
export type Purse = 'wlasne' | 'premia' | 'sms'

export type Wallet = Record<Purse, number>

/** Bonus money, and the pool that it came from and may go back to. */
export interface BonusShare {
  pool: string
  amount: number
}

export interface StoredWallet extends Partial<Wallet> {
  /** Makes up `premia`, in the order in which it is spent: the oldest first. */
  bonuses?: BonusShare[]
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
  /** Where bonus money came from. */
  pool?: string
  /** Who got a bonus, or gave it back. */
  recipient?: { uid: string; name: string }
  /** Grosze of a handed-out bonus that were taken back. */
  reversed?: number
}

export const ledgerCollection = 'ledger'

export const walletPath = (uid: string) => ['wallets', uid]

export async function readWallet(tx: Pick<Transaction, 'find'>, uid: string): Promise<Required<StoredWallet>> {
  const stored = await tx.find<StoredWallet>(walletPath(uid))
  const { wlasne = 0, premia = 0, sms = 0, bonuses = [] } = stored ?? {}
  return { wlasne, premia, sms, bonuses }
}

/** His own, in grosze, by the ledger: it outlives the wallet, which ends with his account. */
export async function ownMoneyOf(documents: Pick<Reader, 'list'>, uid: string): Promise<number> {
  const own = [where('owner', '==', uid), where('purse', '==', 'wlasne'), orderBy('at', 'desc'), limitTo(1)]
  const [last] = await documents.list<LedgerEntry>([ledgerCollection], own)
  return last?.balance ?? 0
}

export type Booking = Pick<LedgerEntry, 'amount' | 'kind' | 'details' | 'by' | 'pool'> & { purse: Purse }

/**
 * False, and nothing written, when a purse holds too little. A transaction reads what was stored before it, so all
 * that it books for one person comes in one call.
 */
export async function book(tx: Transaction, uid: string, ...bookings: Booking[]): Promise<boolean> {
  const wallet = await readWallet(tx, uid)
  const entries: LedgerEntry[] = []
  for (const booking of bookings) {
    const balance = wallet[booking.purse] + booking.amount
    if (!Number.isSafeInteger(booking.amount) || balance < 0) return false
    wallet[booking.purse] = balance
    if (booking.purse === 'premia') wallet.bonuses = afterBooking(wallet.bonuses, booking)
    entries.push({ ...booking, owner: uid, balance, at: nowIso() })
  }
  tx.set(walletPath(uid), wallet, { merge: true })
  for (const entry of entries) tx.create([ledgerCollection, newId()], entry)
  return true
}

function afterBooking(bonuses: readonly BonusShare[], { amount, kind, pool = '' }: Booking): BonusShare[] {
  // What is refunded was the oldest when it was spent.
  if (amount > 0) return kind === 'zwrot' ? [{ pool, amount }, ...bonuses] : [...bonuses, { pool, amount }]
  return withoutFirst(bonuses, -amount, (share) => share.pool === pool)
}

function withoutFirst(
  bonuses: readonly BonusShare[],
  amount: number,
  isMeant: (share: BonusShare) => boolean = () => true,
): BonusShare[] {
  let left = amount
  return bonuses.flatMap((share) => {
    const taken = isMeant(share) ? Math.min(left, share.amount) : 0
    left -= taken
    return taken < share.amount ? [{ ...share, amount: share.amount - taken }] : []
  })
}

export function bonusFrom(pool: string, bonuses: readonly BonusShare[]): number {
  return bonuses.reduce((sum, share) => sum + (share.pool === pool ? share.amount : 0), 0)
}

/** What was paid, how much of it with bonus money, and whose that was. */
export interface Payment {
  amount: number
  fromBonus: number
  bonuses: BonusShare[]
}

/** Bonus money goes first. Null, and nothing written, when he has too little. */
export async function pay(
  tx: Transaction,
  uid: string,
  amount: number,
  { kind, details, by }: Pick<LedgerEntry, 'kind' | 'details' | 'by'>,
): Promise<Payment | null> {
  const { bonuses: held } = await readWallet(tx, uid)
  const left = withoutFirst(held, amount)
  const bonuses = [...new Set(held.map(({ pool }) => pool))]
    .map((pool): BonusShare => ({ pool, amount: bonusFrom(pool, held) - bonusFrom(pool, left) }))
    .filter((share) => share.amount > 0)
  const fromBonus = bonuses.reduce((sum, share) => sum + share.amount, 0)
  const spent = bonuses.map(({ pool, amount: share }): Booking => {
    return { purse: 'premia', amount: -share, kind: 'zakup_z_premii', details, by, pool }
  })
  if (fromBonus < amount) spent.push({ purse: 'wlasne', amount: fromBonus - amount, kind, details, by })
  return (await book(tx, uid, ...spent)) ? { amount, fromBonus, bonuses } : null
}

/** Each part goes back to the purse that it came from, and bonus money stays its pool's. */
export async function refund(
  tx: Transaction,
  uid: string,
  { amount, fromBonus, bonuses }: Payment,
  details: Pick<LedgerEntry, 'details' | 'by'>,
): Promise<void> {
  // The oldest comes last, and so to the front again.
  const returned = bonuses.toReversed().map((share): Booking => {
    return { purse: 'premia', kind: 'zwrot', ...share, ...details }
  })
  if (fromBonus < amount) returned.push({ purse: 'wlasne', amount: amount - fromBonus, kind: 'zwrot', ...details })
  await book(tx, uid, ...returned)
}
