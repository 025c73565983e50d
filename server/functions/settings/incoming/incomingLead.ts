import { initialEntryId, makeHistoryEntry } from '@/core/leads/leadHistory'
import type { LeadFields } from '@/core/records/lead'
import { isoDateInDays, nowIso } from '@/core/time/today'
import type { Agent } from './chooseAgent'

const validDays = 30

export interface Incoming {
  firstName: string
  lastName: string
  phone: string
  email: string
  source: string
  notes: string
}

export function incomingLead(given: Incoming, orgId: string, agent: Agent | null): LeadFields {
  const { phone, email, notes } = given
  const source = given.source || 'API'
  const entry = makeHistoryEntry('system', `KLIENT Z INTEGRACJI (${source}).${notes && `\n${notes}`}`, 'KELVO API')
  return {
    name: [given.firstName, given.lastName].filter(Boolean).join(' ') || email || phone,
    phone,
    email,
    source,
    message: notes,
    clientType: 'Osoba',
    orgId,
    agentEmail: agent?.email ?? '',
    agentUid: agent?.uid ?? '',
    status: 'Nowy',
    createdAt: nowIso(),
    validUntil: isoDateInDays(validDays),
    isSystemHidden: false,
    deleted: false,
    history: [{ ...entry, id: initialEntryId }],
    documents: [],
    meetings: [],
  }
}
