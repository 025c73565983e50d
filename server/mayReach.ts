import { anyOf, type Condition, where } from '@/core/database/documents'
import { addressesIn, areSlipsApart, readAddress } from '@/core/contact/emails'
import { differ, isSameFullName, marksOf } from '@/core/leads/clientMarks'
import { hasDied, hasRefusedContact, mayWriteTo, standingAnswer, type WritingPurpose } from '@/core/leads/consents'
import { leadIndexCollection, unsubscribedEmailsCollection } from '@/core/database/paths'
import { leadDisplayName } from '@/core/leads/leadNames'
import { namesAgree } from '@/core/people/people'
import { isRealOfficeId } from '@/core/people/roles'
import { phoneKeys } from '@/core/contact/phoneNumbers'
import type { Lead, LeadFields } from '@/core/records/lead'
import type { Documents } from './database/contract'

interface Message {
  purpose: WritingPurpose
  /** An e-mail address, or a phone number. */
  to: string
  /** In whose name it goes. */
  from: { uid: string; orgId?: string }
  /** None when the address was typed. */
  lead?: LeadFields | null
}

/**
 * May this client be written to, and at this address? A family often shares one, so whoever there has refused, or left
 * the mailings, is not reached through somebody else's record either. After his death his family reads there alone.
 */
export async function mayReach(documents: Documents, { purpose, to, from, lead }: Message): Promise<boolean> {
  if (lead && !mayWriteTo(lead, purpose)) return false
  const address = to.includes('@') && readAddress(to)
  const ownAddresses = addressesIn(lead?.email)
  if (address) {
    // Whoever has left at one of his addresses has left at the other, also at one that he got since.
    const cards = lead ? [lead, ...(await otherCardsOf(documents, from, lead))] : []
    if (cards.some(({ leftMailingsAt }) => leftMailingsAt)) return false
    // Two colleagues may both have entered him, and he has told one of them.
    if (lead && cards.some((card) => hasRefusedContact(card) && !hasAgreedSince(lead, card))) return false
    // His other card may still have a mistyped address, which a stranger reads.
    const own = cards.flatMap(({ email }) => addressesIn(email)).filter((one) => !areSlipsApart(one, address))
    for (const one of new Set([address, ...own]))
      if (await documents.find([unsubscribedEmailsCollection, one])) return false
  }
  const isThere = address ? atAddresses(address) : atNumber(to)
  // A typed address that is none reaches nobody; a client's number too short to compare is his own affair.
  if (isThere.length === 0) return !!lead && !to.includes('@')
  // Of a couple with one address, the other may still read there.
  const isNamed = !address || ownAddresses.includes(address)
  const refusals = [clientsOf(from), anyOf(...isThere), isNamed ? hasRefused : anyOf(hasRefused, hasLeft)]
  if (!lead) return (await documents.count([leadIndexCollection], refusals)) === 0
  const refusing = await documents.list<Lead>([leadIndexCollection], refusals)
  if (refusing.length === 0) return true
  // What he refused to a colleague he may have taken back since.
  return refusing.every((other) => {
    const isHis = isSamePerson(lead, other)
    if (hasDied(other) && !isHis) return true
    return hasAgreedSince(lead, other) && (isHis || (purpose === 'reminder' && other.deleted))
  })
}

/** Of two cards with one address or number. A mere "Nowak" may be her husband. */
function isSamePerson(one: LeadFields, other: LeadFields): boolean {
  const [some, others] = [one, other].map((card) => marksOf(card, '', []))
  const isNamesake = isSameFullName(leadDisplayName(one), leadDisplayName(other))
  return isNamesake && !differ(some, others, 'born') && !differ(some, others, 'phone')
}

/**
 * By his number and name: he may have been deleted, and entered anew with another address. A father and his son of one
 * name are told apart by their birthdays.
 */
async function otherCardsOf(documents: Documents, from: Message['from'], lead: LeadFields): Promise<Lead[]> {
  const isThere = atNumber(lead.phone)
  if (isThere.length === 0) return []
  const found = await documents.list<Lead>([leadIndexCollection], [clientsOf(from), anyOf(...isThere)])
  const marks = marksOf(lead, '', [])
  return found.filter(
    (card) => namesAgree(leadDisplayName(card), leadDisplayName(lead)) && !differ(marksOf(card, '', []), marks, 'born'),
  )
}

/** A widow has her late husband's number, and his card is in the archive. */
function hasAgreedSince(lead: LeadFields, refusing: LeadFields): boolean {
  const [consent, refusal] = [lead, refusing].map(standingAnswer)
  return Date.parse(consent?.data ?? '') > Date.parse(refusal?.data ?? '')
}

const hasRefused = where('refusesContact', '==', true)
const hasLeft = where('leftMailingsAt', '>', '')

/** The lead index finds by any of these whoever has this number. There is none for one too short to compare. */
export function atNumber(phone: string | undefined, keys = 'phoneKeys'): Condition[] {
  return phoneKeys(phone).map((key) => where(keys, 'array-contains', key))
}

/** The same for the addresses in a text. */
export function atAddresses(text: string | undefined): Condition[] {
  return addressesIn(text).map((address) => where('emailKeys', 'array-contains', address))
}

/** Those of his office. Those who work alone all have the same office id. */
export function clientsOf({ uid, orgId }: Message['from']): Condition {
  return orgId && isRealOfficeId(orgId) ? where('orgId', '==', orgId) : where('agentUid', '==', uid)
}
