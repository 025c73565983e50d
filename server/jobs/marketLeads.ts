// Keeps a listing and its lead in step, and what a seller's office wrote about a client with that office.
import { where } from '@/core/database/documents'
import { exchangeLeadId, marketOfficeId } from '@/core/leads/marketLeads'
import { matches } from '@/core/database/query'
import { addressesIn, readAddress } from '@/core/contact/emails'
import {
  leadsCollection,
  mailQueueCollection,
  marketComplaintsCollection,
  usersCollection,
} from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import type { MailQueueItem } from '@/core/records/messages'
import type { UserProfile } from '@/core/records/user'
import { allRules } from '../access/allRules'
import type { Follower } from '../database/contract'
import { anyId, patternSegments } from '../database/matchesPattern'
import { idWithSeller } from '../exchange/sellersPart'
import { withdrawLead } from '../exchange/listLead'
import { listingPath, type MarketListing } from '../exchange/marketRecords'
import { isBoughtFromAgent } from '../exchange/isBoughtFromAgent'
import { goneMark, openMattersOf } from '../lifecycle/lifecycle'
import { job } from './frame/job'

type FollowerTransaction = Parameters<NonNullable<Follower['follow']>>[1]

const keepListing: Follower<LeadFields> = {
  collection: leadsCollection,
  copyFormat: null,

  async follow({ id, before, after }, tx) {
    if (before?.orgId !== marketOfficeId || after?.orgId === marketOfficeId) return
    const listing = await tx.find<MarketListing>(listingPath(exchangeLeadId(id)))
    if (listing?.onOffer) tx.update(listingPath(listing.id), { onOffer: false, sellerUid: '' })
    if (!isBoughtFromAgent(before, after)) return
    await stopPlannedMails(tx, before)
    await leaveWithSeller(tx, id, before)
  },
}

/** What the seller had planned to write to the client is no longer his to send. A mail to a typed address names no client. */
async function stopPlannedMails(tx: FollowerTransaction, { agentUid, email }: LeadFields): Promise<void> {
  const addresses = addressesIn(email)
  if (!agentUid || addresses.length === 0) return
  const planned = [where('agentId', '==', agentUid), where('status', '==', 'pending')]
  for (const { id, to } of await tx.list<MailQueueItem>([mailQueueCollection], planned)) {
    if (addresses.includes(readAddress(to))) tx.update([mailQueueCollection, id], { status: 'error' })
  }
}

/**
 * Whatever names the client by his id would else open to his buyer. What was still to be done for him ends: neither the
 * seller nor his assistants call somebody else's client.
 */
async function leaveWithSeller(tx: FollowerTransaction, leadId: string, { agentUid }: LeadFields): Promise<void> {
  const formerId = idWithSeller(leadId, agentUid)
  for (const { collection, keys = [], lifecycle } of allRules) {
    const segments = patternSegments(collection)
    // The record of complaints has just been opened for the buyer.
    if (!keys.includes('leadId') || segments.includes(anyId) || collection === marketComplaintsCollection) continue
    const matters = openMattersOf(lifecycle)
    const ending = matters && !matters.staysWithSeller ? matters.open : false
    for (const record of await tx.list(segments, [where('leadId', '==', leadId)])) {
      const ends = matches(ending, record, record.id)
      tx.update([...segments, record.id], { leadId: formerId, ...(ends && { [goneMark]: true }) })
    }
  }
}

/** What a deleted account had on sale goes back to its office. */
const endSales: Follower<UserProfile> = {
  collection: `D/${usersCollection}`,
  copyFormat: null,
  async follow({ id, after }, tx) {
    if (after) return
    const listed = [where('agentUid', '==', id), where('orgId', '==', marketOfficeId)]
    for (const lead of await tx.list([leadsCollection], listed)) withdrawLead(tx, lead.id)
  },
}

export default job({ followers: [keepListing, endSales] })
