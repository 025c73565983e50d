import { statusSprzedana } from '../leads/leadVocabulary'
import { clientPolicies, isGroupPolicy, isPolicyActiveOn } from './policies'
import { policyCategoryIds, policyCategoryOf } from './policyCategories'
import type { Lead } from '../records/lead'
import type { Policy, PolicyCategoryId } from '../records/policy'
import { dzisIso } from '../time/today'

/** A client's policies of one category. */
export interface PolicyLine {
  id: PolicyCategoryId
  count: number
  active: boolean
}

export type PolicyCategoryFilter = Partial<Record<string, 'has' | 'missing' | null>>

type Insured = Pick<Lead, 'status' | 'clientType' | 'policies' | 'policyCategories' | 'activePolicy'>

export function getPolicyLines(lead: Insured | null | undefined, now = new Date()): PolicyLine[] {
  const policies = lead ? policiesForLines(lead) : []
  if (!lead || policies.length === 0) return []
  const today = dzisIso(now)
  const lines = new Map<PolicyCategoryId, PolicyLine>()
  for (const policy of policies) {
    const id = policyCategoryOf(policy, isGroupPolicy(lead, policy))
    const line = lines.get(id) ?? { id, count: 0, active: false }
    lines.set(id, { id, count: line.count + 1, active: line.active || isPolicyActiveOn(policy, today) })
  }
  return policyCategoryIds.flatMap((id) => lines.get(id) ?? [])
}

function policiesForLines(lead: Insured): Policy[] {
  if (lead.policies?.length) return clientPolicies(lead)
  if (lead.policyCategories?.length) return lead.policyCategories.map((policyCategory) => ({ policyCategory }))
  if (lead.activePolicy) return [lead.activePolicy]
  // A sale without any details still was the sale of one policy.
  return lead.status === statusSprzedana ? [{}] : []
}

export function activePolicyCategories(lead: Insured | null | undefined, now = new Date()): Set<PolicyCategoryId> {
  return activeIds(getPolicyLines(lead, now))
}

function activeIds(lines: PolicyLine[]): Set<PolicyCategoryId> {
  return new Set(lines.filter(({ active }) => active).map(({ id }) => id))
}

/** Only clients who hold some policy match: "missing" looks for gaps in a cover, not for prospects. */
export function matchesPolicyCategoryFilter(lead: Insured, filter: PolicyCategoryFilter, now = new Date()): boolean {
  const lines = getPolicyLines(lead, now)
  const active: ReadonlySet<string> = activeIds(lines)
  const isBroken = ([id, wanted]: [string, unknown]) => wanted === (active.has(id) ? 'missing' : 'has')
  return lines.length > 0 && !Object.entries(filter).some(isBroken)
}
