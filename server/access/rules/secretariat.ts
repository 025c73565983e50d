// What assistants and their advisers ask of each other.
import { allOf, anyOf, not, where } from '@/core/database/documents'
import { sameValue } from '@/core/database/storedValues'
import { emptiedOrderTitle, officeTaskCancelReasons } from '@/core/secretariat/newOfficeTask'
import {
  officeRecurringCollection,
  officeTasksCollection,
  secretariatRequestsCollection,
  userPath,
} from '@/core/database/paths'
import type { RecurringTaskTemplate } from '@/core/records/office'
import type {
  DelegationScope,
  OfficeAttachment,
  OfficeTask,
  SecretariatRequest,
  ThreadMessage,
} from '@/core/records/secretariat'
import type { UserProfile } from '@/core/records/user'
import { blankedWithClient, changed, goesAlong, ofOffice } from '../../lifecycle/lifecycle'
import { adviserOfOrder, forWholeSecretariat, freedOrder, holderOfOrder, unclaimed } from '../../secretariat/orders'
import type { Actor } from '../actor'
import { field } from '../conditions'
import { recordsIn } from '../fields'
import { flag, flags, listOf, longTexts, number, numbers, oneOf, optional, record, texts } from '../fieldTypes'
import { worksOnLead } from '../leads/leadRoles'
import { rulesFor, type Attempt } from '../rulesFor'

/**
 * The unread marks go with the messages, so that one write can add a message and flag it for the
 * other side.
 */
const threadFields = ['messages', 'unreadForBoss', 'unreadForAssistant']

/**
 * Just the part that requests and tasks have in common, so one check serves both.
 */
type WithThread = Pick<OfficeTask, 'messages'>

/** A thread only grows, and everybody signs his own messages. */
function continuesThread(before: WithThread, after: WithThread, write: Attempt): boolean {
  // A write that leaves the messages alone has nothing to prove here; whether its other fields may
  // change is for the caller to decide.
  if (!write.changesAny('messages')) return true
  // A stored value that is no list counts as an empty thread, so a first message can still be
  // added.
  const known = Array.isArray(before.messages) ? before.messages : []
  // With 2 known messages and 3 after, the first 2 must be equal to the stored ones. Dropping,
  // editing or reordering an old message breaks that match.
  if (!Array.isArray(after.messages) || !sameValue(after.messages.slice(0, known.length), known)) return false
  const added = after.messages.slice(known.length)
  // The lengths are compared first: if recordsIn finds fewer records than there are entries,
  // something else was put in. Taking byEmail out of a null entry would otherwise throw.
  return recordsIn(added).length === added.length && added.every(({ byEmail }) => write.isAuthor(byEmail))
}

const thread = {
  messages: listOf(record<ThreadMessage>({ ...texts('id', 'at', 'byEmail', 'byName'), ...longTexts('text') })),
  ...flags('unreadForBoss', 'unreadForAssistant'),
}

/**
 * These change together when an adviser settles a request, and touching even one of them makes his
 * write a decision.
 */
const decisionFields = ['status', 'decision', 'answer', 'decidedAt', 'decidedBy']
/**
 * Narrower than a decision: an assistant who withdraws her request cannot fill in decision or
 * decidedBy.
 */
const withdrawalFields = ['status', 'answer', 'decidedAt']

/**
 * A request lies first with the adviser, while it is open, and then with the assistant until she
 * has read the answer. So handOver deals with the open ones and inHand with those answered but
 * unread. A new adviser gets it as if just asked: the marks of having been seen and notified are
 * cleared, and it is unread again.
 */
