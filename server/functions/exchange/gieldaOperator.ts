// The exchange's own side: it adds contacts, takes them off sale and decides complaints.
import { z } from 'zod'
import { serverTime, type Stored, type Transaction, where } from '@/core/database/documents'
import { exchangeLeadId, marketCategories, marketLeadId, marketRules, voivodeships } from '@/core/leads/marketLeads'
import { newId, randomBase36 } from '@/core/database/ids'
import { dataPath, leadIndexCollection, messagesCollection, userPath } from '@/core/database/paths'
import { nazwaLubEmail } from '@/core/people/people'
import { officeIdOf } from '@/core/people/roles'
import { phoneDigits, phoneKeys, shortestPhone } from '@/core/contact/phoneNumbers'
import type { LeadIndexRecord } from '@/core/records/lead'
import type { ChatMessage } from '@/core/records/messages'
import type { UserProfile } from '@/core/records/user'
import type { Caller } from '../../access/caller'
import { addAuditEntry, writeAuditEntry } from '../../addAuditEntry'
import type { Reader } from '../../database/contract'
import { decideComplaint } from '../../exchange/decideComplaint'
import { withdrawLead } from '../../exchange/listLead'
import { listingPath, listingsCollection, type MarketListing, stockListing } from '../../exchange/marketRecords'
import { namesClient } from '../../exchange/publicListing'
import { noteErased } from '../../lifecycle/erasedOnRequest'
import { say, sayTo } from '../../say'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'

/**
 * Optional free text: a field left out becomes '', so the handler can join the details without
 * meeting undefined.
 */
const text = z.string().trim().max(2000).default('')

const offer = z.object({
  akcja: z.literal('oferta'),
  contact: z.object({
    name: z.string().trim().min(2).max(200),
    phone: z
      .string()
      .trim()
      .max(30)
      .refine((phone) => phoneDigits(phone).length >= shortestPhone),
    email: z.email().or(z.literal('')).default(''),
    address: text,
  }),
  /** He knows that the number is on sale already, or was sold. */
  ponownie: z.boolean().default(false),
  /** Whole PLN. */
  price: z.int().min(1).max(marketRules.DEAREST_LEAD),
  category: z.string().refine((category) => marketCategories.includes(category)),
  region: z.string().refine((region) => region === '' || voivodeships.includes(region)),
  location: text,
  clientAge: text,
  profession: text,
  healthIssues: text,
  childAge: text,
  leadSource: text,
  verifiedDesc: text,
  coverageScope: text,
  policyGoal: text,
  monthlyPremium: text,
  coverageAmount: text,
  insuredPersons: text,
  currentCoverage: text,
  insurerPreference: text,
  openToFullService: text,
  preferredMeeting: text,
  preferredContactTime: text,
  alertNote: text,
  notes: text,
})

/**
 * A decision needs written reasons of at least 3 characters after trimming, whether the complaint
 * is upheld or rejected.
 */
const decision = z.object({
  akcja: z.literal('reklamacja'),
  leadId: z.string().min(1),
  uznana: z.boolean(),
  uzasadnienie: z.string().trim().min(3).max(2000),
})

const withdrawal = z.object({ akcja: z.literal('wycofaj'), id: z.string().min(1) })

/**
 * The value of akcja picks the schema and then the branch in handle: an offer and a withdrawal
 * each return from their own branch, and what is left is a decision on a complaint.
 */
