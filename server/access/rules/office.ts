// What everybody in an office sees of its daily work. Who works alone has the same panels for himself.
import { allOf, anyOf, not, where, type Condition } from '@/core/database/documents'
import { matches } from '@/core/database/query'
import { SUPPORTED_LANGUAGES } from '@/core/texts/languages'
import { isRealOfficeId, noOfficeId } from '@/core/people/roles'
import {
  absencesCollection,
  devBoardsCollection,
  officeDocumentsCollection,
  officeGoalsCollection,
  officeInboundCollection,
  officeKnowledgeCollection,
  officePollsCollection,
  userPath,
  soloBoardId,
} from '@/core/database/paths'
import type {
  DevBoardDocument,
  DevBoardEpic,
  DevBoardNote,
  DevBoardNoteItem,
  DevBoardTask,
} from '@/core/records/devBoard'
import type {
  Absence,
  InboundContact,
  KnowledgeEntry,
  MeetingPoll,
  OfficeDocument,
  OfficeGoal,
  PollAnswer,
  PollParticipant,
} from '@/core/records/office'
import type { UserProfile } from '@/core/records/user'
import { appointmentLimits, longerLists } from '@/core/limits/textLimits'
import { warsawToday } from '@/core/time/today'
import { deleted, goesAlong, ofClientInOffice, ofOffice, underOfficeId } from '../../lifecycle/lifecycle'
import type { Actor } from '../actor'
import { field, inOffice, ownId } from '../conditions'
import { withoutFields } from '../fields'
import {
  all,
  anything,
  flag,
  listOf,
  longTexts,
  mapOf,
  number,
  numbers,
  oneOf,
  optional,
  record,
  text,
  texts,
  textUpTo,
  typed,
} from '../fieldTypes'
import { worksOnLead } from '../leads/leadRoles'
import { type Attempt, rulesFor, setWhole } from '../rulesFor'
import { staysFew } from '../staysFew'

/** A record of his office, or one that a person without an office keeps for himself: it is his office's if he founds one. */
function isOfOffice(me: Actor, { orgId }: { orgId: string }): boolean {
  // People without an office all share noOfficeId, so this alone does not tell whose record it is.
  // The rules for existing documents and knowledge entries therefore also ask who created them.
  return orgId === me.orgId || (!me.office && orgId === noOfficeId)
}

const createdByMe = (me: Actor) => field('createdBy').is(me.email)

/** Whose matters he sees to. */
const ownersFor = (me: Actor) => [me.uid, ...me.advisersServed().map(({ bossUid }) => bossUid)]

/** Whoever changed offices has kept his clients there, and still does what was `open` for them. Their next agent gets it. */
function ofKeptClients(me: Actor, open: Condition): Condition {
  // A record without a client has an empty leadId, which is not greater than '', so it stays
  // behind with the office.
  return allOf(field('ownerUid').in(ownersFor(me)), where('leadId', '>', ''), open)
}

/**
 * Signed and rejected documents are closed: they are not handed to the next agent, and their owner
 * no longer reaches them from another office by this way.
 */
const isOpenDocument = field('status').in(['draft', 'sent'])

/**
 * Within an office every colleague may work on a document; alone, one needs to have created it.
 * Failing that, the condition of the read rule is applied to this one document in memory, so
 * reading and writing agree about kept clients.
 */
function mayWorkOnDocument(me: Actor, document: OfficeDocument, { id }: Attempt): boolean {
  const isOfHis = isOfOffice(me, document) && (!!me.office || document.createdBy === me.email)
  return isOfHis || matches(ofKeptClients(me, isOpenDocument), document, id)
}

