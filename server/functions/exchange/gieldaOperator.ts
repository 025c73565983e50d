// The exchange's own side: it adds contacts, takes them off sale and decides complaints.
import { z } from 'zod'
import { exchangeLeadId, marketCategories, marketLeadId, voivodeships } from '@/core/leads/marketLeads'
import { randomBase36 } from '@/core/ids'
import { phoneDigits, shortestPhone } from '@/core/phoneNumbers'
import { addAuditEntry } from '../../addAuditEntry'
import { decideComplaint } from '../../exchange/decideComplaint'
import { withdrawLead } from '../../exchange/listLead'
import { listingPath, type MarketListing, stockListing } from '../../exchange/marketRecords'
import { namesClient } from '../../exchange/publicListing'
import { noteErased } from '../../lifecycle/erasedOnRequest'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'

const text = z.string().trim().max(2000).default('')
const dearestLead = 10_000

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
  /** Whole PLN. */
  price: z.int().min(1).max(dearestLead),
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

const decision = z.object({
  akcja: z.literal('reklamacja'),
  leadId: z.string().min(1),
  uznana: z.boolean(),
  uzasadnienie: z.string().trim().min(3).max(2000),
})

const withdrawal = z.object({ akcja: z.literal('wycofaj'), id: z.string().min(1) })

export default serverFunction({
  caller: 'super-admin',
  refusesVisits: true,
  body: z.discriminatedUnion('akcja', [offer, decision, withdrawal]),
  async handle({ body, caller, documents }) {
    if (body.akcja === 'oferta') {
      const { akcja: _, contact, price, ...details } = body
      if (namesClient(Object.values(details).join('\n'), contact)) {
        throw new Refusal(400, say('server.exchange.offerNamesClient'))
      }
      const id = randomBase36(20)
      await documents.set(listingPath(id), stockListing({ ...details, contact, price }))
      return { id }
    }
    if (body.akcja === 'wycofaj') {
      return documents.transaction(async (tx) => {
        const listing = await tx.read<MarketListing>(listingPath(body.id))
        if (!listing.onOffer) throw new Refusal(409, say('server.changedMeanwhile'))
        if (listing.sellerUid) return withdrawLead(tx, marketLeadId(body.id))
        tx.delete(listingPath(body.id))
        noteErased(tx, listingPath(body.id))
      })
    }
    const { leadId, uznana: isUpheld, uzasadnienie: reasons } = body
    const listingId = exchangeLeadId(leadId)
    await documents.transaction((tx) => decideComplaint(tx, { listingId, isUpheld, reasons, by: caller.email }))
    await addAuditEntry(documents, caller, {
      type: 'warning',
      action: 'REKLAMACJA_GIELDY',
      details: `${isUpheld ? 'Uznano' : 'Odrzucono'} reklamację kontaktu ${leadId}. ${reasons}`,
      leadId,
    })
  },
})
