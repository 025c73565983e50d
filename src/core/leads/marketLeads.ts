// Leads that come from the leads exchange.
import { odczytajCzasMs } from '../time/readTimes'
import type { Lead } from '../records/lead'

export const marketplaceSource = 'GIEŁDA KELVO'

const exchangeIdPrefix = /^GIE[LŁ]DA_/
const complaintPeriodMs = 338 * 3_600_000

export function isMarketplaceLead(lead: Partial<Pick<Lead, 'id' | 'source'>> | null | undefined): boolean {
  return lead?.source === marketplaceSource || hasExchangeId(lead?.id ?? '')
}

export function hasExchangeId(leadId: string): boolean {
  return exchangeIdPrefix.test(leadId)
}

/** The id under which the exchange itself knows a bought lead. */
export function exchangeLeadId(leadId: string): string {
  return leadId.replace(exchangeIdPrefix, '')
}

export function canComplainMarketLead(lead: Lead | null | undefined, now = new Date()): boolean {
  if (!lead || !isMarketplaceLead(lead) || lead.deleted) return false
  if (lead.status === 'reklamacja' || lead.status === 'odrzucony') return false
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
