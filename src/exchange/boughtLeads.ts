// The clients whom somebody bought on the exchange.
import { allOf, anyOf, type Condition, where } from '@/core/database/documents'
import { marketplaceSource } from '@/core/leads/marketLeads'
import type { Lead } from '@/core/records/lead'
import { odczytajCzasMs } from '@/core/time/readTimes'

/** The source of older records. */
const formerSource = 'GIEŁDA'

export function boughtBy(uid: string): Condition {
  const isBought = anyOf(where('purchasedAt', '>', ''), where('source', 'in', [marketplaceSource, formerSource]))
  return allOf(where('agentUid', '==', uid), isBought)
}

export function newestFirst(leads: readonly Lead[], timeOf: (lead: Lead) => unknown): Lead[] {
  const time = (lead: Lead) => odczytajCzasMs(timeOf(lead)) ?? 0
  return leads.toSorted((a, b) => time(b) - time(a))
}
