// What an agent bought and listed, in figures.
import { isListedLead, marketRules, refundedStatus } from '@/core/leads/marketLeads'
import type { Lead } from '@/core/records/lead'
import { translate } from '@/core/text'
import { odczytajCzasMs } from '@/core/time/readTimes'

const hourMs = 3_600_000
const dayHours = 24
const usualPrice = 50

/** What was paid, also while the lead is listed for another price. */
export function purchaseTerms(lead: Lead): Pick<Lead, 'price' | 'settlementType' | 'splitPercent' | 'originalOwnerId'> {
  return isListedLead(lead) && lead.beforeListing ? lead.beforeListing : lead
}

export function spentOn(bought: readonly Lead[]): number {
  return bought
    .filter(({ status }) => status !== refundedStatus)
    .map(purchaseTerms)
    .map((terms) => (terms.settlementType === 'split' ? marketRules.B2B_SPLIT_PLATFORM_FEE : terms.price || usualPrice))
    .reduce((sum, price) => sum + price, 0)
}

/** A listed lead was bought once by its seller himself, so a purchase alone says nothing. */
export function isSoldBy(uid: string, { purchasedAt, agentUid }: Lead): boolean {
  return !!purchasedAt && agentUid !== uid
}

export function activeListings(uid: string, listed: readonly Lead[]): number {
  return listed.filter((lead) => isListedLead(lead) && !isSoldBy(uid, lead)).length
}

export function protectionStatus(purchasedAt: unknown, now = Date.now()): { active: boolean; text: string } {
  if (!purchasedAt) return { active: false, text: translate('myMarket.noProtection') }
  const boughtAt = odczytajCzasMs(purchasedAt) ?? -Infinity
  const hoursLeft = marketRules.PROTECTION_PERIOD_DAYS * dayHours - (now - boughtAt) / hourMs
  if (!(hoursLeft > 0)) return { active: false, text: translate('myMarket.protectionExpired') }
  const [days, hours] = [Math.floor(hoursLeft / dayHours), Math.floor(hoursLeft % dayHours)]
  return { active: true, text: `${translate('myMarket.protection')}: ${days}d ${hours}h` }
}

export function termsText({ settlementType, splitPercent, price }: Partial<Lead>): string {
  return settlementType === 'split'
    ? translate('sek.MyMarketDashboard.split', { splitPercent })
    : translate('sek.MyMarketDashboard.cenaPln', { price })
}
