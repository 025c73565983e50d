// Leads that come from the leads exchange.
import { odczytajCzasMs } from '../time/readTimes'
import type { Lead } from '../records/lead'

export const marketplaceSource = 'GIEŁDA KELVO'

/** The office in which a lead stands while it is listed. It grants nobody anything. */
export const marketOfficeId = 'kelvo-lead-market'

/** Of a lead that is listed for other agents, and of one that the exchange took over from there. */
export const listedStatuses: readonly string[] = ['strefa_wymiany', 'gielda_glowna']

export const complaintStatus = 'reklamacja'
/** The complaint was upheld and the price refunded. */
export const refundedStatus = 'archiwum'

const exchangeIdPrefix = /^GIE[LŁ]DA_/
export const complaintPeriodMs = 338 * 3_600_000

export function isMarketplaceLead(lead: Partial<Pick<Lead, 'id' | 'source'>> | null | undefined): boolean {
  return lead?.source === marketplaceSource || hasExchangeId(lead?.id ?? '')
}

export function hasExchangeId(leadId: string): boolean {
  return exchangeIdPrefix.test(leadId)
}

/** The id of a bought lead among the clients. */
export function marketLeadId(listingId: string): string {
  return `GIELDA_${listingId}`
}

/** The id under which the exchange itself knows a bought lead. */
export function exchangeLeadId(leadId: string): string {
  return leadId.replace(exchangeIdPrefix, '')
}

export function isListedLead(lead: Pick<Lead, 'status'>): boolean {
  return listedStatuses.includes(lead.status ?? '')
}

const closedToComplaints = [complaintStatus, refundedStatus, 'odrzucony', ...listedStatuses]

/** Once for each purchase, and not while it is on sale again. */
export function canComplainMarketLead(lead: Lead | null | undefined, now = new Date()): boolean {
  if (!lead || !isMarketplaceLead(lead) || lead.deleted || lead.adminComplaintDecision) return false
  if (closedToComplaints.includes(lead.status ?? '')) return false
  const boughtAt = odczytajCzasMs(lead.createdAt)
  return boughtAt === null || now.getTime() - boughtAt <= complaintPeriodMs
}

export const voivodeships: readonly string[] = [
  'Dolnośląskie',
  'Kujawsko-Pomorskie',
  'Lubelskie',
  'Lubuskie',
  'Łódzkie',
  'Małopolskie',
  'Mazowieckie',
  'Opolskie',
  'Podkarpackie',
  'Podlaskie',
  'Pomorskie',
  'Śląskie',
  'Świętokrzyskie',
  'Warmińsko-Mazurskie',
  'Wielkopolskie',
  'Zachodniopomorskie',
]

export const marketCategories: readonly string[] = ['Życie', 'Majątek', 'Firma', 'Kredyt', 'Grupowe', 'Komunikacja']

export const marketRules = { B2B_SPLIT_PLATFORM_FEE: 10, PROTECTION_PERIOD_DAYS: 7 } as const

/** A listing's description that begins like this was generated, and is not quoted on its card. */
export const marketAutoDescPrefix = 'SZUKANA OCHRONA:'
