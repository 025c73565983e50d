// The policies of which a client's rows tell. Many lists have a row for each risk, vehicle or instalment of a policy.
import { storedAmount } from '@/core/amounts/formatAmounts'
import { areSameNumbered, endOfNumber, type PolicyTerms, termsOf } from '@/core/policies/policyLikeness'
import type { Policy } from '@/core/records/policy'
import { foldAccents } from '@/core/texts/foldText'
import type { ImportedRow } from './importedRow'

export interface ListedPolicy {
  policy: Policy
  terms: PolicyTerms
  /** Of its first row. */
  line: number
  isOfOther?: boolean
  isPaidByOther?: boolean
  /** Our own export tells of no policy: what somebody wrote beside a client who has some is about those. */
  isRemark: boolean
  isEnded: boolean
  /** Several rows have the same premium, which counts once. */
  isPremiumRepeated: boolean
}

/** As insurers write it, without accents. */
const endedStatus = /rozwiaz|wypowiedz|anulow|odstap|zakoncz|wygas|nieaktywn|rezygn|terminated|cancel|expired|lapsed/

/** Rows alike in every cell are one. Without a number, two flats that differ in any are two. */
export function listedPolicies(rows: readonly ImportedRow[]): ListedPolicy[] {
  const byCells = new Map(rows.map((row) => [row.cells, row]))
  const listed = [...byCells.values()].flatMap(({ policy, line, row, isOfOther, isPaidByOther }): ListedPolicy[] => {
    if (!policy) return []
    const isEnded = endedStatus.test(foldAccents(row.status))
    const terms = { ...termsOf(policy), isCancelled: isEnded }
    const isRemark = !!row.leadId && !terms.number && !terms.start && !terms.end
    return [{ policy, terms, line, isOfOther, isPaidByOther, isRemark, isEnded, isPremiumRepeated: false }]
  })
  if (listed.length < 2) return listed

  const all: ListedPolicy[][] = []
  const byNumber = new Map<string, ListedPolicy[][]>()
  // The earliest cover first, so that whatever begins a year later is the next policy.
  const startOf = ({ terms }: ListedPolicy) => terms.start || 'unknown'
  for (const one of listed.toSorted((a, b) => (startOf(a) < startOf(b) ? -1 : Number(startOf(a) > startOf(b))))) {
    const key = endOfNumber(one.terms)
    const alike = byNumber.get(key) ?? []
    const parts = key && alike.find(([first]) => areSameNumbered(first.terms, one.terms))
    if (parts) parts.push(one)
    else {
      const added = [one]
      all.push(added)
      alike.push(added)
      byNumber.set(key, alike)
    }
  }
  return all.map(joined).sort((a, b) => a.line - b.line)
}

/** It costs what its rows cost together, unless each of them names the sum. */
function joined(parts: ListedPolicy[]): ListedPolicy {
  const [first] = parts
  if (parts.length === 1) return first
  const premiumOf = ({ terms }: ListedPolicy) => terms.premium ?? 0
  const dearest = parts.reduce((a, b) => (premiumOf(b) > premiumOf(a) ? b : a))
  const premiums = parts.map(premiumOf).filter(Boolean)
  const sum = [...new Set(premiums)].reduce((a, b) => a + b, 0)
  const startDate = first.policy.startDate
  const plates = new Set(parts.flatMap(({ policy }) => policy.vehiclePlate ?? []))
  const policy: Policy = {
    ...dearest.policy,
    startDate,
    // A fleet's cars may have one number.
    vehiclePlate: plates.size === 1 ? [...plates][0] : undefined,
    endDate: parts.reduce((last, { terms }) => (terms.end > last ? terms.end : last), ''),
    // What was given back in full costs nothing.
    premium: premiums.length > 0 ? storedAmount(sum) : dearest.policy.premium,
    members: parts.find(({ policy }) => policy.members?.length)?.policy.members ?? [],
    soldAt: first.policy.soldAt,
  }
  const isEnded = parts.every((part) => part.isEnded)
  return {
    ...first,
    ...{ policy, isEnded, terms: { ...termsOf(policy), isCancelled: isEnded } },
    line: Math.min(...parts.map(({ line }) => line)),
    isPremiumRepeated: new Set(premiums).size < premiums.length,
  }
}
