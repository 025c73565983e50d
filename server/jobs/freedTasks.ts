// What somebody had in hand who can't do it any more goes to who is next. `lifecycle/inHand` knows it, record by record.
import {
  allOf,
  anyOf,
  type Data,
  type Path,
  type Stored,
  type Transaction,
  where,
  type Writer,
} from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { newId } from '@/core/database/ids'
import {
  dataPath,
  delegationsCollection,
  leadIndexCollection,
  leadPath,
  officeInboundCollection,
  officeTasksCollection,
  organizationsCollection,
  secretariatRequestsCollection,
  userPath,
  usersCollection,
} from '@/core/database/paths'
import { matches } from '@/core/database/query'
import { ownField } from '@/core/database/storedValues'
import { allowsScope, isDelegationActive } from '@/core/people/delegationRules'
import { nazwaLubEmail } from '@/core/people/people'
import { isRealOfficeId, officeIdOf } from '@/core/people/roles'
import type { LeadFields } from '@/core/records/lead'
import type { InboundContact } from '@/core/records/office'
import type { Organization } from '@/core/records/organization'
import type { Delegation, OfficeTask, SecretariatRequest } from '@/core/records/secretariat'
import type { UserProfile } from '@/core/records/user'
import { newSecretariatRequest } from '@/core/secretariat/newSecretariatRequest'
import { nowIso } from '@/core/time/today'
import { allRules } from '../access/allRules'
import { changedFields, recordsIn } from '../access/fields'
import { ownerOf } from '../access/leads/findOwner'
import type { CollectionRules } from '../access/rulesFor'
import type { Follower, Reader } from '../database/contract'
import { patternSegments } from '../database/matchesPattern'
import { managerOf } from '../incoming/managerOf'
import { appointmentsPassedOn, isClosed, namedAgent, passedOn } from '../lifecycle/inHand'
import { assistantsOf } from '../secretariat/assistantUidsOf'
import { deskOf } from '../secretariat/desk'
import { adviserOfOrder, freedOrder, holderOfOrder } from '../secretariat/orders'
import { sayTo } from '../say'
import type { Services } from '../services'
import { tellPerson } from '../tellPerson'
import { enqueue } from './frame/enqueue'
import { forEachMatching } from './frame/forEachMatching'
import { job } from './frame/job'

type FollowerTransaction = Parameters<NonNullable<Follower['follow']>>[1]

/** Who may be able to do less than before. Without a person, everybody in the office is asked. */
interface Change {
  orgId: string
  /** Only for this adviser. */
  bossUid?: string
  person?: { uid: string; email: string; name: string }
}

type Work = Services & { now: Date; payload: Change }

async function passOn(tx: Transaction & Reader, path: Path, rules: CollectionRules, now?: Date): Promise<void> {
  const record = await tx.find<{ orgId?: string; leadId?: string }>(path)
  const changes = record ? await passedOn(tx, rules, record, now) : {}
  if (!record || Object.keys(changes).length === 0) return
  tx.update(path, changes)
  const { inHand } = rules.lifecycle
  if (typeof inHand === 'string' || !inHand.told) return
  const adviser = await tx.find<UserProfile>(userPath(String(ownField(record, inHand.adviser) || '-')))
  const reader = adviser && !adviser.isBlocked ? adviser : await managerOf(tx, record.orgId)
  if (reader) tellPerson(tx, reader.email, sayTo(reader)(inHand.told), record.leadId)
}

/** What comes into somebody's hands who can't do it, such as the answer to an assistant who has left since. */
const followRecords = allRules.flatMap((rules): Follower[] => {
  const { inHand } = rules.lifecycle
  if (typeof inHand === 'string') return []
  const isOpen = (record: Data | null, id: string) => !!record && matches(inHand.open, record, id)
  return [
    {
      collection: rules.collection,
      // What lay with somebody who had left before.
      copyFormat: 1,
      async follow({ path, id, before, after }, tx) {
        if (isOpen(after, id) && !isOpen(before, id)) await passOn(tx, path, rules)
      },
    },
  ]
})

const termsOfAccess = ['status', 'scope', 'intake', 'startsAt', 'expiresAt']

function askAgain(tx: Writer, { orgId, bossUid, assistantUid, assistantEmail, assistantName }: Delegation): void {
  const person = { uid: assistantUid, email: assistantEmail, name: assistantName }
  enqueue(tx, 'freedTasks', { orgId: officeIdOf({ orgId }), bossUid, person } satisfies Change)
}

const followDelegations: Follower<Delegation> = {
  collection: delegationsCollection,
  copyFormat: null,
  follow({ before, after }, tx) {
    if (before?.status !== 'active') return
    if (!after || changedFields(before, after).some((name) => termsOfAccess.includes(name))) askAgain(tx, before)
  },
}

/** Where he works, and as what. */
const placeOf = (person: UserProfile | null) =>
  person && !person.isBlocked ? `${officeIdOf(person)} ${person.role}` : null

