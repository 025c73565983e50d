// Which clients the portfolio shows, and in which order.
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { clientPolicies, isGroupClient, isInPortfolio, policyMembers } from '@/core/policies/policies'
import { defaultPolicyCategory, getSubjectFields } from '@/core/policies/policyCategories'
import { searched, searchTest } from '@/ui/nameSearch'
import type { LoadedLead } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import { parsujDate } from '@/core/time/readTimes'
import { peopleAndPlates } from '@/leads/list/leadSearch'
import { oncePerLead } from '@/leads/oncePerLead'

export type PortfolioType = 'individual' | 'group'

/** An empty text lets everybody through. */
export interface PortfolioFilter {
  search: string
  status: string
  source: string
  category: string
}

export const noPortfolioFilter: Readonly<PortfolioFilter> = { search: '', status: '', source: '', category: '' }

export const portfolioPageSize = 20

export function portfolioClients(
  leads: readonly LoadedLead[],
  type: PortfolioType,
  { search, status, source, category }: PortfolioFilter,
): LoadedLead[] {
  const isFound = searchTest(search)
  return leads
    .filter(
      (lead) =>
        isPortfolioClient(lead) &&
        isGroupClient(lead) === (type === 'group') &&
        (!status || statusesOf(lead).includes(status)) &&
        (!source || lead.source === source) &&
        (!category || categoriesOf(lead).includes(category)) &&
        isFound(searchedOf(lead)),
    )
    .sort((a, b) => latestPolicyStart(b) - latestPolicyStart(a))
}

function isPortfolioClient(lead: LoadedLead): boolean {
  return !lead.deleted && isInPortfolio(lead)
}

function storedPolicies(lead: LoadedLead): Policy[] {
  return clientPolicies(lead)
}

function statusesOf(lead: LoadedLead): string[] {
  const statuses = storedPolicies(lead).map(({ policyStatus }) => policyStatus || 'active')
  return statuses.length > 0 ? statuses : ['active']
}

function categoriesOf(lead: LoadedLead): string[] {
  if (lead.policyCategories?.length) return lead.policyCategories
  const categories = storedPolicies(lead).map(({ policyCategory }) => policyCategory || defaultPolicyCategory)
  return categories.length > 0 ? categories : [defaultPolicyCategory]
}

/** Whoever has no readable start of cover comes last. */
const latestPolicyStart = oncePerLead((lead: LoadedLead) =>
  storedPolicies(lead).reduce((latest, { startDate }) => Math.max(latest, parsujDate(startDate) ?? latest), 0),
)

const searchedOf = oncePerLead((lead: LoadedLead) => {
  const { name, address, phone, email, companyName, source, managerPhone } = lead
  const client = [name, address, phone, email, companyName, source, ...peopleAndPlates(lead)]
  return searched(
    [...client, ...storedPolicies(lead).flatMap(policyTexts)],
    [phone, managerPhone, ...storedPolicies(lead).map(({ number }) => number)],
  )
})

/** Does ahead of time the work that would hold up the first key. */
export function prepareSearch(leads: readonly LoadedLead[]): void {
  leads.filter(isPortfolioClient).forEach(searchedOf)
}

function policyTexts(policy: Policy): unknown[] {
  const { insurer, product, number, premium, notes, scope, sumInsured } = policy
  const subject = getSubjectFields(policy.policyCategory).map(({ key }) => policy[key])
  const members = policyMembers(policy).flatMap(({ name, relation }) => [name, relation])
  return [insurer, product, number, premium, notes, scope, sumInsured, ...subject, ...members]
}

/** The sources that the filter offers. */
export function portfolioSources(leads: readonly LoadedLead[]): string[] {
  const sold = leads.filter(({ status, deleted }) => status === statusSprzedana && !deleted)
  return [...new Set(sold.flatMap(({ source }) => source || []))].sort()
}

export interface ListPage<Item> {
  items: Item[]
  /** Counted from 0. */
  page: number
  pages: number
  /** The places of the first and last item in the whole list, counted from 1. */
  first: number
  last: number
}

/** A page that no longer exists gives the last one. */
export function pageOf<Item>(all: readonly Item[], wanted: number): ListPage<Item> {
  const pages = Math.ceil(all.length / portfolioPageSize)
  const page = Math.max(0, Math.min(wanted, pages - 1))
  const start = page * portfolioPageSize
  const items = all.slice(start, start + portfolioPageSize)
  return { items, page, pages, first: all.length && start + 1, last: start + items.length }
}
