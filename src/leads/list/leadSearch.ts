import { phoneDigits } from '@/core/phoneNumbers'
import type { Lead } from '@/core/records/lead'
import { oncePerLead } from '../oncePerLead'

/** One field a line: no search text can span two of them. */
function searchable(fields: (string | undefined)[]): string {
  return fields.join('\n').toLowerCase()
}

export const digitsOf = oncePerLead(({ phone }) => phoneDigits(phone))

const listTextOf = oncePerLead(({ name, email, companyName, clientIdentity, message, needs, nip }) =>
  searchable([name, email, companyName, clientIdentity, message, needs, nip]),
)

const boardTextOf = oncePerLead(({ name, email, company, companyName, clientIdentity, phone }) =>
  searchable([name, email, company, companyName, clientIdentity, phone]),
)

/** Digits are also looked for in the phone number, however it is spaced. */
export function listSearch(searchTerm: string): (lead: Lead) => boolean {
  const text = searchTerm.toLowerCase()
  const digits = phoneDigits(text)
  return (lead) => listTextOf(lead).includes(text) || (digits !== '' && digitsOf(lead).includes(digits))
}

export function boardSearch(searchTerm: string): (lead: Lead) => boolean {
  const text = searchTerm.toLowerCase()
  return (lead) => text === '' || boardTextOf(lead).includes(text)
}

/** Does ahead of time the work that would hold up the first key. */
export function prepareSearch(leads: readonly Lead[]): void {
  leads.forEach(listTextOf)
}