export const officeDocuments = rulesFor<OfficeDocument>(officeDocumentsCollection, {
  lifecycle: {
    ...ofClientInOffice,
    inHand: 'stays',
    handOver: {
      agent: { uid: 'ownerUid', email: 'ownerEmail', name: 'ownerName' },
      open: isOpenDocument,
      staysWithSeller: true,
    },
    inClientExport: false,
    inOfficeExport: false,
  },
  keys: ['orgId', 'ownerUid', 'createdBy', 'status', 'sentAt', 'leadId'],
  indexes: [['orgId', 'ownerUid'], ['ownerUid'], ['leadId']],
  // Two ways in: by the office, or by a client kept from a former office. The second holds while
  // the document is a draft or sent and ends once it is signed or rejected.
  read: (me) =>
    anyOf(inOffice(me, anyOf(field('ownerUid').is(me.uid), createdByMe(me))), ofKeptClients(me, isOpenDocument)),
  authorFields: ['createdBy', 'closedBy'],
  // Its owner also sees it from another office.
  create: (me, document) =>
    isOfOffice(me, document) && ownersFor(me).includes(document.ownerUid) && document.status === 'draft',
  // The right is judged by the document as it was before. Were orgId, ownerUid or createdBy free
  // to change, a permitted write could push the document into another office or onto another
  // person.
  change: (me, before, _after, write) =>
    mayWorkOnDocument(me, before, write) && !write.changesAny('orgId', 'ownerUid', 'createdBy'),
  // Once sent, a document can no longer be removed, even by its author; it can still be closed
  // through a change of status.
  remove: (me, document, write) => mayWorkOnDocument(me, document, write) && document.status === 'draft',
  fields: {
    ...texts('orgId', 'ownerUid', 'ownerEmail', 'ownerName', 'leadName', 'fileName'),
    ...longTexts('title', 'fileUrl', 'closeNote'),
    ...texts('createdAt', 'createdBy', 'createdByName'),
    chaseAfterDays: number,
    status: oneOf('draft', 'sent', 'signed', 'rejected'),
    ...optional(texts('leadId', 'sentAt', 'closedAt', 'closedBy')),
  },
})

export const knowledgeEntries = rulesFor<KnowledgeEntry>(officeKnowledgeCollection, {
  lifecycle: { ...ofOffice, inHand: 'namesNobody' },
  keys: ['orgId', 'createdBy', 'uses'],
  indexes: [['orgId']],
  // createdByMe is the narrower condition for those who have no office to share entries with.
  read: (me) => inOffice(me, createdByMe(me)),
  authorFields: ['createdBy'],
  create: isOfOffice,
  // Any colleague may improve an entry or raise its `uses`, but its office and author stay as they
  // were.
  change: (me, before, _after, write) =>
    isOfOffice(me, before) && (!!me.office || before.createdBy === me.email) && !write.changesAny('orgId', 'createdBy'),
  // Narrower than change: a colleague may rewrite an entry, yet its removal is left to the author.
  remove: (me, entry) => isOfOffice(me, entry) && entry.createdBy === me.email,
  fields: {
    ...texts('orgId', 'category', 'createdAt', 'updatedAt', 'createdBy'),
    ...longTexts('question', 'answer', 'context'),
    ...texts('createdByName'),
    tags: listOf(text),
    uses: number,
  },
})

/**
 * While the outcome is 'open' the contact goes to the next agent together with the client. Those
 * handled, scheduled or passed keep the name of the adviser they were for.
 */
