// Who has this number. A family may share one, and so may a company and its people.
import { phoneDigits, phoneKeys } from '../contact/phoneNumbers'
import { isSameWord } from '../people/nameSpelling'
import { isGroupClient } from '../policies/policies'
import type { Lead } from '../records/lead'
import { leadDisplayName, nameTokens, surnamesOfCouple } from './leadNames'

type Reachable = Partial<
  Pick<
    Lead,
    'name' | 'fullName' | 'companyName' | 'contactPerson' | 'managerName' | 'managerPhone' | 'clientType' | 'deleted'
  >
> & {
  /** Imported sheets hold phone numbers as numbers too. */
  phone?: string | number | null
}

/** All leads outside the trash with this number; either may carry the country's prefix. */
export function leadsWithPhone<L extends Reachable>(
  leads: readonly L[] = [],
  phone: Reachable['phone'],
  field: 'phone' | 'managerPhone',
): L[] {
  const keys = phoneKeys(phone)
  if (keys.length === 0) return []
  // This is asked at every key, and most have quite another number.
  const mayHave = (digits: string) => keys.some((key) => digits.includes(key))
  return leads.filter(
    (lead) =>
      !lead.deleted && mayHave(phoneDigits(lead[field])) && phoneKeys(lead[field]).some((key) => keys.includes(key)),
  )
}

/**
 * Of several, the one whose name was typed or said, to the letter: "pan Kowalski" is not his wife, nor the firm that bears
 * his name. Whoever shares only the surname may be of the family. Then comes the company for which whoever was named speaks.
 * When it is nobody of these, it is the company, whose switchboard its people may have given; else the first.
 */
export function whoeverIsNamed<L extends Reachable>(leads: readonly L[], name: string): L | null {
  const said = nameTokens(name)
  const likenessOf = (known = '') => {
    const words = nameTokens(known)
    const own = words.filter((word) => said.some((one) => isSameWord(one, word))).length
    const isOfFamily =
      own > 0 || words.flatMap(surnamesOfCouple).some((word) => said.some((one) => isSameWord(one, word)))
    return isOfFamily ? own + 0.5 / words.length : 0
  }
  const likeness = (lead: L) => {
    const speakers = [lead.contactPerson, lead.managerName].map((speaker) => likenessOf(speaker) - 0.5)
    return Math.max(likenessOf(leadDisplayName(lead)), ...speakers)
  }
  const [first = null] = leads.toSorted((a, b) => likeness(b) - likeness(a))
  return first && likeness(first) === 0 ? (leads.find(isGroupClient) ?? first) : first
}

export function findLeadByPhone<L extends Reachable>(
  leads?: readonly L[],
  phone?: Reachable['phone'],
  name = '',
): L | null {
  const owner = whoeverIsNamed(leadsWithPhone(leads, phone, 'phone'), name)
  return owner ?? whoeverIsNamed(leadsWithPhone(leads, phone, 'managerPhone'), name)
}
