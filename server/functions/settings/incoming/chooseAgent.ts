import { where, type Transaction } from '@/core/database/documents'
import { nextInTurn, readLeadDistribution } from '@/core/leads/leadDistribution'
import { dataPath, usersCollection } from '@/core/paths'
import type { UserProfile } from '@/core/records/user'
import type { Reader } from '../../../database/contract'

export interface Agent {
  uid: string
  email: string
}

/** The count of leads given out moves on in the same transaction, so that fifty at once are shared out as chosen. */
export async function chooseAgent(
  tx: Transaction,
  documents: Reader,
  orgId: string,
  stored: unknown,
): Promise<Agent | null> {
  const people = await documents.list<UserProfile>(dataPath(usersCollection), [where('orgId', '==', orgId)])
  const active = people.filter(({ isBlocked }) => !isBlocked).toSorted((a, b) => (a.id < b.id ? -1 : 1))
  const path = ['lead_turns', orgId]
  const given = (await tx.find<{ given: number }>(path))?.given ?? 0
  const uid = nextInTurn(
    readLeadDistribution(stored),
    active.map(({ id }) => id),
    given,
  )
  const agent = active.find(({ id }) => id === uid)
  if (!agent) return null
  tx.set(path, { given: given + 1 })
  return { uid: agent.id, email: agent.email }
}