export const inboundContacts = rulesFor<InboundContact>(officeInboundCollection, {
  lifecycle: {
    ...ofClientInOffice,
    inHand: 'stays',
    handOver: {
      agent: { uid: 'bossUid', email: 'bossEmail', name: 'bossName' },
      open: field('outcome').is('open'),
    },
    inClientExport: false,
    inOfficeExport: false,
  },
  keys: ['orgId', 'createdAt', 'bossUid', 'createdBy', 'outcome', 'leadId'],
  indexes: [['orgId', 'createdAt'], ['leadId']],
  read: (me) => inOffice(me, anyOf(field('bossUid').is(me.uid), createdByMe(me))),
  authorFields: ['createdBy', 'handledBy'],
  create: isOfOffice,
  // As with knowledge entries, any colleague may take up a contact. createdAt is fixed too, since
  // the office's contacts are indexed by it.
  change: (me, before, _after, write) =>
    isOfOffice(me, before) &&
    (!!me.office || before.createdBy === me.email) &&
    !write.changesAny('orgId', 'createdBy', 'createdAt'),
  // Whom she has registered for an adviser may be closed to her from then on, and is still the one who called.
  mayName: (me, lead) => worksOnLead(me, lead) || lead.createdBy === me.email,
  fields: {
    ...texts('orgId', 'bossName', 'fromName', 'fromPhone', 'fromEmail', 'channel', 'leadName'),
    ...longTexts('topic'),
    ...texts('createdAt', 'createdBy', 'createdByName'),
    ...longTexts('outcomeNote'),
    outcome: oneOf('open', 'handled', 'scheduled', 'passed'),
    ...optional(texts('bossUid', 'bossEmail', 'leadId', 'requestId', 'handledBy', 'handledAt', 'meetingId')),
  },
})

const isOpenPoll = field('status').is('open')

/**
 * Belonging to the office is not enough here, unlike with documents: he must own the poll, serve
 * its owner or have created it. For a client kept from another office the poll must also still be
 * open.
 */
function runsPoll(me: Actor, poll: MeetingPoll, { id }: Attempt): boolean {
  const isOfHis = isOfOffice(me, poll) && matches(pollsHeRuns(me), poll, id)
  return isOfHis || matches(ofKeptClients(me, isOpenPoll), poll, id)
}

/**
 * Reading, trimming and changing share this condition, so those who may see the participants'
 * tokens are those who run the poll. A new way to run polls belongs here, or the three would drift
 * apart.
 */
function pollsHeRuns(me: Actor): Condition {
  return anyOf(field('ownerUid').in(ownersFor(me)), createdByMe(me))
}

export const meetingPolls = rulesFor<MeetingPoll>(officePollsCollection, {
  lifecycle: {
    ...ofClientInOffice,
    inHand: 'stays',
    // Else the hour that is chosen would stand in nobody's calendar.
    handOver: {
      agent: { uid: 'ownerUid', email: 'ownerEmail', name: 'ownerName' },
      open: isOpenPoll,
      staysWithSeller: true,
    },
    // Those whom he has invited still answer. One with a client stays where the client does.
    move: goesAlong(
      ({ uid }) => allOf(field('ownerUid').is(uid), isOpenPoll),
      ({ orgId, leadId }: MeetingPoll) => (isRealOfficeId(orgId) && leadId ? null : {}),
    ),
    inClientExport: false,
    inOfficeExport: false,
  },
  keys: ['orgId', 'createdAt', 'ownerUid', 'createdBy', 'status', 'leadId'],
  indexes: [['orgId', 'createdAt'], ['ownerUid'], ['leadId']],
  // For polls of kept clients the owner is also among ownersFor, so pollsHeRuns holds for them and
  // their tokens are not trimmed.
  read: (me) => anyOf(inOffice(me, pollsHeRuns(me)), ofKeptClients(me, isOpenPoll)),
  // Whoever holds a participant's token votes in his name.
  trim: (me) => ({
    rows: not(pollsHeRuns(me)),
    variant: null,
    // Colleagues still see names, addresses and votes. Poll and participants are copied, so the
    // stored record keeps its tokens.
    copy: (poll) => ({ ...poll, participants: poll.participants.map((one) => withoutFields(one, ['token'])) }),
  }),
  authorFields: ['createdBy', 'confirmedBy', 'cancelledBy'],
  // An assistant may open a poll in an adviser's name if she serves him in his calendar, since the
  // chosen hour ends up there.
  create: (me, poll) => isOfOffice(me, poll) && (poll.ownerUid === me.uid || me.serves(poll.ownerUid, 'calendar')),
  // The votes come through the public page.
  change: (me, before, _after, write) =>
    runsPoll(me, before, write) &&
    write.changesOnly(
      'status',
      'chosenOptionId',
      'confirmedAt',
      'confirmedBy',
      'cancelledAt',
      'cancelledBy',
      'invitesSentAt',
    ),
  // Once the invitations are out, their links must still lead somewhere, so from then on a poll
  // can be cancelled but not removed.
  remove: (me, poll, write) => runsPoll(me, poll, write) && !poll.invitesSentAt,
  fields: {
    ...texts('orgId', 'ownerUid', 'ownerEmail', 'ownerName', 'place', 'leadName'),
    // They become those of an appointment.
    ...all(textUpTo(appointmentLimits.text), 'title', 'note'),
    ...texts('createdAt', 'createdBy', 'createdByName'),
    durationMin: number,
    options: listOf(record<MeetingPoll['options'][number]>(texts('id', 'date', 'time'))),
    participants: listOf(
      record<PollParticipant>({
        ...texts('token', 'name', 'email'),
        votes: mapOf(oneOf<PollAnswer>('yes', 'maybe', 'no')),
        ...optional({ respondedAt: text }),
      }),
    ),
    status: oneOf('open', 'confirmed', 'cancelled'),
    ...optional({
      ...texts('leadId', 'chosenOptionId', 'confirmedAt', 'confirmedBy', 'cancelledAt', 'cancelledBy'),
      invitesSentAt: text,
      language: oneOf(...SUPPORTED_LANGUAGES),
    }),
  },
})

