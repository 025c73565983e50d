import { allOf, anyOf, type Condition, not, type Stored, where } from '@/core/database/documents'
import { addressesIn } from '@/core/contact/emails'
import { phoneKeys } from '@/core/contact/phoneNumbers'
import { leadIndexCollection, officeInboundCollection } from '@/core/database/paths'
import { isRealOfficeId } from '@/core/people/roles'
import type { Lead, LeadIndexRecord } from '@/core/records/lead'
import type { InboundContact } from '@/core/records/office'
import type { Caller } from '../../../access/caller'
import { isOfRealOffice } from '../../../access/conditions'
import { ownsOrManagesLead } from '../../../access/leadRights'
import { inPages } from '../../../database/inPages'
import { atAddresses, atNumber, clientsOf } from '../../../mayReach'
import type { Call } from '../../frame/serverFunction'

interface AtContact {
  cards: Stored<LeadIndexRecord>[]
  calls: Stored<InboundContact>[]
  /** Cards that the caller may not forget, and must not hear of. */
  ofColleagues: Stored<LeadIndexRecord>[]
}

/**
 * What else his office holds under a client's number or address: other cards, also those that are deleted for good, and
 * noted calls that belong to no card.
 */
export async function recordsAtContact(
  { caller, documents }: Pick<Call<'signed-in'>, 'caller' | 'documents'>,
  lead: Lead,
): Promise<AtContact> {
  const phones = phoneKeys(lead.phone)
  const addresses = addressesIn(lead.email)
  if (phones.length + addresses.length === 0) return { cards: [], calls: [], ofColleagues: [] }

  const { orgId = '' } = lead
  const isThere = anyOf(...atNumber(lead.phone), ...atAddresses(lead.email))
  const ofOffice = clientsOf({ uid: lead.agentUid || caller.uid, orgId })
  const found = await documents.list<LeadIndexRecord>([leadIndexCollection], [ofOffice, isThere])

  const others = found.filter((card) => card.id !== lead.id)
  const isHisToForget = (card: LeadIndexRecord) => ownsOrManagesLead(caller, card)

  const isHis = ({ leadId, fromPhone, fromEmail }: InboundContact) =>
    !leadId &&
    (phoneKeys(fromPhone).some((key) => phones.includes(key)) ||
      addressesIn(fromEmail).some((address) => addresses.includes(address)))
  const calls: Stored<InboundContact>[] = []
  for await (const one of inPages<InboundContact>(documents, [officeInboundCollection], callsFor(caller, orgId)))
    if (isHis(one)) calls.push(one)
  return { cards: others.filter(isHisToForget), calls, ofColleagues: others.filter((card) => !isHisToForget(card)) }
}

/** Those of an office are its manager's to clear away. Whoever works alone has only his own. */
function callsFor(caller: Caller, orgId: string): Condition {
  if (!isRealOfficeId(orgId)) return allOf(where('createdBy', '==', caller.email), not(isOfRealOffice))
  return (caller.manages(orgId) || caller.isSuperAdmin) && where('orgId', '==', orgId)
}
