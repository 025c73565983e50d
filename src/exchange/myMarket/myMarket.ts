// What an agent bought and listed, in words and figures.
import { complaintTimeLeft, isListedLead } from '@/core/leads/marketLeads'
import type { ComplaintRecord } from '@/core/records/exchange'
import type { Lead } from '@/core/records/lead'
import { translate, withColon } from '@/core/text'

const hourMs = 3_600_000
const dayHours = 24

/** A listed lead was bought once by its seller himself, so a purchase alone says nothing. */
export function isSoldBy(uid: string, { purchasedAt, agentUid }: Lead): boolean {
  return !!purchasedAt && agentUid !== uid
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
