// Who has this number. A family may share one.
import { phoneDigits, phoneKeys } from '../contact/phoneNumbers'
import { isSameWord } from '../people/nameSpelling'
import type { Lead } from '../records/lead'
import { leadDisplayName, nameTokens, surnamesOfCouple } from './leadNames'

type Reachable = Partial<Pick<Lead, 'name' | 'fullName' | 'companyName' | 'deleted'>> & {
  /** Imported sheets hold phone numbers as numbers too. */
  phone?: string | number | null
}

/** All leads outside the trash with this number; either may carry the country's prefix. */
function leadsWithPhone<L extends Reachable>(leads: readonly L[] = [], phone?: Reachable['phone']): L[] {
  const keys = phoneKeys(phone)
  // This is asked at every key, and most have quite another number.
  const mayHave = (digits: string) => keys.some((key) => digits.includes(key))
  return leads.filter(
    (lead) =>
      !lead.deleted && mayHave(phoneDigits(lead.phone)) && phoneKeys(lead.phone).some((key) => keys.includes(key)),
  )
}

/**
 * Of several, the one whose name was typed or said, to the letter: "pan Kowalski" is not his wife, nor the firm that bears
 * his name. Whoever shares only the surname may be of the family. Else the first.
 */
export function whoeverIsNamed<L extends Reachable>(leads: readonly L[], name: string): L | null {
  const said = nameTokens(name)
  const likeness = (lead: L) => {
    const words = nameTokens(leadDisplayName(lead))
    const own = words.filter((word) => said.some((one) => isSameWord(one, word))).length
    const isOfFamily = own > 0 || words.flatMap(surnamesOfCouple).some((word) => said.includes(word))
    return isOfFamily ? own + 0.5 / words.length : 0
  }
  return leads.toSorted((a, b) => likeness(b) - likeness(a)).at(0) ?? null
}

export function findLeadByPhone<L extends Reachable>(
  leads?: readonly L[],
  phone?: Reachable['phone'],
  name = '',
): L | null {
  return whoeverIsNamed(leadsWithPhone(leads, phone), name)
}