/** Switched off, moved to another office, no manager any more, or gone with his account. */
const followPeople: Follower<UserProfile> = {
  collection: `D/${usersCollection}`,
  copyFormat: null,
  async follow({ id, before, after }, tx) {
    const place = placeOf(before)
    if (!before || !place || place === placeOf(after)) return
    const served = allOf(where('assistantUid', '==', id), where('status', '==', 'active'))
    for (const delegation of await tx.list<Delegation>([delegationsCollection], [served])) askAgain(tx, delegation)
    const person = { uid: id, email: toLowerTrimmed(before.email), name: nazwaLubEmail(before) }
    enqueue(tx, 'freedTasks', { orgId: officeIdOf(before), person } satisfies Change)
  },
}

/** What clients have planned with somebody who had left before this was looked after. */
const followOffices: Follower<Organization> = {
  collection: organizationsCollection,
  copyFormat: 2,
  follow({ id, before }, tx) {
    if (!before) enqueue(tx, 'freedTasks', { orgId: id } satisfies Change)
  },
}

/**
 * Once, orders went with their client to advisers whom nobody serves, and lay there unseen. This stays: such orders come
 * back from old backups.
 */
const returnHidden: Follower<OfficeTask> = {
  collection: officeTasksCollection,
  copyFormat: 1,
  async follow({ id, before, after }, tx) {
    if (before || after?.status !== 'open' || !after.leadId || after.createdBy === after.bossEmail) return
    const holder = holderOfOrder(after)
    const present = await deskOf(tx, after.bossUid, after.orgId)
    if (holder ? present.isServedBy(holder) : present.isStaffed) return
    const giver = await findGiver(tx, after)
    const desk = giver && (await deskOf(tx, giver.id, after.orgId))
    // With one whom nobody serves either, it stays with whoever has the client.
    const isBack = giver && desk?.isThere && desk.isStaffed
    tx.update([officeTasksCollection, id], {
      ...(!(isBack && desk.isServedBy(holder)) && freedOrder),
      ...(isBack && namedAgent(adviserOfOrder, giver)),
    })
  },
}

async function findGiver(tx: FollowerTransaction, { createdBy, orgId }: OfficeTask) {
  const named = await tx.list<UserProfile>(dataPath(usersCollection), [where('email', '==', createdBy)])
  return named.find((person) => officeIdOf(person) === officeIdOf({ orgId }))
}

/** Callers wait in a list that whoever has an adviser's calendar opens. */
async function readersOfCalls(documents: Reader, orgId: string, now: Date): Promise<Delegation[]> {
  const granted = [where('orgId', '==', orgId), where('status', '==', 'active')]
  const grants = await documents.list<Delegation>([delegationsCollection], granted)
  const readers = []
  for (const grant of grants.filter((one) => isDelegationActive(one, now) && allowsScope(one, 'calendar'))) {
    const assistant = await documents.find<UserProfile>(userPath(grant.assistantUid))
    if (assistant && !assistant.isBlocked) readers.push(grant)
  }
  return readers
}

/**
 * Who has been called, or else has the client who called: also from another office, while that client is still his.
 */
async function adviserFor(
  documents: Pick<Reader, 'find'>,
  { orgId, bossUid, leadId }: { orgId: string; bossUid: string | null; leadId?: string | null },
): Promise<Stored<UserProfile> | null> {
  const { agentUid } = ownerOf(leadId ? await documents.find<LeadFields>(leadPath(leadId)) : null)
  const uid = bossUid || agentUid
  const adviser = uid ? await documents.find<UserProfile>(userPath(uid)) : null
  return adviser && !adviser.isBlocked && (officeIdOf(adviser) === orgId || agentUid === uid) ? adviser : null
}

/** Where all have left, a caller is told to whom he asked for, or else to the last one to leave. */
async function takenAlong(documents: Reader, orgId: string, uids: readonly (string | null | undefined)[]) {
  if (!(await isClosed(documents, orgId))) return null
  const people = await Promise.all(uids.map((uid) => (uid ? documents.find<UserProfile>(userPath(uid)) : null)))
  return people.find((one) => one && !one.isBlocked) ?? null
}

/**
 * While none of his assistants reads it, an adviser learns himself who has called for him. For one who has left, his
 * colleagues' assistants go on with it, or else a manager.
 */
