// A bought lead goes back on sale, and leaves it again.
import { arrayUnion, type Transaction, where } from '@/core/database/documents'
import { makeHistoryEntry, toHistoryArray } from '@/core/leads/leadHistory'
import { endedLoan } from '@/core/leads/leadLoans'
import { exchangeLeadId, isListedLead, listedStatuses, marketOfficeId, marketRules } from '@/core/leads/marketLeads'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { leadPath, userPath } from '@/core/database/paths'
import { isRealOfficeId, officeIdOf } from '@/core/people/roles'
import { boughtPolicies, formerSalesOf } from '@/core/policies/sales'
import type { ComplaintRecord, ListingTerms } from '@/core/records/exchange'
import type { FormerSales, LeadFields } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import type { TextValues } from '@/core/texts/text'
import { nowIso } from '@/core/time/today'
import { onlyFields, withoutFields } from '../access/fields'
import { officeOfLead, ownerOf } from '../access/leads/findOwner'
import { withKeptSale } from '../access/leads/keptSale'
import { listingFields } from '../access/leads/leadFields'
import type { Reader } from '../database/contract'
import { Refusal } from '../functions/frame/Refusal'
import { pay, readWallet } from '../money/wallets'
import { say } from '../say'
import { complaintPath, listingPath, listingsCollection, type MarketListing } from './marketRecords'
import { namesClient } from './publicListing'

const { LISTING_FEE: listingFee } = marketRules
const mostListings = 2

interface Seller {
  uid: string
  email: string
  name: string
}

/** With `kod`, nothing that the seller could change in his offer would help. */
function refuse(kod: string, key: string, values?: TextValues): never {
  throw new Refusal(409, say(key, values), { kod })
}

export async function listLead(
  tx: Transaction,
  documents: Reader,
  { leadId, seller, terms }: { leadId: string; seller: Seller; terms: ListingTerms },
  now = new Date(),
): Promise<void> {
  const listingId = exchangeLeadId(leadId)
  const [lead, listing, complaint] = await Promise.all([
    tx.find<LeadFields>(leadPath(leadId)),
    tx.find<MarketListing>(listingPath(listingId)),
    tx.find<ComplaintRecord>(complaintPath(listingId)),
  ])
  if (!lead || lead.agentUid !== seller.uid) throw new Refusal(403, say('server.noRight'))
  if (!listing?.purchaseId || complaint?.leadId !== leadId) refuse('zrodlo', 'sek.akcjeKlienta.tylkoZGieldy')
  if (lead.deleted || lead.isSystemHidden || ['REKLAMACJA', 'UZNANA'].includes(complaint.status))
    refuse('stan', 'server.exchange.notForSale')
  if (isListedLead(lead) || listing.onOffer) refuse('stan', 'server.exchange.isListed')

  // Every listing changes the wallet, so of two at once the second is counted anew.
  const wallet = await readWallet(tx, seller.uid)
  const ownListings = [where('onOffer', '==', true), where('sellerUid', '==', seller.uid)]
  const fee = { kwota: listingFee }
  if (wallet.wlasne + wallet.premia < listingFee * 100) refuse('saldo', 'sek.akcjeKlienta.brakSrodkow', fee)
  if ((await documents.list([listingsCollection], ownListings)).length >= mostListings) {
    refuse('limit', 'sek.akcjeKlienta.limitOgloszen')
  }
  if (namesClient(terms.marketNote, lead)) throw new Refusal(400, say('server.exchange.noteNamesClient'))

  const details = `Wystawienie kontaktu ${listingId}`
  await pay(tx, seller.uid, listingFee * 100, { kind: 'oplata', details, by: seller.email })
  const { price, settlementType, marketNote } = terms
  const splitPercent = settlementType === 'split' ? terms.splitPercent : null
  const settlement = splitPercent === null ? `${price} PLN` : `${splitPercent}%`
  const entry = `🚀 Wystawiono w Strefie Wymiany B2B. Rozliczenie: ${settlement}. Pobrano prowizję: ${listingFee} PLN.`
  tx.update(leadPath(leadId), {
    ...(lead.isSupportActive && endedLoan),
    status: listedStatuses[0],
    orgId: marketOfficeId,
    originalOwnerId: seller.uid,
    originalOwnerName: seller.name || seller.email,
    marketType: 'b2b',
    price,
    settlementType,
    splitPercent,
    marketNote,
    beforeListing: onlyFields(lead, [...listingFields, 'orgId', 'status']),
    updatedAt: nowIso(now),
    history: arrayUnion(makeHistoryEntry('system', entry, seller.email, now)),
  })
  tx.update(listingPath(listingId), {
    onOffer: true,
    sellerUid: seller.uid,
    price,
    settlementType,
    splitPercent,
    notes: marketNote,
    dodanyAt: nowIso(now),
  })
}

