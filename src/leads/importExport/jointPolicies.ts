// Couples and co-owners have one policy, and lists name its premium with each of them.
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { annualValue } from '@/core/leads/sale'
import { areSameNumbered, findSamePolicy, isNumberedYearOf, numberKey, termsOf } from '@/core/policies/policyLikeness'
import { boughtPolicies, premiumOf } from '@/core/policies/sales'
import type { LoadedLead } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import type { ImportedClient, ImportedRow, TakenOver } from './importedRow'
import { type ListedPolicy, listedPolicies } from './listedPolicies'
import { isNumberedAnew } from './takenOver'

interface Holder {
  /** None for a client whom a colleague looks after now. */
  client?: ImportedClient
  listed: ListedPolicy
  /** What his card has of it already. */
  premium: number
}

/**
 * Gives the clients with the premium of such a policy in one's rows alone: of whoever has it on his card, else of the first
 * in the list. `ofColleagues` are rows of clients who went to a colleague with their policy.
 */
export function withPremiumOnce(
  clients: readonly ImportedClient[],
  ofColleagues: readonly ImportedRow[],
  isOfGroup: (row: ImportedRow) => boolean,
): ImportedClient[] {
  const byNumber = new Map<string, Map<ImportedClient | undefined, ImportedRow[]>>()
  const put = (row: ImportedRow, client?: ImportedClient) => {
    const number = row.policy && numberKey(row.policy.number)
    if (!number) return
    const holders = byNumber.get(number) ?? new Map<ImportedClient | undefined, ImportedRow[]>()
    byNumber.set(number, holders.set(client, [...(holders.get(client) ?? []), row]))
  }
  for (const client of clients) if (!client.known?.deleted) for (const row of client.rows) put(row, client)
  for (const row of ofColleagues) put(row)

  const changed = new Map<ImportedRow, ImportedRow>()
  for (const rowsOf of byNumber.values()) {
    if (rowsOf.size < 2 || [...rowsOf.values()].some(([row]) => isOfGroup(row))) continue
    const holders = [...rowsOf]
      .flatMap(([client, rows]) =>
        listedPolicies(rows).map((listed): Holder => {
          const premium = client
            ? premiumOnCard(client.known, listed.policy, rows[0].takenOver)
            : (listed.terms.premium ?? 0)
          return { client, listed, premium }
        }),
      )
      .sort((a, b) => a.listed.line - b.listed.line)
    const payers: Holder[] = []
    for (const holder of new Set([...holders.filter(({ premium }) => premium > 0), ...holders])) {
      if (!payers.some((payer) => areJoint(payer, holder))) payers.push(holder)
      else if (holder.client)
        for (const row of rowsOf.get(holder.client)!) {
          if (!areSameNumbered(termsOf(row.policy!), holder.listed.terms)) continue
          const policy = { ...row.policy!, premium: holder.premium > 0 ? '' : '0' }
          changed.set(row, { ...row, policy, isPaidByOther: true })
        }
    }
  }
  if (changed.size === 0) return [...clients]
  return clients.map((client) => ({ ...client, rows: client.rows.map((row) => changed.get(row) ?? row) }))
}

function areJoint({ listed: { terms: one } }: Holder, { listed: { terms: other } }: Holder): boolean {
  const isOneInsurer = !one.insurer || !other.insurer || one.insurer === other.insurer
  return isOneInsurer && !!one.premium && one.premium === other.premium && areSameNumbered(one, other)
}

/** An older card may have it as the client's amount alone. */
function premiumOnCard(known: LoadedLead | undefined, policy: Policy, takenOver: TakenOver | undefined): number {
  if (known?.status !== statusSprzedana) return 0
  const bought = boughtPolicies(known)
  const isSame = (one: Policy) =>
    isNumberedYearOf(termsOf(policy), termsOf(one)) || isNumberedAnew(one, policy, takenOver)
  const stored = findSamePolicy(bought, policy) ?? bought.find(isSame)
  if (stored) return premiumOf(stored, known, bought)
  return bought.length === 0 ? annualValue(known) : 0
}
