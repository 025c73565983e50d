import { isCountedClient } from '@/core/leads/leadVocabulary'
import type { LeadIndexRecord } from '@/core/records/lead'
import type { Reader } from '../../../database/contract'
import { findKnown } from '../../../incoming/findKnown'
import { isThere } from '../../../incoming/whoIsThere'
import type { Agent, Choice } from './chooseAgent'
import { type Incoming, nameIn } from './incomingLead'

/** Whoever lies in the archive gets a new card, with his own adviser if he is there. It takes nobody's turn. */
export async function formerAdviser(
  documents: Pick<Reader, 'list'>,
  { active }: Choice,
  orgId: string,
  given: Incoming,
): Promise<Agent | null> {
  const isArchived = (card: LeadIndexRecord) => card.deleted && isCountedClient({ ...card, deleted: false })
  const contact = { ...given, name: nameIn(given) }
  const [card] = await findKnown(documents, { uid: '', orgId }, contact, isArchived)
  const agent = active.find(({ id }) => id === card?.agentUid)
  return agent && (await isThere(documents, agent, new Date())) ? { uid: agent.id, email: agent.email } : null
}
