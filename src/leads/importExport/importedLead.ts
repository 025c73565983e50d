import { readMoney } from '@/core/amounts/readAmounts'
import { addressesIn, toLowerTrimmed } from '@/core/contact/emails'
import { foldAccents } from '@/core/texts/foldText'
import { newId } from '@/core/database/ids'
import { changesEntry } from '@/core/leads/changesEntry'
import { makeHistoryEntry, toHistoryArray } from '@/core/leads/leadHistory'
import { importSource, statusSprzedana, typedStatus } from '@/core/leads/leadVocabulary'
import { isBuyerAtExchange } from '@/core/leads/marketLeads'
import { phoneKeys } from '@/core/contact/phoneNumbers'
import { clientPolicies, samePolicy, withPolicyId } from '@/core/policies/policies'
import { categoryInFile } from '@/core/policies/policyCategories'
import { categoryOfProduct } from '@/core/policies/productCategory'
import { coverDay, withSalesNoted } from '@/core/policies/sales'
import { isToldByPlate } from '@/core/policies/vehicleMarks'
import type { HistoryEntry, LeadFields } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import { dataIsoZTekstu, listedBirthdate } from '@/core/time/readTimes'
import type { Cells } from './findColumns'
import { type JoinedPolicies, joinPolicies } from './joinPolicies'
import { type ImportedClient, type ImportedRow, joinedRow, withFurtherPhones } from './importedRow'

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
  const { number, insurer, product, startDate, endDate, premium, category, soldOn } = row
  if (!insurer && !/\d/.test(number) && !category) return null
  // Not "brak".
  const vehiclePlate = /\d/.test(row.plate) ? row.plate.toUpperCase() : ''
  return {
    id: newId(),
    number,
    insurer,
    product,
    policyCategory:
      categoryInFile(category) ?? (isToldByPlate({ product, vehiclePlate }) ? 'motor' : categoryOfProduct(product)),
    ...(vehiclePlate && { vehiclePlate }),
    startDate,
    endDate,
    premium,
    paymentFrequency: 'annual',
    members: membersOf(row.members),
    notes: '',
    lastReview: now.toISOString(),
    isPricedByHead: false,
    policyStatus: 'active',
    soldAt: soldOn || coverDay({ startDate }),
    soldBy: owner.uid,
  }
}

/** What is written on a client for what the file tells of his policies. The one that began last is his current one. */
function holderFields(lead: LeadFields, joined: JoinedPolicies): LeadFields {
  if (joined.added.length + joined.completed === 0) return {}
  const policies = joined.policies.map(withPolicyId)
  const place = clientPolicies(lead).findIndex((policy) => samePolicy(policy, lead.activePolicy))
  const current = policies[place]
  const areNew = new Set(joined.added)
  const added = policies.filter((_, place) => areNew.has(joined.policies[place]))
  if (added.length === 0) {
    const isPriced = current && current.premium !== clientPolicies(lead)[place].premium && readMoney(current.premium)
    return {
      policies,
      ...(current && { activePolicy: current }),
      ...(isPriced && lead.status === statusSprzedana && { amount: String(current.premium), premiumType: 'roczna' }),
    }
  }
  const started = (policy: Policy) => dataIsoZTekstu(policy.startDate)
  const activePolicy = [current ?? added[0], ...added].reduce((a, b) => (started(b) > started(a) ? b : a))
  return {
    ...(!isBuyerAtExchange(lead) && { status: statusSprzedana }),
    amount: activePolicy.premium || (lead.amount ?? ''),
    premiumType: 'roczna',
    policyType: policyTitle(activePolicy),
    policies,
    activePolicy,
  }
}

const contactFields = ['email', 'address', 'birthdate', 'nip', 'stickyNote'] as const

/** What the rows know of a client and his card doesn't. */
function missingContact(lead: LeadFields, rows: readonly ImportedRow[]): LeadFields {
  const row = joinedRow(rows)
  const missing: LeadFields = {}
  for (const field of contactFields) {
    const old = lead[field]?.trim()
    const isLacking = !old || (field === 'birthdate' && listedBirthdate(old) !== old)
    if (isLacking && row[field] && row[field] !== old) missing[field] = row[field]
  }
  const phone = lead.phone?.trim() ? withFurtherPhones(lead.phone, rows) : row.phone
  return phone && phone !== lead.phone ? { ...missing, phone } : missing
}

const wordsOf = (line: string) =>
  foldAccents(line)
    .match(/[\p{L}\p{N}]+/gu)
    ?.join(' ') ?? ''

/** Of a buyer, our own lists name there what he has bought. */
export const isOwnBuyer = ({ row }: ImportedRow) =>
  (row.leadId || row.category) !== '' && typedStatus(row.status) === statusSprzedana

/** What his rows ask for. A product beside a policy is what he has. */
function wishesOf(rows: readonly ImportedRow[]): string[] {
  const had = new Set(rows.flatMap(({ policy }) => (policy ? wordsOf(policyTitle(policy)) : [])))
  const wishes = rows.map((one) => (isOwnBuyer(one) ? '' : one.row.needs || (one.policy ? '' : one.row.product)))
  return [...new Set(wishes)].filter((wish) => wish && !had.has(wordsOf(wish)))
}

