/*
 * Estimates what one calendar month brings: commission on the sales that are paid in it, summed by
 * type, plus a fixed fee. Each sale of each buyer has to pass the tests of state, month and the
 * caller's filter before `estimateCommission` gives it a type and an amount. The type picks the
 * sum to which the amount is added. Of `now` just the year and month matter.
 */
import { estimateCommission, isGroupPolicy } from '@/core/policies/policies'
import type { Sale } from '@/core/policies/sales'
import { readMoney } from '@/core/amounts/readAmounts'
import { parsujDate } from '@/core/time/readTimes'
import type { Lead } from '@/core/records/lead'
import type { FinancialPreferences } from '@/core/records/user'
import { salesTo } from '@/reports/leadDigest'
import type { SaleFilter } from '@/reports/statistics'

interface MonthEarnings {
  total: number
  upfrontTotal: number
  inkasoTotal: number
  baseFee: number
}

/** For how many months each type of commission is paid, beginning with that of the sale, or in which its policy became active. */
const paidMonths = new Map([
  ['upfront', 1],
  ['inkaso', 12],
])

/** `prefs` are the effective ones: with the rates that a structure imposes. */
export function estimateMonthEarnings(
  buyers: readonly Lead[],
  prefs: FinancialPreferences,
  now: Date,
  isShown: SaleFilter,
): MonthEarnings {
  const earned = { upfront: 0, inkaso: 0 }
  for (const lead of buyers) {
    for (const sale of salesTo(lead)) {
      const { policy, premium, state } = sale
      if (!policy || state !== 'active' || !isPaidIn(now, sale) || !isShown(sale, lead)) continue
      // The sale's own premium takes the place of the one in the policy, so the commission rests
      // on the amount the sale carries.
      const { type, amount } = estimateCommission(
        { ...policy, premium },
        { isGroup: isGroupPolicy(lead, policy), prefs },
      )
      earned[type] += amount
    }
  }
  // A fee that `readMoney` gives no number for counts as 0, and the commissions still add up.
  const baseFee = readMoney(prefs.portfolioServiceFee) ?? 0
  const total = baseFee + earned.upfront + earned.inkaso
  return { total, upfrontTotal: earned.upfront, inkasoTotal: earned.inkaso, baseFee }
}

function isPaidIn(month: Date, { time, policy }: Sale): boolean {
  // The later date starts the count: sold on 10 January but active since 2 March means March.
  // Where `parsujDate` yields nothing, 0 loses to the time of the sale.
  const since = new Date(Math.max(parsujDate(policy?.activeSince) ?? 0, time))
  // For a sale in April 2025 seen from March 2026 this is 12 + 2 - 3 = 11, the last paid month of
  // inkaso; a sale in March 2025 gives 12 and is out.
  const monthsSince = (month.getFullYear() - since.getFullYear()) * 12 + month.getMonth() - since.getMonth()
  // A negative number means that payment has not begun. A policy without a type counts as upfront,
  // and a type the map does not know is paid in no month.
  return monthsSince >= 0 && monthsSince < (paidMonths.get(policy?.commissionType || 'upfront') ?? 0)
}
