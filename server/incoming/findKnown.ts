import { anyOf, type Stored } from '@/core/database/documents'
import { leadIndexCollection } from '@/core/database/paths'
import { isCountedClient } from '@/core/leads/leadVocabulary'
import { whoeverIsNamed } from '@/core/leads/leadsByPhone'
import { clientPolicies } from '@/core/policies/policies'
import type { LeadIndexRecord } from '@/core/records/lead'
import type { Reader } from '../database/contract'
import { atAddresses, atNumber, clientsOf } from '../mayReach'

/** As he has left it himself, or somebody for him. */
interface Contact {
  name: string
  phone: string
  email?: string
}

/**
 * The clients whom the office, or an agent who works alone, knows by this number, or else by that of whoever speaks for
 * them, or else by this address. First comes, of a family that shares one, whoever has the name; of two cards of one person,
 * the one by which he is insured or has an adviser. Others than those who count are found where `isMeant` says so.
 */
export async function findKnown(
  documents: Pick<Reader, 'list'>,
  whose: Parameters<typeof clientsOf>[0],
  { name, phone, email }: Contact,
  isMeant: (card: LeadIndexRecord) => boolean = isCountedClient,
): Promise<Stored<LeadIndexRecord>[]> {
  const weightOf = (client: LeadIndexRecord) => (clientPolicies(client).length > 0 ? 2 : 0) + (client.agentUid ? 1 : 0)
  for (const marks of [atNumber(phone), atNumber(phone, 'managerPhoneKeys'), atAddresses(email)]) {
    if (marks.length === 0) continue
    const found = await documents.list<LeadIndexRecord>([leadIndexCollection], [clientsOf(whose), anyOf(...marks)])
    const clients = found.filter(isMeant).toSorted((a, b) => weightOf(b) - weightOf(a))
    const first = whoeverIsNamed(clients, name)
    if (first) return [first, ...clients.filter((one) => one !== first)]
  }
  return []
}
