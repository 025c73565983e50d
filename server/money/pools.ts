// The bonus pools of offices and structures. Their money moves to people's wallets and back.
import { type Transaction, where } from '@/core/database/documents'
import { newId } from '@/core/database/ids'
import type { PoolLevel } from '@/core/records/exchange'
import { nowIso } from '@/core/time/today'
import type { Documents } from '../database/contract'
import { bonusFrom, book, type LedgerEntry, ledgerCollection, readWallet } from './wallets'

export interface Pool {
  balance: number
}

/** Also the pool's name in the ledger. */
export function poolId(level: PoolLevel, id: string): string {
  return `pula_${level}_${id}`
}

export const poolPath = (pool: string) => ['pools', pool]

export async function readPool(tx: Pick<Transaction, 'find'>, pool: string): Promise<Pool> {
  return { balance: (await tx.find<Pool>(poolPath(pool)))?.balance ?? 0 }
}

type PoolEntry = Pick<LedgerEntry, 'amount' | 'kind' | 'details' | 'by' | 'recipient'>

/** As `book`: all that a transaction changes in one pool comes in one call. */
async function bookPool(tx: Transaction, pool: string, ...entries: PoolEntry[]): Promise<boolean> {
  let { balance } = await readPool(tx, pool)
  const lines = entries.map((entry): LedgerEntry => {
    balance += entry.amount
    return { ...entry, purse: 'pula', owner: pool, pool, balance, at: nowIso() }
  })
  if (!Number.isSafeInteger(balance) || balance < 0) return false
  tx.set(poolPath(pool), { balance } satisfies Pool)
  for (const line of lines) tx.create([ledgerCollection, newId()], line)
  return true
}

export async function creditPool(tx: Transaction, pool: string, amount: number, by: string): Promise<void> {
  await bookPool(tx, pool, { amount, kind: 'doladowanie', details: '', by })
}

export interface Bonus {
  uid: string
  name: string
  /** Grosze. */
  amount: number
}

/** False, and nothing written, when the pool holds too little. Nobody may stand in the list twice. */
export async function shareOut(
  tx: Transaction,
  pool: string,
  bonuses: readonly Bonus[],
  { details, by }: Pick<LedgerEntry, 'details' | 'by'>,
): Promise<boolean> {
  const shares = bonuses.map(({ uid, name, amount }) => {
    return { amount: -amount, kind: 'rozdzial', details, by, recipient: { uid, name } }
  })
  if (!(await bookPool(tx, pool, ...shares))) return false
  for (const { uid, amount } of bonuses) {
    await book(tx, uid, { purse: 'premia', amount, kind: 'rozdzial', details, by, pool })
  }
  return true
}

/** Takes back what is left of a bonus and not yet spent; no other pool's money. Gives the grosze taken back. */
export async function takeBack(tx: Transaction, entryId: string, by: string): Promise<number> {
  const entry = await tx.read<LedgerEntry>([ledgerCollection, entryId])
  const { owner: pool, recipient, reversed = 0, details } = entry
  if (entry.kind !== 'rozdzial' || entry.purse !== 'pula' || !recipient) return 0
  const { bonuses } = await readWallet(tx, recipient.uid)
  const amount = Math.min(-entry.amount - reversed, bonusFrom(pool, bonuses))
  if (amount <= 0) return 0
  await book(tx, recipient.uid, { purse: 'premia', amount: -amount, kind: 'cofniecie', details, by, pool })
  await bookPool(tx, pool, { amount, kind: 'cofniecie', details, by, recipient })
  tx.update([ledgerCollection, entryId], { reversed: reversed + amount })
  return amount
}

/** What is left of all his bonuses, when his account ends and his wallet with it. */
export async function giveBackAll(documents: Documents, { uid, email }: { uid: string; email: string }): Promise<void> {
  const given = [where('recipient.uid', '==', uid), where('kind', '==', 'rozdzial')]
  for (const { id } of await documents.list<LedgerEntry>([ledgerCollection], given)) {
    await documents.transaction((tx) => takeBack(tx, id, email))
  }
}