export const secretariatRequests = rulesFor<SecretariatRequest>(secretariatRequestsCollection, {
  lifecycle: {
    ...ofOffice,
    handOver: {
      agent: adviserOfOrder,
      open: field('status').is('open'),
      anew: { seenAt: null, notifiedAt: null, escalatedAt: null, notifyFailed: null, unreadForBoss: true },
    },
    // Whoever has asked him waits for nobody, unless its client gets another adviser.
    account: changed(
      ({ uid }) => allOf(field('bossUid').is(uid), field('status').is('open')),
      () => ({ notifyFailed: 'adviser_left' }),
    ),
    accountByOthers: 'account',
    // Of the answer, since the question lies with him.
    inHand: {
      open: allOf(not(field('status').is('open')), not(field('readByAssistant').is(true))),
      adviser: 'bossUid',
      needs: 'answer',
      holders: {
        // The three fields about the assistant change as one, so uid, e-mail and name keep
        // describing the same person. With no successor nothing is altered.
        assistantUid: (_answer, next) =>
          next ? { assistantUid: next.uid, assistantEmail: next.email, assistantName: next.name } : {},
      },
    },
    client: blankedWithClient({
      leadName: '',
      leadEmail: '',
      question: 'Sprawa dotyczyła klienta, którego dane usunięto.',
      draft: null,
      attachment: null,
      answer: '',
      messages: [],
    }),
    inClientExport: false,
  },
  keys: ['bossUid', 'assistantUid', 'createdAt', 'status', 'readByAssistant', 'orgId', 'leadId'],
  indexes: [['bossUid', 'createdAt'], ['assistantUid', 'createdAt'], ['leadId'], ['status', 'createdAt']],
  // Whoever stands in sees the absent assistant's requests only for advisers she serves herself,
  // and only until they are both settled and read. The two people named in the request have no
  // such limit.
  read: (me) =>
    anyOf(
      field('bossUid').is(me.uid),
      field('assistantUid').is(me.uid),
      // What somebody who is away still has to settle or to read, for whoever stands in and serves the same adviser.
      allOf(
        field('assistantUid').in(me.replaces()),
        field('bossUid').in(me.advisersServed().map(({ bossUid }) => bossUid)),
        anyOf(field('status').is('open'), not(field('readByAssistant').is(true))),
      ),
    ),
  refusesVisits: true,
  // She must sign with her own uid and e-mail, and both the adviser's uid and his e-mail must be
  // ones she serves. The marks of notifying have to be empty, so a request cannot start out as one
  // already announced or escalated.
  create: (me, request) =>
    request.assistantUid === me.uid &&
    request.assistantEmail === me.email &&
    me.serves(request.bossUid) &&
    me.serves(request.bossEmail) &&
    request.status === 'open' &&
    !request.notifiedAt &&
    !request.escalatedAt &&
    !request.notifyFailed,
  // Whom the adviser keeps to himself still calls the office, and is passed on to him.
  mayName: (me, lead) => worksOnLead(me, lead) || me.serves(lead.agentUid),
  // The thread is checked first, for everybody. Then the stored record tells which side is
  // writing, so nobody gains a role by writing his own uid into it. If adviser and assistant are
  // the same person, the adviser's branch decides.
  change(me, before, after, write) {
    if (!continuesThread(before, after, write)) return false
    const isOpen = before.status === 'open'
    if (before.bossUid === me.uid) {
      // An answer that no assistant is there to read is his own.
      const isReader = before.assistantUid === me.uid
      // Once settled, the decision is fixed and the talk may go on. The mark of having read the
      // answer is the assistant's, unless the adviser had asked himself.
      if (!isOpen) return write.changesOnly(...threadFields, ...(isReader ? ['readByAssistant'] : []))
      // Marking it as seen or writing a message touches no decision field and passes with the
      // status still open. Changing the answer alone fails, because the status after it would be
      // open, which is none of these three.
      const isDecision = ['approved', 'rejected', 'acknowledged'].includes(after.status)
      return (
        write.changesOnly(...threadFields, ...decisionFields, 'seenAt') &&
        (!write.changesAny(...decisionFields) || (isDecision && write.isAuthor(after.decidedBy)))
      )
    }
    if (before.assistantUid !== me.uid) return false
    // After the answer she can read it and write on, but no longer withdraw or nudge.
    if (!isOpen) return write.changesOnly(...threadFields, 'readByAssistant')
    // Withdrawing must end in the status withdrawn. An assistant therefore cannot approve her own
    // request, nor alter the answer while leaving it open.
    return (
      write.changesOnly(...threadFields, ...withdrawalFields, 'readByAssistant', 'nudgedAt') &&
      // It rings his phone, at night too.
      (!write.changesAny('nudgedAt') || me.serves(before.bossUid)) &&
      (!write.changesAny(...withdrawalFields) || after.status === 'withdrawn')
    )
  },
  fields: {
    ...texts('orgId', 'bossUid', 'bossEmail', 'bossName', 'assistantUid', 'assistantEmail', 'assistantName'),
    ...texts('leadName', 'leadEmail', 'createdAt'),
    ...longTexts('question', 'answer'),
    ...thread,
    kind: oneOf('decision', 'reschedule', 'email_approval', 'info', 'substitution'),
    urgency: oneOf('urgent', 'normal', 'fyi'),
    status: oneOf('open', 'approved', 'rejected', 'acknowledged', 'withdrawn'),
    ...optional({
      ...texts('leadId', 'projectId', 'projectName', 'meetingId', 'seenAt', 'notifiedAt', 'escalatedAt'),
      ...texts('decidedAt', 'decidedBy', 'nudgedAt'),
      proposal: record<NonNullable<SecretariatRequest['proposal']>>(texts('date', 'time')),
      replaces: record<NonNullable<SecretariatRequest['replaces']>>(texts('date', 'time')),
      draft: record<NonNullable<SecretariatRequest['draft']>>({ ...texts('subject'), ...longTexts('message') }),
      substitute: record<NonNullable<SecretariatRequest['substitute']>>({
        ...texts('uid', 'email', 'name', 'until'),
        ...optional(texts('from')),
        scope: record<DelegationScope>(flags('calendar', 'notes', 'clients', 'finance')),
      }),
      attachment: record<OfficeAttachment>({ ...texts('name', 'type'), ...longTexts('url'), size: number }),
      notifyFailed: oneOf('quiet_hours', 'sent_by_email', 'no_token', 'adviser_left'),
      decision: oneOf('approved', 'rejected', 'acknowledged'),
      readByAssistant: flag,
    }),
  },
})

