// What somebody has in hand for an adviser or with his client: could she do it today, and who is next?
import { type Data, type Stored, where } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import {
  dataPath,
  delegationDocId,
  delegationsCollection,
  leadLoanDocId,
  leadLoansCollection,
  leadPath,
  leadsCollection,
  organizationPath,
  userPath,
  usersCollection,
} from '@/core/database/paths'
import { matches } from '@/core/database/query'
import { ownField } from '@/core/database/storedValues'
import { allowsScope, isLeadServedBySecretariat, leadScopes } from '@/core/people/delegationRules'
import { nazwaLubEmail } from '@/core/people/people'
import type { LeadFields, LeadLoan, LeadMeeting } from '@/core/records/lead'
import type { Organization } from '@/core/records/organization'
import type { Delegation } from '@/core/records/secretariat'
import type { UserProfile } from '@/core/records/user'
import type { Actor } from '../access/actor'
import { recordsIn } from '../access/fields'
import { actorOf } from '../access/identify'
import { ownerOf } from '../access/leads/findOwner'
import { worksOnLead } from '../access/leads/leadRoles'
import { mayLendTo } from '../access/leads/leadWrites'
import type { CollectionRules } from '../access/rulesFor'
import type { Reader } from '../database/contract'
import { assistantsOf } from '../secretariat/assistantUidsOf'
import { deskOf } from '../secretariat/desk'
import { type AgentFields, type Lifecycle, type Need, type NextInHand, openMattersOf } from './lifecycle'

export interface Matter {
  needs: Need
  /** For whom she does it. */
  adviserUid: string
  /** The office to which it belongs. */
  orgId: string
  client: (LeadFields & { id?: string }) | null
  /** False if she was given it as a colleague, and not as the adviser's assistant. Older records don't say. */
  forAssistant?: boolean
}

const mayDo: Record<Need, (me: Actor, matter: Matter, reader: Reader) => boolean | Promise<boolean>> = {
  adviser: (me, { adviserUid }) => me.serves(adviserUid),
  answer: (me, { adviserUid, client }) =>
    me.serves(ownerOf(client).agentUid || adviserUid) || (me.serves(adviserUid) && !!client && worksOnLead(me, client)),
  client: (me, { client }) => !!client && worksOnLead(me, client),
  async office(me, { adviserUid, orgId, client, forAssistant }, reader) {
    if (!me.belongsTo(orgId)) return false
    if (!client || worksOnLead(me, client)) return true
    // He had it as the client's adviser, or she as that one's assistant.
    if (me.uid === adviserUid) return false
    if (forAssistant === false) return true
    return !(await reader.find([delegationsCollection, delegationDocId(adviserUid, me.uid)]))
  },
  async loan(me, { adviserUid, client }, reader) {
    if (!client || me.belongsTo(client.orgId)) return true
    const loan = await reader.find<LeadLoan>([leadLoansCollection, leadLoanDocId(client.id ?? '-', me.uid)])
    const lender = await findPerson(reader, loan?.ownerUid ?? adviserUid)
    return !!lender && mayLendTo(await actorFor(lender, reader), me.profile)
  },
}

/** `holder` is a uid or an address: who that is, and what he may, is looked up each time. */
export async function couldDo(reader: Reader, holder: string, matter: Matter, now = new Date()): Promise<boolean> {
  const person = await findPerson(reader, holder)
  if (!person || person.isBlocked) return false
  return mayDo[matter.needs](await actorFor(person, reader, now), matter, reader)
}

const actorFor = ({ id: uid, email }: Stored<UserProfile>, reader: Reader, now = new Date()) =>
  actorOf({ uid, email: toLowerTrimmed(email) }, reader, now)

async function findPerson(reader: Reader, holder: string): Promise<Stored<UserProfile> | null> {
  if (!holder.includes('@')) return holder ? reader.find<UserProfile>(userPath(holder)) : null
  const named = where('email', '==', toLowerTrimmed(holder))
  return (await reader.list<UserProfile>(dataPath(usersCollection), [named])).at(0) ?? null
}

/** A client's appointments: the open ones of `leavers`, and of whoever could not keep them, are his adviser's. */
export async function appointmentsPassedOn(
  reader: Reader,
  client: LeadFields,
  leavers: readonly string[] = [],
  now = new Date(),
): Promise<LeadFields['meetings']> {
  const { agentUid: adviserUid, agentEmail } = ownerOf(client)
  const matter: Matter = { needs: 'client', adviserUid, orgId: client.orgId ?? '', client }
  const holderOf = ({ user, completed }: LeadMeeting) => (completed ? '' : toLowerTrimmed(user))
  const others = new Set(recordsIn(client.meetings).map(holderOf))
  for (const own of ['', agentEmail]) others.delete(own)
  if (others.size === 0) return client.meetings
  const isAtRest = await restsWithOffice(reader, matter)
  const gone: string[] = []
  for (const holder of others) {
    if (leavers.includes(holder) || (!isAtRest && !(await couldDo(reader, holder, matter, now)))) gone.push(holder)
  }
  if (gone.length === 0) return client.meetings
  return client.meetings?.map((one) => (one && gone.includes(holderOf(one)) ? { ...one, user: agentEmail } : one))
}

