import type { Transaction } from '@/core/database/documents'
import type { Documents } from '../database/contract'
import { Turns } from '../database/writing/Turns'

const turns = new Turns()

/**
 * Stores whoever comes to an office from outside. Without their common document two entries of one person at the same
 * moment would both be new; without the turns, many at once would overtake each other until some are refused.
 */
export function oneByOne<R>(documents: Documents, office: string, store: (tx: Transaction) => Promise<R>): Promise<R> {
  return turns.take([office], () =>
    documents.transaction(async (tx) => {
      const path = ['referral_turns', office]
      const turn = await tx.find<{ count: number }>(path)
      tx.set(path, { count: (turn?.count ?? 0) + 1 })
      return store(tx)
    }),
  )
}