/** By the assistant it is for, or by any of his; whoever is switched off does nothing. */
async function canBeDone(me: Actor, { assistantUid }: OfficeTask, write: Attempt): Promise<boolean> {
  // An order for a named assistant depends on her alone: if she is blocked it is refused, even
  // when the adviser has others. Without a name, one assistant who is not blocked is enough.
  for (const one of me.assistants.filter((delegation) => !assistantUid || delegation.assistantUid === assistantUid)) {
    // The profiles are fetched one after another, and the search ends at the first who can work. A
    // missing profile counts like a blocked one.
    const assistant = await write.before<UserProfile>(userPath(one.assistantUid))
    if (assistant && !assistant.isBlocked) return true
  }
  // Also the result for an adviser who has no assistants at all.
  return false
}

/** Hers, or one that any of the adviser's assistants may take. */
function isForAssistant(me: Actor, { assistantUid, bossUid }: OfficeTask): boolean {
  // A name on the order shuts out the other assistants, even those who serve the same adviser.
  return assistantUid ? assistantUid === me.uid : me.serves(bossUid)
}

const claimFields = ['claimedBy', 'claimedByName', 'claimedAt']
/**
 * Shared by both sides: an assistant closes with done or rejected, the adviser with cancelled.
 */
const closingFields = ['status', 'doneAt', 'doneBy', 'doneNote']

/** Whoever stands in for the one who has it takes it as one that anybody may do. */
function takesForAbsent(me: Actor, before: OfficeTask, after: OfficeTask, write: Attempt): boolean {
  // An order that nobody holds ends here, as there is nobody to stand in for. The write must free
  // the order for all and claim it for the writer at once. As closing fields are not among those
  // allowed, finishing it takes a second write, which then goes through mayWorkOnTask.
  const holder = holderOfOrder(before)
  return (
    !!holder &&
    me.replaces().includes(holder) &&
    me.serves(before.bossUid) &&
    before.status === 'open' &&
    write.changesOnly(...Object.keys(forWholeSecretariat), ...claimFields) &&
    after.assistantUid === null &&
    write.isAuthor(after.claimedBy)
  )
}

