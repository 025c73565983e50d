// Completes what was written to a client's record, whoever wrote it; what depends on the writer stands in
// `access/leads/completeWrite`. Each step builds on those before it, so all stand here, in their order.
import { addressesIn, areSlipsApart, toLowerTrimmed } from '@/core/contact/emails'
import { isLentTo } from '@/core/leads/leadAccess'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { complaintStatus, marketOfficeId } from '@/core/leads/marketLeads'
import { annualValue } from '@/core/leads/sale'
import { newId } from '@/core/database/ids'
import { sameValue } from '@/core/database/storedValues'
import { withCompanysNewName } from './completeLead/withCompanysNewName'
import { withNotesOfSales } from './completeLead/withNotesOfSales'
import { withoutSampleMark } from './completeLead/withoutSampleMark'
import { leadsCollection, unsubscribedEmailsCollection } from '@/core/database/paths'
import { clientPolicies, samePolicy, withEachPolicy } from '@/core/policies/policies'
import { categoryOfProduct } from '@/core/policies/productCategory'
import { boughtPolicies, hourOfSale, salesOf } from '@/core/policies/sales'
import type { LeadFields, LeadMeeting } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import { nowIso } from '@/core/time/today'
import { changedFields, recordsIn, withoutFields } from '../access/fields'
import { findOwner, noOwner, ownerOf } from '../access/leads/findOwner'
import type { Follower, Reader } from '../database/contract'
import { backFromMarket, leavesMarket } from '../exchange/listLead'
import { appointmentsPassedOn } from '../lifecycle/inHand'
import { job } from './frame/job'

const choicesOfOwner = ['revealedToManager', 'secretariatMode'] as const

type Step = (before: LeadFields | null, after: LeadFields, reader: Reader) => LeadFields | Promise<LeadFields>

const steps: Step[] = [
  // By its name a sample is told from a client.
  withCompanysNewName,
  (_, after) => withoutSampleMark(after),
  // A new owner is looked for in the client's office, so a listed one comes back to it first.
  offTheMarket,
  withOneOwner,
  (_, after) => withoutLoanToOwner(after),
  withoutFormerOwnersChoices,
  // They go to the owner who was found, or stay with whoever serves him.
  withMeetingsHandedOver,
  withHelperAtMeetings,
  withStatusBeforeComplaint,
  withMomentOfStatus,
  withAnnualAmount,
  withPremiumOfFirst,
  withSaleBeforePolicies,
  withoutStalePlace,
  withLeftMailings,
  // A policy notes its seller, who is the client's owner.
  withNotesOfSales,
]

async function offTheMarket(before: LeadFields | null, after: LeadFields, reader: Reader): Promise<LeadFields> {
  return before && leavesMarket(before, after) ? backFromMarket(before, after, reader) : after
}

/** A lead names its owner twice, by uid and by e-mail. */
async function withOneOwner(before: LeadFields | null, after: LeadFields, reader: Reader): Promise<LeadFields> {
  const old = ownerOf(before)
  const named = ownerOf(after)
  const byEmail = named.agentEmail !== old.agentEmail
  const byUid = named.agentUid !== old.agentUid
  if (byEmail === byUid) return after.agentEmail ? { ...after, agentEmail: named.agentEmail } : after

  // Where nobody answers to the new name, the former owner must still lose the lead.
  const unknown = { ...noOwner, ...(byEmail ? { agentEmail: named.agentEmail } : { agentUid: named.agentUid }) }
  return { ...after, ...((await findOwner(before, after, reader)) ?? unknown) }
}

/** Whoever gets the client who was lent to him has nothing to give back, and owes nobody a closing note. */
function withoutLoanToOwner(lead: LeadFields): LeadFields {
  return isLentTo(lead, { email: lead.agentEmail }) ? { ...lead, isSupportActive: false, supporterEmail: '' } : lead
}

