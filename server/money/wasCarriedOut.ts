import type { Transaction } from '@/core/database/documents'
import { nowIso } from '@/core/time/today'

export const moneyOrdersCollection = 'money_orders'

/**
 * Whether this order was carried out before. Whoever presses again, because the answer was lost on the way, sends the
 * same id, and no money moves twice.
 */
export async function wasCarriedOut(tx: Transaction, uid: string, orderId: string | undefined): Promise<boolean> {
  if (!orderId) return false
  const path = [moneyOrdersCollection, `${uid}_${orderId}`]
  if (await tx.find(path)) return true
  tx.create(path, { uid, at: nowIso() })
  return false
}
