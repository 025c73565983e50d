import { limitTo, type Stored, type Transaction, where } from '@/core/database/documents'
import { countedInOffice } from '@/core/leads/countedInOffice'
import { type LeadDistribution, nextInTurn, readLeadDistribution } from '@/core/leads/leadDistribution'
import {
  absencesCollection,
  dataPath,
  delegationsCollection,
  leadIndexCollection,
  usersCollection,
} from '@/core/database/paths'
import { isDelegationActive } from '@/core/people/delegationRules'
import type { Absence } from '@/core/records/office'
import type { Delegation } from '@/core/records/secretariat'
import type { UserProfile } from '@/core/records/user'
import { warsawToday } from '@/core/time/today'
import type { Reader } from '../../../database/contract'

export interface Agent {
  uid: string
  email: string
}

interface Choice {
  path: string[]
  distribution: LeadDistribution
  active: Stored<UserProfile>[]
  /** Their ids, in the order of turns. */
  inTurn: string[]
}

export async function agentsToChoose(documents: Reader, orgId: string, stored: unknown): Promise<Choice> {
  const people = await documents.list<UserProfile>(dataPath(usersCollection), [where('orgId', '==', orgId)])
  const distribution = readLeadDistribution(stored)
  const active = people.filter(({ isBlocked }) => !isBlocked).toSorted((a, b) => (a.id < b.id ? -1 : 1))
  const inTurn = distribution.tryb === 'agent' ? active : await whoTakesTurns(documents, orgId, active, distribution)
  return { path: ['lead_turns', orgId], distribution, active, inTurn: inTurn.map(({ id }) => id) }
}

/**
 * The count of leads given out moves on in the transaction that stores the next, so that fifty at once are shared out as
 * chosen. It reads nothing else, or they would overtake each other too often.
 */
export async function chooseAgent(
  tx: Transaction,
  { path, distribution, active, inTurn }: Choice,
): Promise<Agent | null> {
  const given = (await tx.find<{ given: number }>(path))?.given ?? 0
  const uid = nextInTurn(distribution, inTurn, given)
  const agent = active.find(({ id }) => id === uid)
  if (!agent) return null
  tx.set(path, { given: given + 1 })
  return { uid: agent.id, email: agent.email }
}

/** Neither whoever is away today nor an assistant, unless the office has given her a share. */
async function whoTakesTurns(
  documents: Reader,
  orgId: string,
  people: Stored<UserProfile>[],
  { tryb, wagi = {} }: LeadDistribution,
): Promise<Stored<UserProfile>[]> {
  const ofOffice = where('orgId', '==', orgId)
  const [absences, delegations] = await Promise.all([
    documents.list<Absence>([absencesCollection], [ofOffice, where('to', '>=', warsawToday())]),
    documents.list<Delegation>([delegationsCollection], [ofOffice, where('status', '==', 'active')]),
  ])
  const away = absences.filter(({ from }) => from <= warsawToday()).map(({ userUid }) => userUid)
  const lasting = delegations.filter((one) => isDelegationActive(one) && !one.temporary)
  const isNamedAssistant = (uid: string) =>
    lasting.some(({ assistantUid }) => assistantUid === uid) && !lasting.some(({ bossUid }) => bossUid === uid)
  // Anybody can name a colleague as his assistant, and must not get her turns by that.
  const hasClients = async (uid: string) => {
    const own = [where('deleted', '==', false), where('agentUid', '==', uid), countedInOffice(orgId)]
    return (await documents.list([leadIndexCollection], [...own, limitTo(1)])).length > 0
  }
  const assistants: string[] = []
  for (const { id } of people) if (isNamedAssistant(id) && !(await hasClients(id))) assistants.push(id)
  return people.filter(({ id }) => !away.includes(id) && ((tryb === 'wagi' && wagi[id]) || !assistants.includes(id)))
}
