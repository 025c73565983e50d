// Who a client is and how to reach him, as his window shows it.
import { changedValues } from '@/core/merging/changedValues'
import { isGroupClient } from '@/core/policies/policies'
import type { LeadFields } from '@/core/records/lead'

const contactFields = [
  'name',
  'companyName',
  'contactPerson',
  'nip',
  'phone',
  'email',
  'address',
  'managerName',
  'managerEmail',
  'managerPhone',
] as const

export type ClientContact = Record<(typeof contactFields)[number], string>

export function contactOf(lead: LeadFields): ClientContact {
  const contact = Object.fromEntries(contactFields.map((field) => [field, lead[field] ?? ''])) as ClientContact
  return isGroupClient(lead) ? { ...contact, ...companyNames(contact) } : contact
}

/** The fields to write for what was changed. */
export function contactChanges(lead: LeadFields, opened: ClientContact, edited: ClientContact): Partial<ClientContact> {
  const changes = changedValues(opened, edited)
  const isNamedAnew = isGroupClient(lead) && changesCompanysName(lead, changes)
  return isNamedAnew ? { ...changes, name: edited.companyName } : changes
}

// A company's record calls it twice: lists show `name`, forms `companyName`. Older records hold the person who decides
// there as `name`.

function isCalledOne({ name, companyName }: LeadFields): boolean {
  return !name || !companyName || name === companyName
}

function companyNames(contact: ClientContact): Partial<ClientContact> {
  const { name, companyName, contactPerson } = contact
  return { companyName: companyName || name, contactPerson: contactPerson || (isCalledOne(contact) ? '' : name) }
}

function changesCompanysName(lead: LeadFields, { companyName, contactPerson }: Partial<ClientContact>): boolean {
  return isCalledOne(lead) ? companyName !== undefined : contactPerson !== undefined && !lead.contactPerson
}
