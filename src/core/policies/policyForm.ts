// A policy as its form edits it. The record keeps the annual premium; people think in instalments.
import { formatAmount2 } from '../formatAmounts'
import { paymentsPerYear, policyMembers, usualCommission } from './policies'
import { newId } from '../ids'
import { readMoney } from '../readAmounts'
import { normalizeDateInput } from '../time/readTimes'
import type { Policy, PolicyMember } from '../records/policy'
import type { FinancialPreferences } from '../records/user'
import { dzisIso } from '../time/today'

export type EditedMember = PolicyMember & { id: string }
export type EditedPolicy = Omit<Policy, 'id' | 'members'> & { id: string; members: EditedMember[] }

/** In a group policy one instalment is one person's premium for a month. */
function instalmentsPerYear(policy: Policy, isGroup: boolean): number {
  return isGroup ? 12 * (policy.members?.length || 1) : paymentsPerYear(policy.paymentFrequency)
}

export function instalmentOf(policy: Policy, isGroup: boolean): string {
  const annual = readMoney(policy.premium)
  return annual ? formatAmount2(annual / instalmentsPerYear(policy, isGroup)) : ''
}

/** The premium to store for a typed instalment. A text that is no number leaves it as it was. */
export function premiumForInstalment(typed: string, policy: Policy, isGroup: boolean): Policy['premium'] {
  if (/^[.,]?$/.test(typed.replace(/[^\d.,]/g, ''))) return '0'
  if (!/\d/.test(typed)) return policy.premium
  return formatAmount2((readMoney(typed) ?? 0) * instalmentsPerYear(policy, isGroup))
}

/** A group's premium after its list of members has changed. */
export function groupPremium(instalment: string, memberCount: number): string {
  return formatAmount2((readMoney(instalment) ?? 0) * memberCount * 12)
}

export function policyForForm(policy: Policy): EditedPolicy {
  return {
    ...policy,
    id: policy.id || newId(),
    documents: policy.documents ?? [],
    policyStatus: policy.policyStatus || 'active',
    members: policyMembers(policy).map((member) => ({
      ...member,
      id: member.id || newId(),
      name: member.name ?? '',
      relation: member.relation || '?',
      birthdate: normalizeDateInput(member.birthdate),
      notes: member.notes ?? '',
    })),
  }
}

/** The policy on which a client opens also gets its dates and its commission filled in. */
export function firstPolicyForForm(
  policy: Policy,
  isGroup: boolean,
  rates: FinancialPreferences | null | undefined,
  now = new Date(),
): EditedPolicy {
  const commissionType = policy.commissionType || 'upfront'
  return {
    ...policyForForm(policy),
    commissionType,
    ...(!policy.commissionPercent && usualCommission({ ...policy, commissionType }, isGroup, rates)),
    startDate: normalizeDateInput(policy.startDate) || dzisIso(now),
    endDate: normalizeDateInput(policy.endDate),
  }
}