/**
 * Each line below reads as "if the write touches this, then that must hold". What it does not
 * touch needs no right, so a plain message or a seenAt passes without a claim.
 */
function mayWorkOnTask(before: OfficeTask, after: OfficeTask, write: Attempt): boolean {
  const isOpen = before.status === 'open'
  // Giving back counts as well. With claimedBy A, B's attempt to claim fails, while A may empty
  // it. With nobody there, B may enter himself but not C.
  const takes = write.changesAny(...claimFields)
  // Closing starts from an open order, ends in done or rejected, and is signed in doneBy. The test
  // of readByBoss below leans on this: an assistant may reset that mark only along with closing.
  const closes = write.changesAny(...closingFields)
  return (
    write.changesOnly(...threadFields, ...claimFields, ...closingFields, 'seenAt', 'readByBoss') &&
    (!takes || (isOpen && (!before.claimedBy || write.isAuthor(before.claimedBy)))) &&
    (!after.claimedBy || !write.changesAny('claimedBy') || write.isAuthor(after.claimedBy)) &&
    (!closes || (isOpen && ['done', 'rejected'].includes(after.status) && write.isAuthor(after.doneBy))) &&
    (!write.changesAny('readByBoss') || closes) &&
    // Whoever has it in hand has to read what was written to her.
    (!write.changesAny('unreadForAssistant') || !isOpen || !before.claimedBy || write.isAuthor(before.claimedBy))
  )
}

/**
 * The adviser's side of an order: he may write, mark the result as read, or cancel. Its title,
 * details and assistant are not his to change once it is sent.
 */
function mayMindOrder(before: OfficeTask, after: OfficeTask, write: Attempt): boolean {
  // Touching doneNote alone counts as cancelling and fails, since the status would still be open.
  // A closed order cannot be cancelled afterwards.
  const cancels = write.changesAny(...closingFields)
  return (
    write.changesOnly(...threadFields, ...closingFields, 'readByBoss') &&
    (!cancels || (before.status === 'open' && after.status === 'cancelled'))
  )
}

/**
 * An order emptied with its client is known by its fixed title. From then on no message may be
 * added, and the closing note must be blank or one of the set reasons, so that no words about the
 * client come back.
 */
function staysEmptied(before: OfficeTask, { doneNote }: OfficeTask, write: Attempt): boolean {
  // This looks at the note as it would be stored, whether or not this write has changed it.
  const hasOwnText = doneNote && !officeTaskCancelReasons.some((reason) => reason === doneNote)
  return before.title !== emptiedOrderTitle || !(write.changesAny('messages') || hasOwnText)
}

/**
 * An open order can be tied to somebody by assistantUid, by claimedBy, or by both. Each has its
 * own way of being freed when that person is away, and the order then lies with the adviser's
 * other assistants.
 */