const decidesWhoServesHim = ['agentUid', 'agentEmail', 'supporterEmail', 'isSupportActive', 'secretariatMode'] as const

/** What is still open must neither remind the person who has lost the client, nor be missing in his agent's calendar. */
async function withMeetingsHandedOver(
  before: LeadFields | null,
  after: LeadFields,
  reader: Reader,
): Promise<LeadFields> {
  if (!before || decidesWhoServesHim.every((name) => sameValue(before[name], after[name]))) return after
  const { agentEmail } = ownerOf(after)
  // They may see him still, as managers do, but no longer look after him.
  const leavers = [
    ownerOf(before).agentEmail !== agentEmail && ownerOf(before).agentEmail,
    helperOf(before) !== helperOf(after) && helperOf(before),
  ].filter((email): email is string => !!email)
  const meetings = await appointmentsPassedOn(reader, after, leavers)
  return meetings === after.meetings ? after : { ...after, meetings }
}

function helperOf(lead: LeadFields | null): string {
  return lead && isLentTo(lead, { email: lead.supporterEmail }) ? toLowerTrimmed(lead.supporterEmail) : ''
}

const guestsOf = ({ participants }: LeadMeeting): string[] => (Array.isArray(participants) ? participants : [])

/** To whom the client is lent, he sees in his own calendar what is open with him, until the loan ends. */
function withHelperAtMeetings(before: LeadFields | null, after: LeadFields): LeadFields {
  const [former, helper] = [helperOf(before), helperOf(after)]
  const joins = (meeting: LeadMeeting) =>
    helper !== '' &&
    !meeting.completed &&
    toLowerTrimmed(meeting.user || after.agentEmail) !== helper &&
    !guestsOf(meeting).includes(helper)
  const leaves = (meeting: LeadMeeting) => former !== helper && guestsOf(meeting).includes(former)
  if (!recordsIn(after.meetings).some((meeting) => joins(meeting) || leaves(meeting))) return after
  const meetings = after.meetings?.map((meeting) => {
    if (!meeting || (!joins(meeting) && !leaves(meeting))) return meeting
    const others = guestsOf(meeting).filter((email) => email !== former)
    return { ...meeting, participants: joins(meeting) ? [...others, helper] : others }
  })
  return { ...after, meetings }
}

/** Whether the manager may look at the client and what the secretariat does for him, each adviser says for himself. */
function withoutFormerOwnersChoices(before: LeadFields | null, after: LeadFields): LeadFields {
  const [old, owner] = [ownerOf(before), ownerOf(after)]
  const isSomebodyElse = old.agentUid ? owner.agentUid !== old.agentUid : owner.agentEmail !== old.agentEmail
  if (!before || !isSomebodyElse) return after
  const kept = choicesOfOwner.filter((name) => sameValue(before[name], after[name]))
  return kept.some((name) => after[name]) ? (withoutFields(after, kept) as LeadFields) : after
}

function withStatusBeforeComplaint(before: LeadFields | null, after: LeadFields): LeadFields {
  if (after.status !== complaintStatus || !before || before.status === complaintStatus) return after
  // The listed status is over when the complaint is decided.
  return { ...after, statusBeforeComplaint: before.orgId === marketOfficeId ? undefined : before.status }
}

/** What a page writes has it already, from when it was made (`access/leads/standingStatus`). */
function withMomentOfStatus(before: LeadFields | null, after: LeadFields): LeadFields {
  const isKnown = !before || before.status === after.status || before.statusSetAt !== after.statusSetAt
  return isKnown ? after : { ...after, statusSetAt: Date.now() }
}

/**
 * The amount of a sold client is the year's premium. It stays true when he comes to that status, or leaves it, by no more
 * than a change of status, as with a complaint.
 */