async function passCallsOn({ documents, now, payload: { orgId, person } }: Work): Promise<void> {
  const waiting = [where('orgId', '==', orgId), where('outcome', '==', 'open')]
  const calls = await documents.list<InboundContact>([officeInboundCollection], waiting)
  if (calls.length === 0) return
  const readers = await readersOfCalls(documents, orgId, now)
  for (const { id, bossUid, leadId } of calls) {
    const adviser = await adviserFor(documents, { orgId, bossUid, leadId })
    // At the first start it is enough that somebody reads it.
    const own = adviser && person ? await assistantsOf(documents, adviser.id, now) : readers
    if (own.some(({ assistantUid }) => readers.some((reader) => reader.assistantUid === assistantUid))) continue
    const taker =
      adviser ?? (await managerOf(documents, orgId)) ?? (await takenAlong(documents, orgId, [bossUid, person?.uid]))
    if (!taker) continue
    const asker = person?.uid === taker.id ? undefined : person
    await documents.transaction(async (tx) => {
      const call = await tx.find<InboundContact>([officeInboundCollection, id])
      if (call?.outcome !== 'open' || call.bossUid !== bossUid) return
      const { bossName, leadId, leadName, channel, fromName, fromPhone, fromEmail, topic } = call
      const asked = !adviser && taker.id !== bossUid && bossName
      const said = [asked, channel, fromName, fromPhone, fromEmail, topic].filter(Boolean).join(' · ')
      const request = newSecretariatRequest(
        {
          ...{ orgId, bossUid: taker.id, bossEmail: taker.email, bossName: nazwaLubEmail(taker) },
          ...{ assistantUid: asker?.uid ?? '', assistantEmail: asker?.email ?? call.createdBy },
          ...{ assistantName: asker?.name ?? call.createdByName },
          ...{ leadId, leadName: leadName || fromName, question: said, kind: 'info' },
        },
        now,
      )
      const requestId = newId()
      // Nobody has to read his answer.
      tx.create([secretariatRequestsCollection, requestId], { ...request, readByAssistant: true })
      tx.update([officeInboundCollection, id], { outcome: 'passed', requestId, handledAt: nowIso(now) })
    })
  }
}

/** Of callers about whom he has been told so, nobody else would hear once he has left, too. */
async function passToldOn({ documents, payload: { orgId, bossUid, person } }: Work): Promise<void> {
  if (!person || bossUid || (await deskOf(documents, person.uid, orgId)).isThere) return
  const manager = await managerOf(documents, orgId)
  const isWaiting = allOf(where('status', '==', 'open'), where('readByAssistant', '==', true))
  const his = [where('bossUid', '==', person.uid), where('orgId', '==', orgId), isWaiting]
  for (const id of manager ? await documents.ids([secretariatRequestsCollection], his) : []) {
    await documents.transaction(async (tx) => {
      const request = await tx.find<SecretariatRequest>([secretariatRequestsCollection, id])
      if (request?.status !== 'open' || request.bossUid !== person.uid || (await adviserFor(tx, request))) return
      const unseen = { seenAt: null, notifiedAt: null, notifyFailed: null }
      tx.update([secretariatRequestsCollection, id], { ...namedAgent(adviserOfOrder, manager!), ...unseen })
    })
  }
}

/** The record and its client are read within the transaction, who may do what beside it. */
const readerIn = (tx: Transaction, documents: Reader): Transaction & Reader =>
  Object.assign(tx, { list: documents.list.bind(documents) })

async function passRecordsOn({ documents, now, payload: { person } }: Work): Promise<void> {
  if (!person) return
  for (const rules of allRules) {
    const { inHand } = rules.lifecycle
    if (typeof inHand === 'string') continue
    const path = patternSegments(rules.collection)
    const fields = [inHand.adviser, ...Object.keys(inHand.holders)]
    const named = anyOf(...fields.map((field) => where(field, 'in', [person.uid, person.email])))
    for (const id of await documents.ids(path, [allOf(inHand.open, named)])) {
      await documents.transaction((tx) => passOn(readerIn(tx, documents), [...path, id], rules, now))
    }
  }
}

/** What she has planned with clients, such as another call, would be in nobody's calendar. */
async function passAppointmentsOn({ documents, now, payload: { orgId, bossUid, person } }: Work): Promise<void> {
  const isAsked = ({ agentEmail, meetings }: LeadFields) =>
    recordsIn(meetings).some(({ user, completed }) => {
      const holder = toLowerTrimmed(user)
      return !completed && !!holder && (person ? holder === person.email : holder !== toLowerTrimmed(agentEmail))
    })
  const clients = bossUid ? where('agentUid', '==', bossUid) : where('orgId', '==', orgId)
  await forEachMatching<LeadFields>(documents, [leadIndexCollection], clients, async (listed) => {
    if (!isAsked(listed)) return
    await documents.transaction(async (tx) => {
      const lead = await tx.find<LeadFields>(leadPath(listed.id))
      const meetings = lead && (await appointmentsPassedOn(readerIn(tx, documents), lead, [], now))
      if (lead && meetings !== lead.meetings) tx.update(leadPath(listed.id), { meetings })
    })
  })
}

export default job<Change>({
  followers: [returnHidden, ...followRecords, followDelegations, followPeople, followOffices],
  async work(change) {
    // Queued before offices were named here. Each is looked through at the first start after that.
    if (!change.payload.orgId) return
    await passRecordsOn(change)
    // All who work alone bear the same office id.
    if (!isRealOfficeId(change.payload.orgId)) return
    await passCallsOn(change)
    await passToldOn(change)
    await passAppointmentsOn(change)
  },
})
