import { allOf, anyOf, where } from '@/core/database/documents'
import { marketplaceSource } from '@/core/leads/marketLeads'
import { leadIndexCollection, marketComplaintsCollection } from '@/core/database/paths'
import type { ComplaintRecord } from '@/core/records/exchange'
import type { Lead } from '@/core/records/lead'
import { odczytajCzasMs } from '@/core/time/readTimes'
import { useList } from '@/ui/useLive'

/** The source of older records. */
const formerSource = 'GIEŁDA'

export interface BoughtContact {
  id: string
  /** Null for a contact from before purchases were recorded. */
  purchase: ComplaintRecord | null
  /** Null once the client was forgotten or given to a colleague: what was bought is still the buyer's matter. */
  lead: Lead | null
}

/** What somebody has bought on the exchange, newest first. */
export function useBoughtContacts(uid: string) {
  const isBought = anyOf(where('purchasedAt', '>', ''), where('source', 'in', [marketplaceSource, formerSource]))
  const purchases = useList<ComplaintRecord>([marketComplaintsCollection], [where('buyerUid', '==', uid)])
  const leads = useList<Lead>([leadIndexCollection], [allOf(where('agentUid', '==', uid), isBought)])
  const contacts = boughtContacts(purchases.records, leads.records)
  return { contacts, loading: purchases.loading || leads.loading, error: purchases.error ?? leads.error }
}

export function boughtContacts(purchases: readonly ComplaintRecord[], leads: readonly Lead[]): BoughtContact[] {
  const leadById = new Map(leads.map((lead) => [lead.id, lead]))
  const recorded = purchases.map((purchase): BoughtContact => {
    return { id: purchase.leadId, purchase, lead: leadById.get(purchase.leadId) ?? null }
  })
  // One with a purchase that is not his was bought by a colleague.
  const older = leads.filter(({ purchasedAt }) => !purchasedAt).map((lead) => ({ id: lead.id, purchase: null, lead }))
  return [...newestFirst(recorded, ({ purchase }) => purchase?.purchasedAt), ...older]
}

export function newestFirst<T>(items: readonly T[], timeOf: (item: T) => unknown): T[] {
  const time = (item: T) => odczytajCzasMs(timeOf(item)) ?? 0
  return items.toSorted((a, b) => time(b) - time(a))
}
