import type { LeadFields } from '../records/lead'
import { statusSprzedana } from './leadVocabulary'
import { isListedLead } from './marketLeads'

/**
 * Whether a note, an appointment or its result may change the status by itself. A buyer stays one, and a listing ends
 * only for whoever is asked first.
 */
export function mayStatusFollow(lead: Pick<LeadFields, 'status' | 'activePolicy'>): boolean {
  return lead.status?.trim() !== statusSprzedana && !lead.activePolicy && !isListedLead(lead)
}
