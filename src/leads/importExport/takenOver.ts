// Insurers merge: then lists call policies that are known by another name or number.
import { clientPolicies, policyNumber } from '@/core/policies/policies'
import { areSameNumbered, haveSameTerms, type PolicyTerms, termsOf } from '@/core/policies/policyLikeness'
import type { Policy } from '@/core/records/policy'
import type { ImportedClient, TakenOver } from './importedRow'

/** That so many policies are alike in all else is no chance. Those of one day and price, as pupils have them, count once. */
const fewestAlike = 3

const pairOf = (stored: PolicyTerms, listed: PolicyTerms) => `${stored.insurer}|${listed.insurer}`

/**
 * Which insurers a list calls by another name than the cards do. Only two names tell it: of one insurer a family may have
 * two policies that are alike in all but their numbers.
 */
export function takenOverIn(clients: readonly ImportedClient[]): TakenOver {
  const alike = new Map<string, Set<string>>()
  for (const { known, rows } of clients) {
    const stored = clientPolicies(known).map(termsOf)
    for (const { policy } of rows) {
      const listed = policy && termsOf(policy)
      if (!listed?.insurer || !listed.number) continue
      const isRenamed = (one: PolicyTerms) =>
        !!one.insurer && one.insurer !== listed.insurer && (areSameNumbered(one, listed) || haveSameTerms(one, listed))
      for (const one of stored.filter(({ number }) => number)) {
        if (!isRenamed(one)) continue
        const pair = pairOf(one, listed)
        alike.set(pair, (alike.get(pair) ?? new Set()).add(`${listed.start} ${listed.premium}`))
      }
    }
  }
  return new Set([...alike].flatMap(([pair, { size }]) => (size >= fewestAlike ? pair : [])))
}

/** As the list would write it if it called the insurer as the card does. */
export function calledAs(stored: PolicyTerms, listed: PolicyTerms, takenOver: TakenOver | undefined): PolicyTerms {
  return takenOver?.has(pairOf(stored, listed)) ? { ...listed, insurer: stored.insurer } : listed
}

/** Whether a policy of the list is a known one under its new number, which may be noted there since an earlier list. */
export function isNumberedAnew(known: Policy, listed: Policy, takenOver: TakenOver | undefined): boolean {
  const [terms, told] = [termsOf(known), termsOf(listed)]
  if (!terms.number || !told.number || terms.start !== told.start) return false
  const notes = known.notes?.split('\n') ?? []
  if (notes.includes(numberNote(listed))) return true
  // Of two cars alike in all this, it is the other one's.
  if (notes.some((note) => note.startsWith(`${listed.insurer} · `))) return false
  // Of a couple with one policy, one alone has its price, here and there.
  const premium = terms.premium || told.premium || 1
  const [one, other] = [terms, told].map((some) => ({ ...some, premium: some.premium || premium }))
  return !!takenOver?.has(pairOf(terms, told)) && haveSameTerms(one, other)
}

/** The card keeps the number that the client has on his paper, and is found by the new one. */
export function numberNote(listed: Policy): string {
  return [listed.insurer, policyNumber(listed)].filter(Boolean).join(' · ')
}
