import { phoneDigits, searchedPhoneDigits } from '@/core/phoneNumbers'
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

type Test = (lead: Lead) => boolean

/** Digits are also looked for in the phone number, however it is spaced. */
export function listSearch(searchTerm: string): Test {
  const text = searchedText(searchTerm)
  const hasNumber = phoneSearch(text)
  return (lead) => listTextOf(lead).includes(text) || hasNumber(lead)
}

export function boardSearch(searchTerm: string): Test {
  const text = searchedText(searchTerm)
  const hasNumber = /\p{L}/u.test(text) ? () => false : phoneSearch(text)
  return (lead) => text === '' || boardTextOf(lead).includes(text) || hasNumber(lead)
}

/** Phone keyboards end each word that they complete with a space. */
export function searchedText(searchTerm: string): string {
  return searchTerm.trim().toLowerCase()
}

function phoneSearch(text: string): Test {
  const digits = searchedPhoneDigits(text)
  return (lead) => digits !== '' && digitsOf(lead).includes(digits)
}

/** Does ahead of time the work that would hold up the first key. */
export function prepareSearch(leads: readonly Lead[]): void {
  leads.forEach(listTextOf)
}
