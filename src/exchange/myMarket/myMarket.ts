// What an agent bought and listed, in words and figures.
import type { Stored } from '@/core/database/documents'
import { complaintTimeLeft, isListedLead, marketLeadId } from '@/core/leads/marketLeads'
import type { ComplaintRecord, SoldContact } from '@/core/records/exchange'
import type { Lead } from '@/core/records/lead'
import { translate, withColon } from '@/core/texts/text'
import { newestFirst } from '../useBoughtContacts'

const hourMs = 3_600_000
const dayHours = 24

/** A listed lead was bought once by its seller himself, so a purchase alone says nothing. */
export function isSoldBy(uid: string, { purchasedAt, agentUid }: Lead): boolean {
  return !!purchasedAt && agentUid !== uid
}

export interface ListedContact {
  id: string
  /** Null for one who was sold, once the buyer has listed him on or either of them has erased him. */
  lead: Lead | null
  /** Null while he is on offer, and for a sale from before they were recorded. */
  sale: Stored<SoldContact> | null
}

/** One for each sale and one for each client on offer. */
export function listedContacts(leads: readonly Lead[], sales: readonly Stored<SoldContact>[]): ListedContact[] {
  const cards = new Map(
    sales.map((sale) => {
      const isHis = ({ id, purchasedAt }: Lead) => id === marketLeadId(sale.listingId) && purchasedAt === sale.at
      return [sale, leads.find(isHis) ?? null]
    }),
  )
  const sold = [...cards].map(([sale, card]) => ({ id: sale.id, sale, lead: sale.sellerForgotAt ? null : card }))
  const others = leads.filter((lead) => ![...cards.values()].includes(lead))
  const timeOf = ({ lead, sale }: ListedContact) => sale?.at || lead?.updatedAt || lead?.createdAt
  return newestFirst([...others.map((lead) => ({ id: lead.id, lead, sale: null })), ...sold], timeOf)
}

/** The record is opened anew with each purchase. */
export function isOfContact({ leadId, purchasedAt }: ComplaintRecord, { lead, sale }: ListedContact): boolean {
  return sale ? leadId === marketLeadId(sale.listingId) && purchasedAt === sale.at : leadId === lead?.id
}

export function activeListings(uid: string, listed: readonly Lead[]): number {
  return listed.filter((lead) => isListedLead(lead) && !isSoldBy(uid, lead)).length
}

/** The protection lasts as long as complaints are taken. */
export function protectionStatus(
  purchase: Pick<ComplaintRecord, 'purchasedAt'> | null,
  now: Date,
): { active: boolean; text: string } {
  if (!purchase) return { active: false, text: translate('myMarket.noProtection') }
  const hoursLeft = complaintTimeLeft(purchase, now) / hourMs
  if (!(hoursLeft >= 0)) return { active: false, text: translate('myMarket.protectionExpired') }
  const [days, hours] = [Math.floor(hoursLeft / dayHours), Math.floor(hoursLeft % dayHours)]
  return { active: true, text: `${withColon(translate('myMarket.protection'))} ${days}d ${hours}h` }
}

export function termsText({ settlementType, splitPercent, price }: Partial<Lead>): string {
  return settlementType === 'split'
    ? translate('sek.MyMarketDashboard.split', { splitPercent })
    : translate('sek.MyMarketDashboard.cenaPln', { price })
}
