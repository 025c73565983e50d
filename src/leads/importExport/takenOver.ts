// Insurers merge: then lists call policies that are known by another name or number.
import { clientPolicies, policyNumber } from '@/core/policies/policies'
import { areSameNumbered, haveSameTerms, type PolicyTerms, termsOf } from '@/core/policies/policyLikeness'
import type { Policy } from '@/core/records/policy'
import type { ImportedClient, TakenOver } from './importedRow'

/** That this many clients have policies alike in all else is no chance. */
const fewestClients = 3

const pairOf = (stored: PolicyTerms, listed: PolicyTerms) => `${stored.insurer}|${listed.insurer}`

/**
 * Which insurers a list calls by another name than the cards do. Only two names tell it: of one insurer a family may have
 * two policies that are alike in all but their numbers.
 */
export function takenOverIn(clients: readonly ImportedClient[]): TakenOver {
  const counts = new Map<string, number>()
  for (const { known, rows } of clients) {
    const stored = clientPolicies(known).map(termsOf)
    const pairs = rows.flatMap(({ policy }) => {
      const listed = policy && termsOf(policy)
      if (!listed?.insurer || !listed.number) return []
      const isRenamed = (one: PolicyTerms) =>
        !!one.insurer && one.insurer !== listed.insurer && (areSameNumbered(one, listed) || haveSameTerms(one, listed))
      return stored.filter((one) => one.number && isRenamed(one)).map((one) => pairOf(one, listed))
    })
    for (const pair of new Set(pairs)) counts.set(pair, (counts.get(pair) ?? 0) + 1)
  }
  return new Set([...counts].flatMap(([pair, count]) => (count >= fewestClients ? pair : [])))
}

/** As the list would write it if it called the insurer as the card does. */
export function calledAs(stored: PolicyTerms, listed: PolicyTerms, takenOver: TakenOver | undefined): PolicyTerms {
  return takenOver?.has(pairOf(stored, listed)) ? { ...listed, insurer: stored.insurer } : listed
}

/** Whether a policy of the list is a known one under its new number, which may be noted there since an earlier list. */
export function isNumberedAnew(known: Policy, listed: Policy, takenOver: TakenOver | undefined): boolean {
  const [terms, told] = [termsOf(known), termsOf(listed)]
  if (!terms.number || !told.number || terms.start !== told.start) return false
  if (known.notes?.split('\n').includes(numberNote(listed))) return true
  // Of a couple with one policy, one alone has its price, here and there.
  const premium = terms.premium || told.premium || 1
  const [one, other] = [terms, told].map((some) => ({ ...some, premium: some.premium || premium }))
  return !!takenOver?.has(pairOf(terms, told)) && haveSameTerms(one, other)
}

/** The card keeps the number that the client has on his paper, and is found by the new one. */
export function numberNote(listed: Policy): string {
  return [listed.insurer, policyNumber(listed)].filter(Boolean).join(' · ')
}