export const officeGoals = rulesFor<OfficeGoal>(officeGoalsCollection, {
  lifecycle: { ...ofOffice, inHand: 'stays' },
  keys: ['orgId', 'personEmail', 'createdBy', 'from', 'to'],
  indexes: [['orgId']],
  // In an office everybody sees everybody's goals, not just those set for himself.
  read: (me) => inOffice(me, createdByMe(me)),
  authorFields: ['createdBy'],
  // A goal may be set for oneself, for one's own assistant, or for anybody by whoever manages the
  // office. A super admin has the manager's right just in an office to which he belongs.
  create: (me, goal) =>
    isOfOffice(me, goal) &&
    (goal.personEmail === me.email ||
      me.hasAssistant(goal.personEmail) ||
      me.manages(goal.orgId) ||
      (me.isSuperAdmin && me.belongsTo(goal.orgId))),
  // Whoever a goal is meant for cannot remove it on that ground: if a manager set it, it takes its
  // creator or a manager.
  remove: (me, goal) => isOfOffice(me, goal) && (goal.createdBy === me.email || me.manages(goal.orgId)),
  fields: {
    ...texts('orgId', 'personEmail', 'personName', 'from', 'to', 'createdAt', 'createdBy', 'createdByName'),
    ...longTexts('note'),
    metric: oneOf('calls', 'answered', 'meetings', 'tasks', 'signed'),
    target: number,
    period: oneOf('week', 'month', 'custom'),
    ...optional({ personUid: text }),
    closedAt: typed<null>(anything),
  },
})

/**
 * Absences that are already over do not count towards this number.
 */
const mostAbsencesAhead = 100

/**
 * Asks two things of a new absence: that the substitute, if there is one, is a colleague, and that
 * the person does not pile up too many absences. The first failure ends it before anything is
 * counted.
 */
async function maySayAway(me: Actor, { orgId, substituteUid }: Absence, write: Attempt): Promise<boolean> {
  // The substitute's office is taken from his stored profile, not from what the absence says about
  // him.
  const substitute = substituteUid ? await write.before<UserProfile>(userPath(substituteUid)) : null
  if (substituteUid && !me.belongsTo(substitute?.orgId)) return false
  // Counted by the last day, so an absence from the 3rd to the 12th still counts on the 10th. Only
  // the caller's own absences in this office are looked at.
  const isAhead = allOf(where('orgId', '==', orgId), where('userUid', '==', me.uid), where('to', '>=', warsawToday()))
  return staysFew(write, isAhead, mostAbsencesAhead)
}

