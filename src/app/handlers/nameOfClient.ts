import { leadDisplayName } from '@/core/leads/leadNames'
import { knownLead } from '../listeners/watchLeads'
import type { Root } from '../root'

/** Also of one who has just been taken from this person, as he was shown to him. Empty when no list has shown him. */
export function nameOfClient({ maskLead }: Pick<Root, 'maskLead'>, leadId: string): string {
  const lead = knownLead(leadId)
  return lead ? leadDisplayName(maskLead(lead)) : ''
}
