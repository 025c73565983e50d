import { type Condition, where } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/emails'
import { mayWriteTo, type WritingPurpose } from '@/core/leads/consents'
import { leadIndexCollection, unsubscribedEmailsCollection } from '@/core/paths'
import { isRealOfficeId } from '@/core/people/roles'
import { callerPhoneKey } from '@/core/phoneNumbers'
import type { LeadFields, LeadIndexRecord } from '@/core/records/lead'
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
 * the mailings, is not reached through somebody else's record either.
 */
export async function mayReach(documents: Documents, { purpose, to, from, lead }: Message): Promise<boolean> {
  if (lead ? !mayWriteTo(lead, purpose) : !to) return false
  const address = to.includes('@') && toLowerTrimmed(to)
  if (address && (await documents.find([unsubscribedEmailsCollection, address]))) return false
  const refusers = await documents.list<LeadIndexRecord>([leadIndexCollection], [ownClients(from), hasRefused])
  return !refusers.some(({ email, phone }) =>
    address ? toLowerTrimmed(email) === address : callerPhoneKey(phone) === callerPhoneKey(to),
  )
}

const hasRefused = where('refusesContact', '==', true)

/** Those who work alone all have the same office id. */
function ownClients({ uid, orgId }: Message['from']): Condition {
  return orgId && isRealOfficeId(orgId) ? where('orgId', '==', orgId) : where('agentUid', '==', uid)
}
