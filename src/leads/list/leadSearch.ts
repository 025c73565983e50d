import { searched, searchTest } from '@/ui/nameSearch'
import { phoneKeys } from '@/core/contact/phoneNumbers'
import { clientPolicies, policyNumber } from '@/core/policies/policies'
import type { Lead } from '@/core/records/lead'
import { oncePerLead } from '../oncePerLead'

export const numbersOf = oncePerLead(({ phone }) => phoneKeys(phone))

const searchedOf = oncePerLead((lead) => {
  const { name, email, company, companyName, clientIdentity, message, needs, nip, phone } = lead
  const numbers = [phone, ...clientPolicies(lead).map(policyNumber)]
  return searched(
    [name, email, company, companyName, clientIdentity, message, needs, nip, ...numbers],
    [nip, ...numbers],
  )
})

/** The clients that a text typed into the list or the board finds. */
export function leadSearch(typed: string): (lead: Lead) => boolean {
  const isFound = searchTest(typed)
  return (lead) => isFound(searchedOf(lead))
}

/** Does ahead of time the work that would hold up the first key. */
export function prepareSearch(leads: readonly Lead[]): void {
  leads.forEach(searchedOf)
}
