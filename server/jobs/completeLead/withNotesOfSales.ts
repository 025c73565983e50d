// What a sale notes on its policy. The rule has put back what is stored (`access/leads/keptSale`); here is worked out what is new.
import { sameValue } from '@/core/database/storedValues'
import { organizationPath, userPath } from '@/core/database/paths'
import { getEffectiveFinancialPreferences } from '@/core/people/structurePolicy'
import { formerPolicies } from '@/core/policies/formerPolicies'
import { isGroupClient, isGroupPolicy, ratesToNote, withEachPolicy } from '@/core/policies/policies'
import { activeSince, withSalesNoted } from '@/core/policies/sales'
import type { LeadFields } from '@/core/records/lead'
import type { Organization } from '@/core/records/organization'
import type { Policy } from '@/core/records/policy'
import type { UserProfile } from '@/core/records/user'
import { recordsIn, withoutFields } from '../../access/fields'
import type { Reader } from '../../database/contract'
import { withoutSaleOfImport } from './importedSales'

/** The rates are those of the seller, and of a company only where it has bought as one. */
export function withNotesOfSales(before: LeadFields | null, after: LeadFields, reader: Reader): Promise<LeadFields> {
  const sold = withoutSaleOfImport(withSalesNoted(after))
  return withRates(before ? withChangesNoted(before, sold) : sold, reader)
}

/**
 * A sale may earn only in a later month than its own. Whoever becomes a company keeps the policies that he bought as a
 * person as they were sold.
 */
function withChangesNoted(before: LeadFields, after: LeadFields): LeadFields {
  const becomesCompany = !isGroupClient(before) && isGroupClient(after)
  const { policies, activePolicy } = after
  if (!becomesCompany && sameValue(before.policies, policies) && sameValue(before.activePolicy, activePolicy))
    return after
  const former = formerPolicies(before, after)
  return withEachPolicy(after, (policy, listed) => {
    const old = former.get(listed)
    if (!old) return policy
    const day = activeSince(old, listed)
    const isOfPerson = becomesCompany && policy.policyCategory !== 'group'
    if (day === policy.activeSince && !isOfPerson) return policy
    return {
      ...(withoutFields(policy, ['activeSince']) as Policy),
      ...(day !== undefined && { activeSince: day }),
      ...(isOfPerson && { soldToPerson: true }),
    }
  })
}

/** No later change of his seller's rates changes what a sale has earned. */
async function withRates(lead: LeadFields, reader: Reader): Promise<LeadFields> {
  const lacksRates = (policy: Policy) => policy.soldBy && !policy.ratesAtSale
  const { policies, activePolicy } = lead
  const open = new Set([activePolicy, ...recordsIn(policies)].filter((policy) => !!policy).filter(lacksRates))
  if (open.size === 0) return lead
  const rates = new Map<string | undefined, ReturnType<typeof getEffectiveFinancialPreferences>>()
  for (const seller of new Set([...open].map(({ soldBy }) => soldBy))) {
    const profile = await reader.find<UserProfile>(userPath(seller!))
    const office = profile?.orgId ? await reader.find<Organization>(organizationPath(profile.orgId)) : null
    rates.set(seller, getEffectiveFinancialPreferences(profile, office))
  }
  return withEachPolicy(lead, (policy) => {
    if (!open.has(policy)) return policy
    const ratesAtSale = ratesToNote(rates.get(policy.soldBy), isGroupPolicy(lead, policy))
    return Object.keys(ratesAtSale).length > 0 ? { ...policy, ratesAtSale } : policy
  })
}