function withAnnualAmount(before: LeadFields | null, after: LeadFields): LeadFields {
  const isSold = after.status === statusSprzedana
  if (!before || isSold === (before.status === statusSprzedana)) return after
  if (changedFields(before, after).some((name) => name === 'amount' || name === 'premiumType')) return after
  const value = annualValue(before)
  return value > 0 ? { ...after, amount: value.toFixed(2), premiumType: 'roczna' } : after
}

/** A sale's premium may stand in the client's amount alone. It goes to its policy when a second one brings its own. */
function withPremiumOfFirst(before: LeadFields | null, after: LeadFields): LeadFields {
  const [first, ...others] = before?.status === statusSprzedana ? boughtPolicies(before) : []
  if (!first || others.length > 0 || first.premium || boughtPolicies(after).length < 2) return after
  const premium = annualValue(before!)
  if (premium === 0) return after
  return withEachPolicy(after, (policy) =>
    samePolicy(policy, first) && !policy.premium ? { ...policy, premium: premium.toFixed(2) } : policy,
  )
}

/**
 * A sale whose policy nobody has entered stands on the client alone. When he buys another, it becomes a policy too, or it
 * would be gone from its month.
 */
function withSaleBeforePolicies(before: LeadFields | null, after: LeadFields): LeadFields {
  const bought = boughtPolicies(after)
  if (!before || bought.length === 0 || boughtPolicies(before).length > 0) return after
  const [sale] = salesOf(before)
  // What was only entered bears no hour, or that sale's own: it may be the missing policy.
  const isSoldSince = (policy: Policy) => (hourOfSale(policy) ?? 0) > sale.time
  if (!sale || !bought.every(isSoldSince)) return after
  const { policyType: product } = before
  const first: Policy = {
    ...{ id: newId(), product, policyCategory: categoryOfProduct(product), isPricedByHead: false },
    ...{ premium: sale.premium.toFixed(2), paymentFrequency: 'annual', soldAt: nowIso(sale.time), soldBy: sale.seller },
    // Nobody knows what it earned, and until now it counted for nothing.
    commissionPercent: 0,
  }
  return { ...after, policies: [first, ...clientPolicies(after)] }
}

function withoutStalePlace(before: LeadFields | null, after: LeadFields): LeadFields {
  const isStale = before && before.address !== after.address && before.lat === after.lat
  return isStale ? withoutFields(after, ['lat', 'lng', 'geocodeStatus']) : after
}

/**
 * Whoever has left the mailings has not come back to them with a new address. Where one was only mistyped, a stranger has
 * left who got the client's letters. Should he get quite another one after that, it may have been he who left.
 */
async function withLeftMailings(before: LeadFields | null, after: LeadFields, reader: Reader): Promise<LeadFields> {
  if (!before || after.leftMailingsAt || before.email === after.email) return after
  const kept = addressesIn(after.email)
  let { mistypedEmail } = after
  for (const address of [before.email, before.mistypedEmail].flatMap((text) => addressesIn(text))) {
    if (kept.includes(address)) continue
    const left = await reader.find<{ unsubscribedAt?: string }>([unsubscribedEmailsCollection, address])
    if (!left) continue
    if (!kept.some((one) => areSlipsApart(one, address))) {
      return { ...after, leftMailingsAt: left.unsubscribedAt || nowIso() }
    }
    mistypedEmail = address
  }
  return mistypedEmail ? { ...after, mistypedEmail } : after
}

const completeLead: Follower<LeadFields> = {
  collection: leadsCollection,
  // With the first form older policies got the note of their sale, and with the next two sales without a policy got that
  // of their seller, and buyers without one lost the sale of their import. With the fourth, sales got their seller's rates,
  // and samples that had been typed over became clients. With the fifth so did those with a percent of their own, and listed
  // policies the day from which they will count. With the sixth, lists call companies that were renamed by their new name.
  copyFormat: 6,
  async complete({ before, after }, reader) {
    let lead = after
    for (const step of steps) lead = await step(before, lead, reader)
    return lead
  },
}

export default job({ followers: [completeLead] })
