import { arrayUnion } from '@/core/database/documents'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { appendPolicy, clientPolicies, withPolicyId } from '@/core/policies/policies'
import { whenSold } from '@/core/policies/sales'
import type { LeadFields } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import type { SaleDetails } from '@/core/records/sale'
import type { SessionUser } from '@/core/records/user'
import { nowIso } from '@/core/time/today'

const rhythms = {
  monthly: { premiumType: 'miesięczna', adverb: 'miesięcznie' },
  quarterly: { premiumType: 'kwartalna', adverb: 'kwartalnie' },
  semi_annual: { premiumType: 'półroczna', adverb: 'półrocznie' },
  annual: { premiumType: 'roczna', adverb: 'rocznie' },
} as const

/** What a sale writes on the stored lead. The policies that the client holds already stay his. */
export function saleChanges(
  stored: LeadFields,
  sale: SaleDetails,
  seller: Pick<SessionUser, 'uid' | 'email'>,
  now = new Date(),
) {
  // Without its seller the server would take it for what a colleague had sold him, and nobody had entered.
  const policy = { ...soldPolicy(sale, now), soldBy: stored.agentUid || seller.uid }
  const isFirst = clientPolicies(stored).length === 0
  const policyType = [sale.insurer, sale.product].filter(Boolean).join(' - ')
  const text = `🏆 SPRZEDAŻ: ${policyType}. ${premiumText(sale)}. Czas: ${sale.durationLabel}.`
  return {
    status: statusSprzedana,
    soldAt: nowIso(now),
    amount: sale.amount,
    premiumType: rhythms[sale.paymentFrequency].premiumType,
    policyType,
    ...(isFirst ? { activePolicy: withPolicyId(policy) } : appendPolicy(stored, policy)),
    history: arrayUnion(makeHistoryEntry('sold', text, seller.email, now)),
  }
}

function soldPolicy(sale: SaleDetails, now: Date): Policy {
  const { insurer, product, startDate, endDate, paymentFrequency, policyCategory } = sale
  return {
    number: sale.policyNumber,
    insurer,
    product,
    startDate,
    endDate,
    premium: sale.amount,
    paymentFrequency,
    ...(policyCategory && { policyCategory }),
    members: [],
    notes: sale.strategicNotes,
    lastReview: nowIso(now),
    isPricedByHead: false,
    policyStatus: 'processing',
    ...whenSold({ startDate }, now),
  }
}

function premiumText({ amount, monthlyAmount, paymentFrequency }: SaleDetails): string {
  if (paymentFrequency === 'annual') return `Składka roczna: ${amount} PLN`
  return `Składka: ${monthlyAmount} PLN ${rhythms[paymentFrequency].adverb} (rocznie: ${amount} PLN)`
}
