import type { LeadFields } from '../records/lead'

export function standingStatus(lead: LeadFields): string {
  return lead.status?.trim() || 'Nowy'
}

/** Goes with a status that follows from what somebody did. When another one stands by then, the server keeps that. */
export function setOver(lead: LeadFields): Pick<LeadFields, 'statusOver'> {
  return { statusOver: standingStatus(lead) }
}

/** Goes with a status that somebody chooses. It gives way only to one that is newer. */
export function chosenOver(lead: LeadFields): Pick<LeadFields, 'statusOver' | 'isStatusChosen'> {
  return { ...setOver(lead), isStatusChosen: true }
}
