// Copies the clients who are being worked with into the phone's contacts.
import { cleanPhone } from '@/core/contact/phoneNumbers'
import type { Lead } from '@/core/records/lead'
import { askPlugin, shellPlugin } from './shell'

interface ContactsPlugin {
  checkPermission(): Promise<{ granted: boolean }>
  requestPermission(): Promise<{ granted: boolean }>
  sync(book: { contacts: { id: string; name: string; phone: string }[] }): Promise<void>
}

export type PhoneLead = Partial<Lead> & { id: string }

/**
 * Typed as unknown so that includes accepts whatever status a lead has, also a missing one, which
 * then simply does not match.
 */
const syncedLeadStatuses: readonly unknown[] = ['W obsłudze', 'Kontakt', 'Umówiony']

const phoneBook = () => shellPlugin<ContactsPlugin>('ContactsSync')

/** Only these leads reach the phone book and the caller overlay. */
export function isSyncedToPhone(lead: PhoneLead): lead is PhoneLead & { phone: string } {
  // The type guard rests on the phone check: an empty number fails it, so callers may use phone as
  // a string afterwards.
  return !lead.deleted && Boolean(lead.phone) && syncedLeadStatuses.includes(lead.status)
}

export async function hasContactsPermission(): Promise<boolean> {
  return (await askPlugin(phoneBook(), (plugin) => plugin.checkPermission()))?.granted ?? false
}

export async function requestContactsPermission(): Promise<boolean> {
  return (await askPlugin(phoneBook(), (plugin) => plugin.requestPermission()))?.granted ?? false
}

/**
 * Only checks the permission and never asks for it, so a sync brings up no question; without it
 * nothing is sent. The plugin gets the full list each time, also an empty one.
 */
export async function syncPhoneContacts(leads: readonly PhoneLead[]): Promise<void> {
  if (!(await hasContactsPermission())) return
  const contactOf = ({ id, name, phone }: PhoneLead) => ({ id, name: name || phone || '', phone: cleanPhone(phone) })
  const contacts = leads.filter(isSyncedToPhone).map(contactOf)
  await askPlugin(phoneBook(), (plugin) => plugin.sync({ contacts }))
}
