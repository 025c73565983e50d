import type { LeadFields } from '../records/lead'

export function standingStatus(lead: LeadFields): string {
  return lead.status?.trim() || 'Nowy'
}

/** Goes with a status that is chosen by what the card shows. When another one stands by then, the server keeps that. */
export function chosenOver(lead: LeadFields): Pick<LeadFields, 'statusOver'> {
  return { statusOver: standingStatus(lead) }
}
