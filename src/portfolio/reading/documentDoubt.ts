import { leadDisplayName } from '@/core/leads/leadNames'
import { policyTitle } from '@/core/policies/policies'
import {
  areSameNumbered,
  daysApart,
  daysOfSameCover,
  findSamePolicy,
  haveSameNumber,
  isNumberedYearOf,
  type PolicyTerms,
  termsOf,
} from '@/core/policies/policyLikeness'
import { boughtPolicies } from '@/core/policies/sales'
import type { Lead } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import { translate } from '@/core/texts/text'
import type { ClientForm } from '../client/clientForm'
import { toDisplayText } from './applyReadPolicy'

type Form = Pick<ClientForm, 'lead' | 'contact' | 'policies' | 'presetStarts'>

/**
 * What to ask before a document fills a policy of the form: it may be of one that the portfolio has already, or of another
 * than this. Null where neither is so.
 */
export function documentDoubt(
  { lead, contact, policies, presetStarts }: Form,
  policyId: string,
  read: Record<string, unknown>,
  clients: readonly Lead[],
): string | null {
  const policy = policies.find(({ id }) => id === policyId)
  if (!policy) return null
  const names = ['policyCategory', 'insurer', 'product', 'number', 'startDate', 'endDate', 'premium'] as const
  const document: Policy = Object.fromEntries(names.map((name) => [name, toDisplayText(read[name])]))
  const polisa = policyTitle(document)
  const [here, found] = [termsOf(policy), termsOf(document)]
  const areNumbered = here.number !== '' && found.number !== ''
  if (areNumbered && haveSameNumber(here, found)) return null

  // Of those that it may be as well, the one in question comes first.
  const his =
    findSamePolicy([policy, ...policies], document) ?? policies.find((one) => isNumberedYearOf(found, termsOf(one)))
  const isHis = !!his && his !== policy
  // Among all clients' policies only the whole number tells something.
  const isNumbered = (terms: PolicyTerms) => terms.number === found.number && areSameNumbered(terms, found)
  const has = (client: Lead) => client.id !== lead.id && boughtPolicies(client).some((one) => isNumbered(termsOf(one)))
  const other = found.number ? clients.find(has) : undefined
  if (isHis || other) {
    const klient = isHis ? contact.name || contact.companyName : leadDisplayName(other)
    return translate('portfolio.readKnownPolicy', { polisa, klient })
  }

  const isFarOff = !presetStarts.includes(policyId) && (daysApart(here, found) ?? 0) > daysOfSameCover
  return areNumbered || isFarOff ? translate('portfolio.readOtherPolicy', { polisa }) : null
}
