import { toLowerTrimmed } from '@/core/emails'
import { newId } from '@/core/ids'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { importSource, statusSprzedana } from '@/core/leads/leadVocabulary'
import { clientPolicies, withPolicyId } from '@/core/policies/policies'
import { categoryOfProduct } from '@/core/policies/productCategory'
import { firstDay } from '@/core/policies/sales'
import type { HistoryEntry, LeadFields } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import { dataIsoZTekstu } from '@/core/time/readTimes'
import type { Cells } from './findColumns'

export interface Importer {
  uid: string
  email: string
  orgId: string
}

export type Owner = Pick<Importer, 'uid' | 'email'>

/** From "Anna Kowalska (żona); Piotr". */
function membersOf(cell: string) {
  return cell
    .split(';')
    .map((entry) => /^(.*?)(?:\(([^()]*)\))?$/s.exec(entry.trim()) ?? [])
    .map(([, name = '', relation = '']) => ({ name: name.trim(), relation: relation.trim() }))
    .filter(({ name }) => name)
}

/** A row that names an insurer or a policy's number is of a client who holds that policy already. */
export function importedPolicy(row: Cells, owner: Owner, now = new Date()): Policy | null {
  const { number, insurer, product, startDate, endDate, premium } = row
  if (!insurer && !/\d/.test(number)) return null
  return {
    id: newId(),
    number,
    insurer,
    product,
    policyCategory: categoryOfProduct(product),
    startDate,
    endDate,
    premium,
    paymentFrequency: 'annual',
    members: membersOf(row.members),
    notes: '',
    lastReview: now.toISOString(),
    policyStatus: 'active',
    soldAt: firstDay({ startDate }, now),
    soldBy: owner.uid,
  }
}

/** What is written on a client for the policies that the file has added. The one that began last is his current one. */
export function holderFields(lead: LeadFields, added: readonly Policy[]) {
  const policies = [...clientPolicies(lead), ...added].map(withPolicyId)
  const started = (policy: Policy) => dataIsoZTekstu(policy.startDate)
  const activePolicy = [lead.activePolicy ?? added[0], ...added].reduce((a, b) => (started(b) > started(a) ? b : a))
  return {
    status: statusSprzedana,
    amount: activePolicy.premium || (lead.amount ?? ''),
    premiumType: 'roczna',
    policyType: policyTitle(activePolicy),
    policies,
    activePolicy,
  } as const
}

function policyTitle({ insurer, product }: Policy): string {
  return [insurer, product].filter(Boolean).join(' - ')
}

export function policyEntry(policy: Policy, importer: Importer, now = new Date()): HistoryEntry {
  const text = `Zaciągnięto z pliku — klient ma już polisę (${policyTitle(policy) || 'brak nazwy produktu'}), dodany bezpośrednio do portfela.`
  return { ...makeHistoryEntry('sold', text, importer.email, now), what: ['sold', 'auto'] }
}

/** `row` has been through `readRow`. */
export function importedLead(
  row: Cells,
  policies: readonly Policy[],
  importer: Importer,
  owner: Owner = importer,
  now = new Date(),
): LeadFields {
  const { name, companyName, nip, phone, email, address, birthdate, needs, product, stickyNote, message } = row
  const contact: LeadFields = {
    name,
    nip,
    phone,
    email,
    address,
    birthdate,
    needs: needs || (policies.length > 0 ? '' : product),
    stickyNote,
    message,
    clientType: nip.length >= 10 ? 'Instytucja' : 'Osoba',
    ...(companyName && companyName !== name && { companyName }),
    amount: row.amount || row.premium,
    ...(!row.amount && row.premium && { premiumType: 'roczna' }),
    status: row.status || 'Nowy',
    source: importSource,
    isSystemHidden: false,
    deleted: false,
    orgId: importer.orgId,
    agentEmail: toLowerTrimmed(owner.email),
    agentUid: owner.uid,
    createdAt: now.toISOString(),
    history: [
      {
        ...makeHistoryEntry('system', 'Zaciągnięto z pliku (Fix: Polskie Znaki).', importer.email, now),
        what: ['auto'],
      },
    ],
    meetings: [],
    documents: [],
    leadScore: 0,
  }
  if (policies.length === 0) return contact
  return {
    ...contact,
    ...holderFields(contact, policies),
    history: policies.map((policy) => policyEntry(policy, importer, now)),
  }
}