export const officeTasks = rulesFor<OfficeTask>(officeTasksCollection, {
  lifecycle: {
    ...ofOffice,
    handOver: {
      agent: adviserOfOrder,
      open: field('status').is('open'),
      order: { holder: holderOfOrder, freed: freedOrder },
    },
    inHand: {
      open: field('status').is('open'),
      adviser: 'bossUid',
      needs: 'adviser',
      holders: { assistantUid: forWholeSecretariat, claimedBy: unclaimed },
    },
    client: blankedWithClient({
      leadName: '',
      title: emptiedOrderTitle,
      details: '',
      doneNote: '',
      messages: [],
    }),
    inClientExport: false,
  },
  keys: ['bossUid', 'assistantUid', 'claimedBy', 'createdAt', 'status', 'orgId', 'leadId', 'doneBy', 'doneAt'],
  indexes: [['bossUid', 'createdAt'], ['assistantUid', 'createdAt'], ['claimedBy'], ['leadId'], ['doneBy', 'doneAt']],
  // Orders for anybody are found by an assistantUid of null. These, and the ones of people she
  // stands in for, are shown to her only if they come from advisers she serves.
  read: (me) =>
    anyOf(
      field('bossUid').is(me.uid),
      field('assistantUid').is(me.uid),
      allOf(
        anyOf(where('assistantUid', '==', null), field('assistantUid').in(me.replaces())),
        field('bossUid').in(me.advisersServed().map(({ bossUid }) => bossUid)),
      ),
    ),
  // Wider than reading: it asks for the office alone, whoever the order belongs to.
  count: (me) => field('orgId').is(me.office),
  refusesVisits: true,
  authorFields: ['createdBy'],
  // The checks on the order itself come first, so profiles are read only for one that is otherwise
  // in order.
  create: async (me, task, write) =>
    task.bossUid === me.uid &&
    task.status === 'open' &&
    !task.seenAt &&
    !task.notifiedAt &&
    (await canBeDone(me, task, write)),
  change: (me, before, after, write) =>
    continuesThread(before, after, write) &&
    staysEmptied(before, after, write) &&
    ((before.bossUid === me.uid && mayMindOrder(before, after, write)) ||
      (isForAssistant(me, before) && mayWorkOnTask(before, after, write)) ||
      takesForAbsent(me, before, after, write)),
  // Once an assistant has opened it she may be at work on it: it can only be cancelled then.
  remove: (me, { bossUid, seenAt }) => bossUid === me.uid && !seenAt,
  fields: {
    ...texts('orgId', 'bossUid', 'bossEmail', 'bossName', 'assistantName', 'leadName'),
    ...longTexts('title', 'details'),
    ...texts('createdAt', 'createdBy', 'claimedByName'),
    ...longTexts('doneNote'),
    ...thread,
    priority: oneOf('urgent', 'normal', 'low'),
    status: oneOf('open', 'done', 'rejected', 'cancelled'),
    readByBoss: flag,
    ...optional({
      ...texts('assistantUid', 'assistantEmail', 'dueDate', 'dueTime', 'leadId', 'seenAt', 'notifiedAt'),
      ...texts('doneAt', 'doneBy', 'claimedBy', 'claimedAt'),
    }),
  },
})

/**
 * A template belongs to its adviser alone: only he reads, changes or removes it, and his
 * assistants have no way in through these rules.
 */
export const recurringTasks = rulesFor<RecurringTaskTemplate>(officeRecurringCollection, {
  lifecycle: {
    ...ofOffice,
    // It orders what he needs where he works.
    move: goesAlong(({ uid }) => field('bossUid').is(uid)),
    // One that rests may be switched on again.
    inHand: { open: true, adviser: 'bossUid', needs: 'adviser', holders: { assistantUid: forWholeSecretariat } },
  },
  keys: ['bossUid', 'active', 'orgId', 'assistantUid'],
  indexes: [['bossUid'], ['active']],
  read: (me) => field('bossUid').is(me.uid),
  authorFields: ['createdBy'],
  // A new template must not say that it has already run.
  create: (me, template) => template.bossUid === me.uid && isForOwnAssistant(me, template) && !template.lastRunDate,
  // Neither the owner nor the date of the last run can be altered by an edit.
  change: (me, before, after, write) =>
    before.bossUid === me.uid &&
    !write.changesAny('bossUid', 'lastRunDate') &&
    // Whoever has left since must not keep him from switching it off.
    (!write.changesAny('assistantUid') || isForOwnAssistant(me, after)),
  remove: (me, { bossUid }) => bossUid === me.uid,
  fields: {
    ...texts('orgId', 'bossUid', 'bossEmail', 'bossName', 'assistantName', 'createdAt'),
    ...longTexts('title', 'details'),
    ...texts('createdBy'),
    ...numbers('weekday', 'dayOfMonth', 'leadDays'),
    priority: oneOf('urgent', 'normal', 'low'),
    active: flag,
    pattern: oneOf('daily', 'weekly', 'monthly'),
    ...optional(texts('assistantUid', 'assistantEmail', 'lastRunDate')),
  },
})

/**
 * Null means any of his assistants and is accepted without looking whether he has one; a name must
 * be among his own.
 */
function isForOwnAssistant(me: Actor, { assistantUid }: Pick<OfficeTask, 'assistantUid'>): boolean {
  return assistantUid === null || me.hasAssistant(assistantUid)
}