/** The lines of what a file says that neither his card nor his history has had. */
function newLines(lead: LeadFields, told: readonly string[]): string {
  // Our own exports write " | " for a new line.
  const linesOf = (text: string | undefined) => (text ?? '').split(/\n| \| /).filter(wordsOf)
  const lines = [...new Set(told.flatMap(linesOf))]
  if (lines.length === 0) return ''
  const entries = toHistoryArray(lead.history).flatMap(({ content, original }) => [content, original])
  const had = [
    ...[lead.needs, lead.message, lead.stickyNote, lead.policyType, ...clientPolicies(lead).map(policyTitle)],
    ...entries,
    // What stood on his card until somebody changed it, as `changesEntry` writes it.
    ...entries.flatMap((text) => [...(text ?? '').matchAll(/: „([^”]*)” → /g)].map(([, old]) => old)),
  ]
  const known = new Set(had.flatMap(linesOf).map(wordsOf))
  return lines.filter((line) => !known.has(wordsOf(line))).join('\n')
}

/** What a row tells otherwise than the card, which keeps its own. */
export function otherContact(card: LeadFields, { row }: ImportedRow): string[] {
  const differ = (told: string[], known: string[]) =>
    told.length > 0 && known.length > 0 && !told.some((one) => known.includes(one))
  return [
    ...(differ(phoneKeys(row.phone), phoneKeys(card.phone)) ? [row.phone] : []),
    ...(differ(addressesIn(row.email), addressesIn(card.email)) ? [row.email] : []),
  ]
}

export interface KnownClientChanges {
  /** Null when his card lacks nothing. */
  fields: LeadFields | null
  entries: HistoryEntry[]
  contact: LeadFields
  /** What he asks for anew, which is noted in his history. */
  request: string
  /** What the file notes of him beside his own sticky note, which stays. */
  note: string
  policies: JoinedPolicies
}

/** What a client who is known already gets from his rows: only what he lacks. */
export function changesOfKnown(
  lead: LeadFields,
  { rows, elsewhere }: Pick<ImportedClient, 'rows' | 'elsewhere'>,
  importer: Importer,
): KnownClientChanges {
  const contact = missingContact(lead, rows)
  // The new entries would otherwise be taken for the sales of older policies.
  const noted = withSalesNoted(lead)
  const policies = joinPolicies(noted, rows, elsewhere)
  const fields = { ...contact, ...holderFields(noted, policies) }
  const entry = changesEntry(lead, contact, importer.email)
  const told = policies.added.map((policy) => policyEntry(policy, importer))
  const entries = isBuyerAtExchange(lead) ? told.map(withoutSale) : told
  const request = newLines(lead, [...wishesOf(rows), ...rows.map(({ row }) => row.message)])
  const note = newLines(
    { ...lead, ...contact },
    rows.map(({ row }) => row.stickyNote),
  )
  const noteOf = (title: string, text: string): HistoryEntry[] =>
    text ? [{ ...makeHistoryEntry('note', `${title}\n${text}`, importer.email), what: ['auto'] }] : []
  return {
    fields: Object.keys(fields).length > 0 || request || note ? fields : null,
    entries: [
      ...(entry ? [entry] : []),
      ...entries,
      ...noteOf('Nowe zgłoszenie z pliku:', request),
      ...noteOf('Notatka z pliku:', note),
    ],
    ...{ contact, request, note, policies },
  }
}

function policyTitle({ insurer, product }: Policy): string {
  return [insurer, product].filter(Boolean).join(' - ')
}

function policyEntry(policy: Policy, importer: Importer, now = new Date()): HistoryEntry {
  const text = `Zaciągnięto z pliku — klient ma już polisę (${policyTitle(policy) || 'brak nazwy produktu'}), dodany bezpośrednio do portfela.`
  return { ...makeHistoryEntry('sold', text, importer.email, now), what: ['sold', 'auto'] }
}

function withoutSale(entry: HistoryEntry): HistoryEntry {
  return { ...entry, type: 'system', what: ['auto'] }
}

export function importedLead(
  { rows, elsewhere }: Pick<ImportedClient, 'rows' | 'elsewhere'>,
  importer: Importer,
  owner: Owner = importer,
  now = new Date(),
): LeadFields {
  // What he has taken over from somebody was sold to that one.
  const row = joinedRow(rows.map((one) => (one.isOfOther ? { ...one, row: { ...one.row, premium: '' } } : one)))
  const joined = joinPolicies({}, rows, elsewhere)
  const { name, companyName, nip, phone, email, address, birthdate, stickyNote, message } = row
  const status = typedStatus(row.status) || 'Nowy'
  const contact: LeadFields = {
    name,
    nip,
    phone,
    email,
    address,
    birthdate,
    needs: wishesOf(rows).join('\n'),
    ...(rows.some(isOwnBuyer) && { policyType: row.needs }),
    stickyNote,
    message,
    clientType: nip.length >= 10 ? 'Instytucja' : 'Osoba',
    ...(companyName && companyName !== name && { companyName }),
    amount: row.amount || row.premium,
    ...(!row.amount && row.premium && { premiumType: 'roczna' }),
    status,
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
  // Nobody knows when he was sold what he has, so it counts in no month until his policy is entered.
  if (joined.added.length === 0) return status === statusSprzedana ? { ...contact, soldAt: '' } : contact
  return {
    ...contact,
    ...holderFields(contact, joined),
    history: joined.added.map((policy) => policyEntry(policy, importer, now)),
  }
}
