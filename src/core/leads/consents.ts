import { toLowerTrimmed } from '../emails'
import type { ConsentRecord, Lead } from '../records/lead'
import { noOfficeId } from '../people/roles'

export type GivenConsent = Pick<ConsentRecord, 'content' | 'channel'>

export interface Registrar {
  email?: string | null
  orgId?: string | null
}

/** An entry of the consent register. `lead` is the stored one, never a masked copy. */
export function newConsentRecord(lead: Lead, given: GivenConsent, by: Registrar, now = new Date()): ConsentRecord {
  return {
    leadId: lead.id,
    leadName: lead.name || lead.fullName || '',
    email: toLowerTrimmed(lead.email),
    orgId: lead.orgId || by.orgId || noOfficeId,
    content: given.content.trim(),
    channel: given.channel,
    registeredBy: by.email ?? '',
    registeredAt: now.toISOString(),
  }
}
