// What of a listing may be known before the client is bought.
import { isSameName, normalizeForNameMatch, surnamesOfCouple } from '@/core/leads/leadNames'
import { marketRules } from '@/core/leads/marketLeads'
import { everydayNames, markNames } from '@/core/people/everydayNames'
import type { LeadGieldy, ListingDetails } from '@/core/records/exchange'
import type { Stored } from '@/core/database/documents'
import { foldAccents } from '@/core/texts/foldText'
import { phoneDigits, phoneKeys, shortestPhone } from '@/core/contact/phoneNumbers'
import { onlyFields } from '../access/fields'
import type { ClientContact, MarketListing } from './marketRecords'

export const detailNames = [
  'category',
  'region',
  'location',
  'clientAge',
  'profession',
  'healthIssues',
  'childAge',
  'leadSource',
  'verifiedDesc',
  'coverageScope',
  'policyGoal',
  'monthlyPremium',
  'coverageAmount',
  'insuredPersons',
  'currentCoverage',
  'insurerPreference',
  'openToFullService',
  'otherInsurance',
  'preferredMeeting',
  'preferredContactTime',
  'formularzKlienta',
  'alertNote',
  'notes',
] as const satisfies (keyof ListingDetails)[]

/** In PLN. For a share of the commission the exchange takes only its fee; the rest is between the two agents. */
export function buyersPrice({ settlementType, price }: Pick<MarketListing, 'settlementType' | 'price'>): number {
  return settlementType === 'split' ? marketRules.B2B_SPLIT_PLATFORM_FEE : price
}

export function publicListing(listing: Stored<MarketListing>, readerUid: string): LeadGieldy {
  const { id, dodanyAt, sellerUid, settlementType, splitPercent, notes } = listing
  const split = settlementType === 'split' && `Podział prowizji: ${splitPercent}% dla agenta, który odstępuje kontakt.`
  return {
    ...onlyFields(listing, detailNames),
    notes: [split, notes].filter(Boolean).join('\n'),
    id,
    dodanyAt,
    basePrice: buyersPrice(listing),
    ...(sellerUid === readerUid && { agentUid: readerUid }),
  }
}

const shortestSurname = 3

/** Whether a text that everybody will read says who the client is. */
export function namesClient(text: string, { name, phone, email }: Partial<ClientContact>): boolean {
  // A first name alone says little.
  const [, ...surnames] = normalizeForNameMatch(name).split(/[ -]+/)
  const words = markNames(text)
  // "Dzwonić w marcu" tells nobody of Anna Marzec.
  const isSaid = (surname: string) =>
    words.some(
      ({ said, isName, isCapital }) =>
        surnamesOfCouple(surname).some((name) => isSameName(said, name)) &&
        (isName || isCapital || !everydayNames.has(surname)),
    )
  return (
    surnames.some((surname) => surname.length >= shortestSurname && isSaid(surname)) ||
    phoneKeys(phone).some((key) => key.length === shortestPhone && phoneDigits(text).includes(key)) ||
    (!!email && foldAccents(text).includes(foldAccents(email.trim())))
  )
}
