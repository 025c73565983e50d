/*
 * Decides who may read and queue mails, and who holds the templates, pictures and settings of the
 * studio. A new mail must pass create, which refuses preset outcomes and oversized templates and
 * then lets passesForSystem and maySend judge its signatures. maySend knows two senders, the
 * adviser himself and an assistant in his name; isApprovedNow ties them together when he approves
 * her request.
 */
import { allOf, anyOf, type Condition, documentId, where } from '@/core/database/documents'
import { mailScenarios, scenarioOf } from '@/core/email/mailScenarios'
import {
  mailQueueCollection,
  reviewLinksCollection,
  secretariatRequestsCollection,
  unsubscribedEmailsCollection,
} from '@/core/database/paths'
import type { EmailTemplate, MailQueueItem } from '@/core/records/messages'
import type { SecretariatRequest } from '@/core/records/secretariat'
import { stays, changed, deleted, deletedWithClient, personal } from '../../lifecycle/lifecycle'
import type { Actor } from '../actor'
import { field, ownId, valuesAskedFor } from '../conditions'
import { areIds, onlyFields } from '../fields'
import { all, either, flag, number, oneOf, optional, record, text, texts, time } from '../fieldTypes'
import { emailTemplateFields } from '../records/emailTemplateFields'
import { ownDocument, ownedBy, readByOwnerOnly, rulesFor, serverOnly, setWhole, type Attempt } from '../rulesFor'

/** Far more than mailboxes show of a mail. Pictures are stored files. */
const longestTemplate = 200_000

/**
 * What became of a mail. Create refuses a mail that brings any of these, so a fresh entry cannot
 * pass as sent, opened or restored.
 */
const outcome = ['sentAt', 'hadNoMailServer', 'wasRestored', 'mayHaveLeft', 'notSentBecause', 'entryBefore', 'opened']

/**
 * When an account goes, mails under its uid are deleted, while those it wrote for somebody else
 * stay with createdBy emptied.
 */
export const mailQueue = rulesFor<MailQueueItem>(mailQueueCollection, {
  lifecycle: {
    ...stays,
    client: deletedWithClient,
    handOver: 'stay',
    inHand: 'stays',
    // What waited then may have gone out since, and must not go again.
    inBackup: (mail) => (mail.status === 'pending' ? { ...mail, status: 'error', wasRestored: true } : mail),
    account: [
      deleted(({ uid }) => field('agentId').is(uid)),
      changed(
        ({ email }) => field('createdBy').is(email),
        () => ({ createdBy: '' }),
      ),
    ],
    inClientExport: { as: 'mails', copy: (mail) => onlyFields(mail, ['to', 'from', 'template', 'status', 'sentAt']) },
  },
  keys: [
    ...['agentId', 'createdBy', 'createdAt', 'status', 'scheduledAt', 'sentAt', 'leadId'],
    // What the studio counts of a campaign.
    ...['template.subjectB', 'subjectVariant', 'wasRestored', 'mayHaveLeft', 'opened'],
  ],
  indexes: [['agentId', 'createdAt'], ['createdBy', 'createdAt'], ['status', 'scheduledAt'], ['leadId']],
  refusesVisits: true,
  read: (me) => anyOf(field('agentId').is(me.uid), field('createdBy').is(me.email)),
  // The length is that of the template as JSON, so an escaped quote or line break counts as two
  // characters. The super admin skips the tests of name and sender, but not the first three.
  create: (me, mail, write) =>
    mail.status === 'pending' &&
    !write.changesAny(...outcome) &&
    JSON.stringify(mail.template ?? '').length <= longestTemplate &&
    (me.isSuperAdmin || (!passesForSystem(mail) && maySend(me, mail, write))),
  fields: {
    ...texts('to', 'from', 'agentId', 'agentName', 'agentEmail', 'recipientName'),
    scenario: oneOf(...(Object.keys(mailScenarios) as MailQueueItem['scenario'][])),
    template: record<EmailTemplate>(emailTemplateFields),
    status: oneOf('pending', 'sent', 'error'),
    ...all(oneOf(true), 'inlineTemplate', 'consentDeclaredByAgent'),
    ...optional({
      ...texts(
        'createdBy',
        'approvedBy',
        'requestId',
        'leadId',
        'projectId',
        'projectName',
        'pollId',
        'page',
        'entryBefore',
      ),
      createdAt: either(text, time),
      subjectVariant: oneOf('A', 'B'),
      notSentBecause: oneOf('accountOff', 'otherAdviser'),
      scheduledAt: time,
      sentAt: either(text, number),
      ...all(flag, 'hadNoMailServer', 'wasRestored', 'mayHaveLeft', 'opened'),
    }),
  },
})

