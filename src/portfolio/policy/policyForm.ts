// A policy as its form edits it. The record keeps the annual premium; people think in instalments.
import { formatAmount2 } from '@/core/amounts/formatAmounts'
import { isPaidByHead, paymentsPerYear, policyMembers, usualCommission } from '@/core/policies/policies'
import { newId } from '@/core/database/ids'
import { withRowIds } from '@/core/merging/mergeForm'
import { readMoney } from '@/core/amounts/readAmounts'
import { normalizeDateInput } from '@/core/time/readTimes'
import type { Lead } from '@/core/records/lead'
import type { Policy, PolicyMember } from '@/core/records/policy'
import type { FinancialPreferences } from '@/core/records/user'

export type EditedMember = PolicyMember & { id: string }
export type EditedPolicy = Omit<Policy, 'id' | 'members'> & { id: string; members: EditedMember[] }

/** Where a company pays by the head, one instalment is one person's premium for a month. */
function instalmentsPerYear(policy: Policy, isByHead: boolean): number {
  return isByHead ? 12 * (policy.members?.length || 1) : paymentsPerYear(policy.paymentFrequency)
}

export function instalmentOf(policy: Policy, isByHead: boolean): string {
  const annual = readMoney(policy.premium)
  return annual ? formatAmount2(annual / instalmentsPerYear(policy, isByHead)) : ''
}

/** The premium to store for a typed instalment. A text that is no number leaves it as it was. */
export function premiumForInstalment(typed: string, policy: Policy, isByHead: boolean): Policy['premium'] {
  if (/^[.,]?$/.test(typed.replace(/[^\d.,]/g, ''))) return '0'
  if (!/\d/.test(typed)) return policy.premium
  return formatAmount2((readMoney(typed) ?? 0) * instalmentsPerYear(policy, isByHead))
}

/**
 * Only a premium that was typed for each person changes with their number. Sales, lists and the portal tell the sum for
 * all; older policies say so by `lastReview` alone.
 */
export function followsPeople(lead: Pick<Lead, 'clientType'>, policy: Policy): boolean {
  return isPaidByHead(lead, policy) && (policy.isPricedByHead ?? !policy.lastReview)
}

/** A year's premium, and the number of people for whom it was stored or typed. */
export interface PriceOfPeople {
  premium: Policy['premium']
  people: number
}

/** What another number of people pays. When they are as many as before, not a grosz of it has changed. */
export function premiumFor(people: number, price: PriceOfPeople): Policy['premium'] {
  const annual = readMoney(price.premium)
  return annual && people !== price.people ? formatAmount2((annual * people) / (price.people || 1)) : price.premium
}

export function policyForForm(policy: Policy): EditedPolicy {
  return {
    ...policy,
    id: policy.id || newId(),
    documents: policy.documents ?? [],
    policyStatus: policy.policyStatus || 'active',
    // Out of a list he has no id, and what is typed about him is found again by it.
    members: withRowIds(policyMembers(policy), ({ name }) => name ?? '').map((member) => ({
      ...member,
      name: member.name ?? '',
      relation: member.relation || '?',
      birthdate: normalizeDateInput(member.birthdate),
      notes: member.notes ?? '',
    })),
  }
}

/** The policy on which a client opens also shows what its agent earns, by his rates where it has none of its own. */
export function firstPolicyForForm(
  policy: Policy,
  isGroup: boolean,
  rates: FinancialPreferences | null | undefined,
): EditedPolicy {
  const commissionType = policy.commissionType || 'upfront'
  return {
    ...policyForForm(policy),
    commissionType,
    ...(!policy.commissionPercent && usualCommission({ ...policy, commissionType }, isGroup, rates)),
    startDate: normalizeDateInput(policy.startDate),
    endDate: normalizeDateInput(policy.endDate),
  }
}
