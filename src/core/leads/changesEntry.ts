import type { HistoryEntry, LeadFields } from '../records/lead'
import { makeHistoryEntry } from './leadHistory'

/** Stored Polish names, as the rest of the history. */
const fieldNames = {
  name: 'Imię i nazwisko',
  companyName: 'Firma',
  contactPerson: 'Osoba kontaktowa',
  nip: 'NIP',
  phone: 'Telefon',
  email: 'E-mail',
  address: 'Adres',
  managerName: 'Osoba zarządzająca',
  managerPhone: 'Telefon osoby zarządzającej',
  managerEmail: 'E-mail osoby zarządzającej',
  birthdate: 'Data urodzenia',
  job: 'Zawód',
  policyType: 'Produkt',
  amount: 'Składka',
  clientIdentity: 'Opis klienta',
  message: 'Treść zgłoszenia',
  stickyNote: 'Notatka podręczna',
} satisfies Partial<Record<keyof LeadFields, string>>

/**
 * What the history keeps of values that were typed: the old and the new one, so that neither is lost when somebody else
 * has changed the same field, and the later write wins. Nothing when no such field changes.
 */
export function changesEntry(before: LeadFields, changes: LeadFields, author: string): HistoryEntry | undefined {
  const lines = Object.entries(fieldNames).flatMap(([field, name]) => {
    const [old, now] = [before, changes].map((fields) => String(fields[field as keyof LeadFields] ?? '').trim())
    if (!(field in changes) || old === now) return []
    return `${name}: ${old ? `„${old}” → ` : ''}${now ? `„${now}”` : 'usunięto'}`
  })
  if (lines.length === 0) return undefined
  const entry = makeHistoryEntry('system', `Zaktualizowano dane klienta.\n${lines.join('\n')}`, author)
  return { ...entry, what: ['auto'] }
}
