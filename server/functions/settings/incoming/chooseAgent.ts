import { documentIdIn, limitTo, type Stored, type Transaction, where } from '@/core/database/documents'
import { countedInOffice } from '@/core/leads/countedInOffice'
import { type LeadDistribution, nextInTurn, readLeadDistribution } from '@/core/leads/leadDistribution'
import {
  dataPath,
  delegationsCollection,
  leadIndexCollection,
  presenceCollection,
  usersCollection,
} from '@/core/database/paths'
import { allowsScope, isDelegationActive, isLeadServedBySecretariat, leadScopes } from '@/core/people/delegationRules'
import { toLowerTrimmed } from '@/core/contact/emails'
import type { PresenceRecord } from '@/core/records/messages'
import type { Delegation } from '@/core/records/secretariat'
import type { UserProfile } from '@/core/records/user'
import { warsawToday } from '@/core/time/today'
import type { Reader } from '../../../database/contract'
import { absencesOn } from '../../../incoming/whoIsThere'

export interface Agent {
  uid: string
  email: string
}

export interface Choice {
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

const fewestOfAdviser = 3

/**
 * Not whoever is away today, unless all are: then those whose assistant is there and sees their new clients. Where the
 * office has given no shares, neither an assistant, nor who has never opened the app, nor a director, unless nobody else
 * is left.
 */
async function whoTakesTurns(
  documents: Reader,
  orgId: string,
  people: Stored<UserProfile>[],
  distribution: LeadDistribution,
): Promise<Stored<UserProfile>[]> {
  const ofOffice = where('orgId', '==', orgId)
  const away = (await absencesOn(documents, warsawToday(), ofOffice)).map(({ userUid }) => userUid)
  const there = people.filter(({ id }) => !away.includes(id))
  const granted = [ofOffice, where('status', '==', 'active')]
  const delegations = (await documents.list<Delegation>([delegationsCollection], granted)).filter((one) =>
    isDelegationActive(one),
  )
  const isRotation = distribution.tryb === 'rotacja'
  const inTurn = isRotation ? await advisersAmong(documents, orgId, there, delegations) : there
  const uids = inTurn.map(({ id }) => id)
  if (distribution.tryb === 'pula' || nextInTurn(distribution, uids, 0) !== null) return inTurn

  const isServed = (uid: string) =>
    delegations.some(
      (one) =>
        one.bossUid === uid &&
        there.some(({ id }) => id === one.assistantUid) &&
        allowsScope(one, ...leadScopes) &&
        isLeadServedBySecretariat({}, one),
    )
  return people.filter(({ id }) => isServed(id))
}

async function advisersAmong(
  documents: Reader,
  orgId: string,
  there: Stored<UserProfile>[],
  delegations: readonly Delegation[],
): Promise<Stored<UserProfile>[]> {
  const lasting = delegations.filter(({ temporary }) => !temporary)
  const isNamedAssistant = (uid: string) =>
    lasting.some(({ assistantUid }) => assistantUid === uid) && !lasting.some(({ bossUid }) => bossUid === uid)
  // Anybody can name a colleague as his assistant, and must not get her turns by that. An assistant may have a card or two
  // that were entered under her name by mistake.
  const hasClients = async (uid: string) => {
    const own = [where('deleted', '==', false), where('agentUid', '==', uid), countedInOffice(orgId)]
    return (await documents.list([leadIndexCollection], [...own, limitTo(fewestOfAdviser)])).length === fewestOfAdviser
  }
  const advisers: Stored<UserProfile>[] = []
  for (const one of there) if (!isNamedAssistant(one.id) || (await hasClients(one.id))) advisers.push(one)

  const addresses = advisers.map(({ email }) => toLowerTrimmed(email))
  const seen = await documents.list<PresenceRecord>(dataPath(presenceCollection), [documentIdIn(addresses)])
  const opened = orAll(advisers, ({ email }) => seen.some(({ id }) => id === toLowerTrimmed(email)))
  return orAll(opened, ({ strukturaId }) => !strukturaId)
}

function orAll<Item>(items: Item[], isWanted: (item: Item) => boolean): Item[] {
  const wanted = items.filter(isWanted)
  return wanted.length > 0 ? wanted : items
}