/**
 * On a move, absences that are not over yet go along. A founder keeps them whole; anybody else
 * loses kind, note and substitute, and just the days remain.
 */
export const absences = rulesFor<Absence>(absencesCollection, {
  lifecycle: {
    ...ofOffice,
    inHand: 'stays',
    // Why he is away, and who stands in for him, concerned his former colleagues.
    move: goesAlong(
      ({ uid }) => allOf(field('userUid').is(uid), where('to', '>=', warsawToday())),
      (_absence, { isFounder }) =>
        isFounder ? {} : { kind: 'Inne', note: '', substituteUid: null, substituteEmail: null, substituteName: '' },
    ),
  },
  keys: ['orgId', 'userUid', 'userEmail', 'substituteUid', 'to'],
  indexes: [
    ['orgId', 'to'],
    ['substituteUid', 'to'],
  ],
  read: (me) => inOffice(me, field('userUid').is(me.uid)),
  authorFields: ['createdBy'],
  // One can be away only in one's own name, with uid and address both matching. The plain
  // comparisons come first, so maySayAway reads the database just for an absence that has passed
  // them.
  create: (me, absence, write) =>
    isOfOffice(me, absence) &&
    absence.userUid === me.uid &&
    absence.userEmail === me.email &&
    !absence.fromCard &&
    maySayAway(me, absence, write),
  // An absence marked fromCard can be neither made nor removed by its person through these rules.
  remove: (me, absence) => absence.userUid === me.uid && !absence.fromCard,
  fields: {
    ...texts('orgId', 'userUid', 'userEmail', 'userName', 'from', 'to', 'kind', 'substituteName'),
    ...longTexts('note'),
    ...texts('createdAt', 'createdBy'),
    ...optional({ ...texts('substituteUid', 'substituteEmail'), fromCard: flag }),
  },
  longest: 10_000,
})

/**
 * Reading and writing both go through this id, so each office has one board and each person
 * without an office has his own.
 */
const boardIdOf = (me: Actor) => me.office ?? soloBoardId(me.uid)

/** Under the office's id, or `soloBoardId`. */
export const boards = rulesFor<DevBoardDocument>(`D/${devBoardsCollection}`, {
  lifecycle: { ...underOfficeId, inHand: 'stays', account: deleted(({ uid }) => ownId.is(soloBoardId(uid))) },
  // The condition is on the document's id, since a board has no orgId field by which it could be
  // found.
  read: (me) => ownId.is(boardIdOf(me)),
  ...setWhole((me, _board, write) => write.id === boardIdOf(me)),
  fields: {
    epics: listOf(record<DevBoardEpic>({ id: number, ...longTexts('title', 'desc') })),
    tasks: listOf(
      record<DevBoardTask>({
        ...numbers('id', 'epicId'),
        ...texts('owner'),
        ...longTexts('content'),
        status: oneOf('not_started', 'in_progress', 'done'),
        ...optional({
          ...texts('assignedToUid', 'assignedToName'),
          color: oneOf('yellow', 'blue', 'green', 'pink'),
        }),
      }),
      longerLists.boardTasks,
    ),
    staticNotes: listOf(
      record<DevBoardNote>({
        ...texts('id', 'assignee', 'createdBy'),
        ...longTexts('title', 'content'),
        type: oneOf('text', 'list'),
        items: listOf(record<DevBoardNoteItem>({ ...texts('id'), ...longTexts('text'), done: flag })),
        tags: listOf(text),
        createdAt: number,
        ...optional({
          status: oneOf('idea', 'review', 'in_progress', 'done', 'rejected'),
          priority: oneOf('low', 'medium', 'high'),
        }),
      }),
      longerLists.boardNotes,
    ),
    lastChange: number,
    lastUpdateBy: text,
    ...optional({ lastUpdateByUid: text }),
  },
})
