/*
 * Turns the fields of an incoming request into the record of a new lead, and holds the rules for
 * name and source that the note on a known card shares. Nothing is stored here: the caller creates
 * the record in its transaction.
 */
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

/** Stands as the author in the history. */
export const integration = 'KELVO API'

/**
 * An empty part leaves no stray space: '' and 'Nowak' give 'Nowak'. Two empty ones give '', and a
 * new card then takes the email or the phone as its name.
 */
export const nameIn = ({ firstName, lastName }: Incoming) => [firstName, lastName].filter(Boolean).join(' ')

export const sourceIn = ({ source }: Incoming) => source || 'API'

export function incomingLead(given: Incoming, orgId: string, agent: Agent | null): LeadFields {
  const { phone, email, notes } = given
  const source = sourceIn(given)
  // With empty notes the && yields '', so the entry ends at the full stop without an empty line.
  const entry = makeHistoryEntry('system', `KLIENT Z INTEGRACJI (${source}).${notes && `\n${notes}`}`, integration)
  return {
    name: nameIn(given) || email || phone,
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
