import { arrayUnion, type Stored, type Transaction } from '@/core/database/documents'
import { leadPath } from '@/core/database/paths'
import { addressesIn } from '@/core/contact/emails'
import { phoneKeys } from '@/core/contact/phoneNumbers'
import { toHistoryArray } from '@/core/leads/leadHistory'
import { namesAgree } from '@/core/people/people'
import type { HistoryEntry, LeadFields, LeadIndexRecord } from '@/core/records/lead'
import { msPerDay } from '@/core/time/days'
import { odczytajCzasMs } from '@/core/time/readTimes'
import type { Reader } from '../../../database/contract'
import { findKnown } from '../../../incoming/findKnown'
import { requestEntry } from '../../../incoming/requestEntry'
import { enqueue } from '../../../jobs/frame/enqueue'
import { type Incoming, integration, nameIn, sourceIn } from './incomingLead'

/** A program that fills in a form without end may not fill up a client's card. What is beyond goes on one of its own. */
const mostEntriesADay = 20

/**
 * Whether the office knew whoever has written or phoned: then he stays his adviser's, who is told. A stranger may type
 * a client's address beside his own number, so nothing else on the card changes.
 */
export async function noteOnKnownCard(
  documents: Pick<Reader, 'list'>,
  tx: Transaction,
  orgId: string,
  given: Incoming,
): Promise<boolean> {
  const { phone, email } = given
  const name = nameIn(given)
  const known = await findKnown(documents, { uid: '', orgId }, { name, phone, email })
  const lead = await cardWithRoom(tx, known)
  if (!lead) return false
  tx.update(leadPath(lead.id), { history: arrayUnion(entryOf(given, lead)) })
  enqueue(tx, 'leadPush', { leadId: lead.id, whoWaits: name || phone || email })
  return true
}

/** His own card, or else the latest, which was made when that one was full. */
async function cardWithRoom(tx: Transaction, known: readonly Stored<LeadIndexRecord>[]) {
  const [latest] = known.toSorted((a, b) => (odczytajCzasMs(b.createdAt) ?? 0) - (odczytajCzasMs(a.createdAt) ?? 0))
  for (const { id } of known.length > 0 ? [known[0], latest] : []) {
    const lead = await tx.find<LeadFields>(leadPath(id))
    if (lead && entriesToday(lead) < mostEntriesADay) return lead
  }
  return null
}

function entriesToday({ history }: LeadFields): number {
  const since = Date.now() - msPerDay
  return toHistoryArray(history).filter(({ user, date }) => user === integration && Date.parse(date) > since).length
}

function entryOf(given: Incoming, lead: LeadFields): HistoryEntry {
  const { phone, email, notes } = given
  const name = nameIn(given)
  const lacks = (own: readonly string[], typed: readonly string[]) => !typed.some((one) => own.includes(one))
  const isKnownAs = [lead.name, lead.contactPerson, lead.managerName].some((own) => namesAgree(own, name))
  const phones = [lead.phone, lead.managerPhone].flatMap(phoneKeys)
  const differing = [
    name && !isKnownAs && 'imię i nazwisko',
    phone && lacks(phones, phoneKeys(phone)) && 'telefon',
    email && lacks([lead.email, lead.managerEmail].flatMap(addressesIn), addressesIn(email)) && 'e-mail',
  ].filter(Boolean)
  const lines = [
    `PONOWNY KONTAKT Z INTEGRACJI (${sourceIn(given)}), klient czeka na telefon.`,
    `Podane dane: ${[name, phone, email].filter(Boolean).join(', ')}.`,
    differing.length > 0 && `Inne niż na karcie: ${differing.join(', ')}. Upewnij się, z kim rozmawiasz.`,
    notes,
  ]
  return requestEntry(lines.filter(Boolean).join('\n'), integration)
}