export default serverFunction({
  caller: 'super-admin',
  refusesVisits: true,
  body: z.discriminatedUnion('akcja', [offer, decision, withdrawal]),
  async handle({ body, caller, documents }) {
    if (body.akcja === 'oferta') {
      const { akcja: _, contact, price, ponownie, ...details } = body
      // The contact is taken out of details first, so its own name and phone are not part of the
      // searched text. The remaining values are joined by line breaks, which lets one call cover
      // them all.
      if (namesClient(Object.values(details).join('\n'), contact)) {
        throw new Refusal(400, say('server.exchange.offerNamesClient'))
      }
      // A known number stores nothing and answers znany. Sending the same offer with ponownie set
      // to true skips the lookup and puts it on sale.
      if (!ponownie && (await isKnownNumber(documents, contact.phone))) return { znany: true }
      const id = randomBase36(20)
      await documents.set(listingPath(id), stockListing({ ...details, contact, price }))
      return { id }
    }
    if (body.akcja === 'wycofaj') {
      return documents.transaction(async (tx) => {
        const listing = await tx.read<MarketListing>(listingPath(body.id))
        // Throwing inside the transaction abandons it, so a contact that is no longer on offer
        // gets neither an audit entry nor a message to its seller.
        if (!listing.onOffer) throw new Refusal(409, say('server.changedMeanwhile'))
        // Written through tx, so the entry is saved together with the withdrawal or not at all.
        // Without a sellerUid the spread adds nothing, and the entry carries no leadId.
        writeAuditEntry(tx, caller, {
          type: 'warning',
          action: 'OFERTA_GIELDY_ZDJETA',
          details: `Zdjęto z Giełdy kontakt ${body.id}.`,
          ...(listing.sellerUid && { leadId: marketLeadId(body.id) }),
        })
        // A contact with a seller goes through withdrawLead, and the return keeps it from the
        // deletion below, which is for the exchange's own stock.
        if (listing.sellerUid) {
          withdrawLead(tx, marketLeadId(body.id), caller.email)
          const seller = await tx.find<UserProfile>(userPath(listing.sellerUid))
          if (seller) tellSeller(tx, caller, seller, listing)
          return
        }
        // The exchange's own stock has no seller to hear of it, so the listing is deleted outright
        // and the erasure noted in the same transaction.
        tx.delete(listingPath(body.id))
        noteErased(tx, listingPath(body.id))
      })
    }
    const { leadId, uznana: isUpheld, uzasadnienie: reasons } = body
    // The request names the lead, while decideComplaint works on the listing, so the id is
    // converted here. The audit entry below keeps the lead's id.
    const listingId = exchangeLeadId(leadId)
    await documents.transaction((tx) => decideComplaint(tx, { listingId, isUpheld, reasons, by: caller.email }))
    // Runs after the transaction has succeeded, so a decision that decideComplaint refuses by
    // throwing leaves no entry.
    await addAuditEntry(documents, caller, {
      type: 'warning',
      action: 'REKLAMACJA_GIELDY',
      details: `${isUpheld ? 'Uznano' : 'Odrzucono'} reklamację kontaktu ${leadId}. ${reasons}`,
      leadId,
    })
  },
})

/**
 * Looks first among contacts now on offer, then among clients in the lead index that carry a
 * purchasedAt. An indexed client without that field does not make the number known.
 */
async function isKnownNumber(documents: Reader, phone: string): Promise<boolean> {
  const keys = phoneKeys(phone)
  // One shared key is enough: numbers with keys [a, b] and [b, c] count as the same through b.
  const isSame = (other?: string) => phoneKeys(other).some((key) => keys.includes(key))
  const stock = await documents.list<MarketListing>([listingsCollection], [where('onOffer', '==', true)])
  if (stock.some(({ contact }) => isSame(contact?.phone))) return true
  // array-contains tests for a single value, so each key gets its own query, and they run side by
  // side. A client found under two keys appears twice, which does no harm to some().
  const clients = keys.map((key) =>
    documents.list<LeadIndexRecord>([leadIndexCollection], [where('phoneKeys', 'array-contains', key)]),
  )
  return (await Promise.all(clients)).flat().some(({ purchasedAt }) => !!purchasedAt)
}

/** A word to him in the messenger, which also rings his phone. */
function tellSeller(
  tx: Transaction,
  caller: Caller,
  seller: Stored<UserProfile>,
  listing: Stored<MarketListing>,
): void {
  const { category, location, region } = listing
  // The region stands in only when the location is empty: category A with location B and region C
  // gives "A, B", and without the location "A, C".
  const offer = [category, location || region].filter(Boolean).join(', ')
  const notice: Omit<ChatMessage, 'timestamp'> = {
    text: sayTo(seller)('server.exchange.takenOff', { offer }),
    senderEmail: caller.email,
    senderName: nazwaLubEmail(caller.profile) || caller.email,
    recipientEmail: seller.email,
    leadId: marketLeadId(listing.id),
    orgId: officeIdOf(seller),
    read: false,
  }
  // The timestamp joins only here because serverTime() is filled in by the database; the message
  // is created in the caller's transaction, so it exists only if the withdrawal goes through.
  tx.create(dataPath(messagesCollection, newId()), { ...notice, timestamp: serverTime() })
}
