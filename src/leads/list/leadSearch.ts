import { searched, searchTest } from '@/ui/nameSearch'
import { phoneKeys } from '@/core/contact/phoneNumbers'
import { clientPolicies, policyNumber } from '@/core/policies/policies'
import type { Lead } from '@/core/records/lead'
import { oczyscTekst } from '@/core/texts/textTools'
import { oncePerLead } from '../oncePerLead'

export const numbersOf = oncePerLead(({ phone }) => phoneKeys(phone))

const searchedOf = oncePerLead((lead) => {
  const { name, email, company, companyName, clientIdentity, message, needs, nip, phone, managerPhone } = lead
  // Whoever has taken over an insurer may have numbered his policies anew, which stands in their notes.
  const ofPolicies = clientPolicies(lead).flatMap((policy) => [
    policyNumber(policy),
    ...(policy.notes?.match(/\S*\d{5}\S*/g) ?? []),
  ])
  const numbers = [phone, managerPhone, ...ofPolicies]
  return searched(
    [name, email, company, companyName, clientIdentity, message, needs, nip, ...numbers, ...peopleAndPlates(lead)],
    [nip, ...numbers],
  )
})

/** Who speaks for a company, and its cars. Plates have no blanks, so that they are found however they are typed. */
export function peopleAndPlates(lead: Lead): unknown[] {
  const plates = clientPolicies(lead).map(({ vehiclePlate }) => oczyscTekst(vehiclePlate).replaceAll(' ', ''))
  return [lead.contactPerson, lead.managerName, ...plates]
}

/** The clients that a text typed into the list or the board finds. */
export function leadSearch(typed: string): (lead: Lead) => boolean {
  const isFound = searchTest(typed)
  return (lead) => isFound(searchedOf(lead))
}

/** Does ahead of time the work that would hold up the first key. */
export function prepareSearch(leads: readonly Lead[]): void {
  leads.forEach(searchedOf)
}