/** Nobody works there any more, and the adviser hasn't kept his clients elsewhere. */
async function restsWithOffice(reader: Reader, { orgId, adviserUid }: Pick<Matter, 'orgId' | 'adviserUid'>) {
  if (!orgId || !(await isClosed(reader, orgId))) return false
  const adviser = await findPerson(reader, adviserUid)
  return !adviser || !!adviser.isBlocked
}

/** All have left it. */
export async function isClosed(reader: Pick<Reader, 'find'>, orgId: string): Promise<boolean> {
  return (await reader.find<Organization>(organizationPath(orgId)))?.status === 'closed'
}

type Held = Stored<{ leadId?: string | null; orgId?: string; forAssistant?: boolean }>

/** What changes in a record when somebody who has it in hand can't do it any more. What is his own stays the adviser's. */
export async function passedOn(
  reader: Reader,
  { collection, lifecycle }: Pick<CollectionRules, 'collection' | 'lifecycle'>,
  record: Held,
  now = new Date(),
): Promise<Data> {
  const { inHand } = lifecycle
  if (typeof inHand === 'string' || !matches(inHand.open, record, record.id)) return {}
  const leadId = collection === leadsCollection ? record.id : record.leadId
  const client = leadId ? await reader.find<LeadFields>(leadPath(leadId)) : null
  const orgId = record.orgId ?? client?.orgId ?? ''
  // He was sold on the exchange.
  if (leadId && !client) return {}
  const follows = await followedClient(reader, lifecycle, record, client)
  const adviserUid = String(ownField({ ...record, ...follows }, inHand.adviser) ?? '')
  const present = ownerOf(client).agentUid || adviserUid
  if (await restsWithOffice(reader, { orgId, adviserUid: present })) return {}
  const matter = { needs: inHand.needs, adviserUid, orgId, client, forAssistant: record.forAssistant }
  const changes = { ...follows }
  for (const [field, freed] of Object.entries(inHand.holders)) {
    const holder = field.split('.').reduce<unknown>(ownField, record)
    if (typeof holder !== 'string' || !holder || holder === present) continue
    if (await couldDo(reader, holder, matter, now)) continue
    const isAsked = typeof freed === 'function'
    Object.assign(changes, isAsked ? freed(record as never, await nextFor(reader, present, client, now)) : freed)
  }
  return changes
}

async function nextFor(
  reader: Reader,
  adviserUid: string,
  client: LeadFields | null,
  now: Date,
): Promise<NextInHand | null> {
  const others = await assistantsOf(reader, adviserUid, now)
  // Whoever doesn't see the client could have asked nothing about him.
  const sees = (lead: LeadFields, one: Delegation) =>
    isLeadServedBySecretariat(lead, one) && allowsScope(one, ...leadScopes)
  const other = others.find((one) => !client || sees(client, one))
  if (other) return { uid: other.assistantUid, email: other.assistantEmail, name: other.assistantName }
  const adviser = adviserUid ? await reader.find<UserProfile>(userPath(adviserUid)) : null
  return adviser && { uid: adviser.id, email: toLowerTrimmed(adviser.email), name: nazwaLubEmail(adviser) }
}

/** An order may stay with its adviser when its client gets another one. It goes after the client once he has left. */
async function followedClient(reader: Reader, lifecycle: Lifecycle, record: Held, client: LeadFields | null) {
  const matters = openMattersOf(lifecycle)
  const { agentUid } = ownerOf(client)
  const former = matters?.order && ownField(record, matters.agent.uid!)
  if (!former || !agentUid || agentUid === former) return {}
  const orgId = record.orgId ?? ''
  const [from, to] = [await deskOf(reader, String(former), orgId), await deskOf(reader, agentUid, orgId)]
  const adviser = !from.isThere && to.isThere && (await reader.find<UserProfile>(userPath(agentUid)))
  return adviser ? namedAgent(matters.agent, adviser) : {}
}

/** How a record names its adviser. */
export function namedAgent({ uid, email, name }: AgentFields, adviser: Stored<UserProfile>): Data {
  return {
    ...(uid && { [uid]: adviser.id }),
    ...(email && { [email]: toLowerTrimmed(adviser.email) }),
    ...(name && { [name]: nazwaLubEmail(adviser) }),
  }
}
