import { toLowerTrimmed } from '@/core/emails'
import { newId } from '@/core/ids'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { importSource, statusSprzedana } from '@/core/leads/leadVocabulary'
import { firstDay } from '@/core/policies/sales'
import type { LeadFields } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import type { ImportRow } from './importTemplate'

export interface Importer {
  uid: string
  email: string
  orgId: string
}

/** Spreadsheets show long numbers as "600100200.0", and people group their digits. */
function cleaned(cell: string): string {
  return cell.replace(/\.0$/, '').replace(/\s/g, '')
}

/** From "Anna Kowalska (żona); Piotr". */
function membersOf(cell: string) {
  return cell
    .split(';')
    .map((entry) => /^(.*?)(?:\(([^()]*)\))?$/s.exec(entry.trim()) ?? [])
    .map(([, name = '', relation = '']) => ({ name: name.trim(), relation: relation.trim() }))
    .filter(({ name }) => name)
}

/** A row that names an insurer is a client who holds a policy already. */
function soldFields(row: ImportRow, owner: Owner, now: Date) {
  const { number, insurer, product, startDate, endDate, premium } = row
  const activePolicy: Policy = {
    id: newId(),
    number,
    insurer,
    product,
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
  const policyType = [insurer, product].filter(Boolean).join(' - ')
  return {
    status: statusSprzedana,
    amount: premium || row.amount,
    premiumType: 'roczna',
    policyType,
    activePolicy,
  } as const
}

export type Owner = Pick<Importer, 'uid' | 'email'>

/** `row` has been through `readRow`. */
export function importedLead(
  row: ImportRow,
  importer: Importer,
  owner: Owner = importer,
  now = new Date(),
): LeadFields {
  const { name, email, address, birthdate, needs, stickyNote, message } = row
  const nip = cleaned(row.nip)
  const sold = row.insurer ? soldFields(row, owner, now) : null
  const firstEntry = sold
    ? makeHistoryEntry(
        'sold',
        `Zaciągnięto z pliku — klient ma już polisę (${sold.policyType}), dodany bezpośrednio do portfela.`,
        importer.email,
        now,
      )
    : makeHistoryEntry('system', 'Zaciągnięto z pliku (Fix: Polskie Znaki).', importer.email, now)

  return {
    name,
    nip,
    phone: cleaned(row.phone),
    email,
    address,
    birthdate,
    needs,
    stickyNote,
    message,
    clientType: nip.length >= 10 ? 'Instytucja' : 'Osoba',
    amount: row.amount,
    status: row.status || 'Nowy',
    ...sold,
    source: importSource,
    isSystemHidden: false,
    deleted: false,
    orgId: importer.orgId,
    agentEmail: toLowerTrimmed(owner.email),
    agentUid: owner.uid,
    createdAt: now.toISOString(),
    history: [{ ...firstEntry, what: sold ? ['sold', 'auto'] : ['auto'] }],
    meetings: [],
    documents: [],
    leadScore: 0,
  }
}