/** The seller's fee is not returned. `by` is the exchange's own side, when it takes the offer off. */
export function withdrawLead(tx: Transaction, leadId: string, by?: string): void {
  const history = by && { history: arrayUnion(makeHistoryEntry('system', takenOffEntry, by)) }
  tx.update(leadPath(leadId), { status: statusOfBefore, updatedAt: nowIso(), ...history })
}

const takenOffEntry = 'Operator Giełdy zdjął ten kontakt ze sprzedaży.'

/** With it he comes back as whoever he was. */
const statusOfBefore = ''

/** A buyer is one again. Listings from before tell it by what he has bought here. */
function statusBack(lead: LeadFields): string {
  const { beforeListing, soldAt } = lead
  const wasBuyer = beforeListing?.status
    ? beforeListing.status === statusSprzedana
    : !!soldAt && boughtPolicies(lead).length > 0
  return wasBuyer ? statusSprzedana : 'W obsłudze'
}

/** What he was sold before he was listed. It stays in the figures of his seller and her office, whoever buys him. */
export function salesBeforeListing(lead: LeadFields): FormerSales[] {
  const asBefore = { ...lead, status: statusBack(lead), orgId: officeOfLead(lead) }
  return formerSalesOf(asBefore, true).map((sales) => ({ ...sales, atExchange: true }))
}

/** Whoever works on a listed client again, trashes him or gives him away, has taken him off the exchange. */
export function leavesMarket(before: LeadFields | null, after: LeadFields): boolean {
  return (
    before?.orgId === marketOfficeId &&
    after.orgId === marketOfficeId &&
    (!isListedLead(after) ||
      !!after.deleted ||
      !!after.isSystemHidden ||
      after.agentUid !== before.agentUid ||
      ownerOf(after).agentEmail !== ownerOf(before).agentEmail)
  )
}

/** The lead with its purchase's own terms again, in its office. Whoever worked alone may have joined one meanwhile. */
export async function backFromMarket(before: LeadFields, after: LeadFields, reader: Reader): Promise<LeadFields> {
  const { orgId, status: _former, ...terms } = after.beforeListing ?? {}
  const agent = before.agentUid ? await reader.find<UserProfile>(userPath(before.agentUid)) : null
  const history = toHistoryArray(after.history)
  const isTold = history.at(-1)?.content === takenOffEntry
  const entry = makeHistoryEntry('system', 'Wycofano kontakt z Giełdy.', before.agentEmail ?? '')
  const formerStatus = statusBack(after)
  const back: LeadFields = {
    ...(withoutFields(after, [...listingFields, 'beforeListing']) as LeadFields),
    ...terms,
    status: isListedLead(after) || after.status === statusOfBefore ? formerStatus : after.status,
    orgId: officeIdOf(agent && !isRealOfficeId(orgId) ? agent : { orgId }),
    history: isTold ? history : [...history, entry],
  }
  return withKeptSale({ ...before, status: formerStatus }, back)
}
