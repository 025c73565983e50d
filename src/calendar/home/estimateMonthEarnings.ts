import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { estimateCommission, isGroupClient } from '@/core/policies/policies'
import { readMoney } from '@/core/readAmounts'
import type { Lead } from '@/core/records/lead'
import type { FinancialPreferences } from '@/core/records/user'
import { dataSprzedazy } from '@/core/leads/sale'

interface MonthEarnings {
  total: number
  upfrontTotal: number
  inkasoTotal: number
  baseFee: number
}

/** For how many months each type of commission is paid, beginning with the month of the sale. */
const paidMonths = new Map([
  ['upfront', 1],
  ['inkaso', 12],
])

/** `prefs` are the effective ones: with the rates that a structure imposes. */
export function estimateMonthEarnings(
  leads: readonly Lead[],
  prefs: FinancialPreferences,
  now = new Date(),
): MonthEarnings {
  const earned = { upfront: 0, inkaso: 0 }
  for (const lead of leads) {
    const policy = lead.activePolicy
    if (!policy || lead.deleted || lead.status !== statusSprzedana) continue
    if ((policy.policyStatus || 'active') !== 'active' || !isPaidIn(now, lead)) continue
    const sold = { ...policy, premium: policy.premium || lead.amount }
    const { type, amount } = estimateCommission(sold, { isGroup: isGroupClient(lead), prefs })
    earned[type] += amount
  }
  const baseFee = readMoney(prefs.portfolioServiceFee) ?? 0
  const total = baseFee + earned.upfront + earned.inkaso
  return { total, upfrontTotal: earned.upfront, inkasoTotal: earned.inkaso, baseFee }
}

function isPaidIn(month: Date, lead: Lead): boolean {
  const soldOn = dataSprzedazy(lead)
  const monthsSince = (month.getFullYear() - soldOn.getFullYear()) * 12 + month.getMonth() - soldOn.getMonth()
  return monthsSince >= 0 && monthsSince < (paidMonths.get(lead.activePolicy?.commissionType || 'upfront') ?? 0)
}