/** The system signs its own mails so: those with codes and links to an account. */
function passesForSystem({ agentName }: MailQueueItem): boolean {
  // Compatibility forms such as full-width letters are folded first, then all but letters and
  // digits goes, then case, so "a-B c" would be compared as "ABC".
  return (
    String(agentName)
      .normalize('NFKC')
      .replace(/[^\p{L}\p{N}]/gu, '')
      .toUpperCase() === 'KELVO'
  )
}

/** In the very batch that approves the assistant's request, also when she no longer serves him. */
async function isApprovedNow(me: Actor, { requestId, createdBy }: MailQueueItem, write: Attempt): Promise<boolean> {
  // requestId is optional and becomes part of a path below, so it is checked before anything is
  // read.
  if (!areIds(requestId)) return false
  const path = [secretariatRequestsCollection, requestId!]
  // The same request before and after the batch. One that was approved earlier reads 'approved' in
  // both and is refused.
  const [before, after] = [await write.before<SecretariatRequest>(path), await write.after<SecretariatRequest>(path)]
  const isHers = after?.bossUid === me.uid && after.assistantEmail === createdBy
  return isHers && before?.status === 'open' && after.status === 'approved'
}

function maySend(me: Actor, mail: MailQueueItem, write: Attempt): boolean | Promise<boolean> {
  const { agentId, agentEmail, from, createdBy, approvedBy } = mail
  // An approver is named exactly when the scenario is 'SECRETARIAT_APPROVED'; one without the
  // other is refused, whoever sends.
  if (from !== agentEmail || !!approvedBy !== (mail.scenario === 'SECRETARIAT_APPROVED')) return false
  // His own mail. With an approver, the caller is that approver and createdBy still names the
  // assistant, whom isApprovedNow compares with the request.
  if (agentId === me.uid && from === me.email) {
    if (!approvedBy) return !createdBy || write.isAuthor(createdBy)
    return write.isAuthor(approvedBy) && isApprovedNow(me, mail, write)
  }
  // A mail for somebody else needs a scenario with a scope. Without one the list of advisers is
  // empty and the mail is refused.
  const scope = scenarioOf(mail)?.scope
  const advisers = scope ? me.advisersServed(scope) : []
  // Uid and address must belong to the same adviser; one man's uid with another's address matches
  // nobody.
  const isForAdviser = advisers.some(({ bossUid, bossEmail }) => bossUid === agentId && bossEmail === from)
  return isForAdviser && write.isAuthor(createdBy) && !approvedBy
}

export const studioSettings = rulesFor('mail_agent_settings', { ...ownDocument, fields: readByOwnerOnly })

const isOwnTemplate = (me: Actor, _template: unknown, write: Attempt) => write.id.startsWith(`${me.uid}_`)

/**
 * A prefix search written as a range. For the uid "u1" it takes in "u1_X" but not "u10_X", because
 * "0" sorts before "_".
 */
function isTemplateOf({ uid }: { uid: string }): Condition {
  // "`" is the character after "_".
  return allOf(where(documentId, '>=', `${uid}_`), where(documentId, '<', `${uid}\``))
}

/** Under `<uid>_<scenario>`. */
export const workingTemplates = rulesFor('mail_templates_agents', {
  lifecycle: { ...personal(isTemplateOf), inHand: 'namesNobody' },
  ...setWhole(isOwnTemplate),
  read: isTemplateOf,
  remove: isOwnTemplate,
  fields: readByOwnerOnly,
})

export const savedTemplates = rulesFor('mail_saved_templates', {
  ...ownedBy('ownerId', 'uid'),
  fields: readByOwnerOnly,
})

export const studioImages = rulesFor('mail_assets_agents', { ...ownedBy('ownerId', 'uid'), fields: readByOwnerOnly })

/** Anybody may ask about an address that he knows; nobody gets the list. */
export const unsubscribedEmails = rulesFor(unsubscribedEmailsCollection, {
  // Whoever wants no mails must not get them again because he was forgotten.
  lifecycle: { ...stays, inHand: 'namesNobody' },
  // The condition is built from the addresses that the query itself names, so the caller gets no
  // row for which he did not ask.
  readOnce: (_me, asked) => ownId.in(valuesAskedFor(asked, documentId)),
})

/** Under the code of a review request's short link: where it leads, and for which client. */
export const reviewLinks = serverOnly(reviewLinksCollection, {
  lifecycle: {
    ...personal(({ uid }) => field('agentUid').is(uid)),
    client: { rows: ({ id }) => field('leadId').is(id) },
    handOver: 'stay',
    inHand: 'namesNobody',
  },
  keys: ['leadId', 'agentUid'],
  indexes: [['leadId'], ['agentUid']],
})
