// What belongs to the person and not to his office. Records found by his address must go, or whoever registers that
// address next would get them.
import {
  allOf,
  anyOf,
  arrayRemove,
  type Changes,
  type Condition,
  documentId,
  type Path,
  where,
} from '@/core/database/documents'
import { endedLoan } from '@/core/leads/leadLoans'
import * as paths from '@/core/paths'
import type { Delegation } from '@/core/records/secretariat'
import type { UserProfile } from '@/core/records/user'
import type { Caller } from '../../../access/caller'
import type { Documents } from '../../../database/contract'
import type { FileStore } from '../../../files/store'
import type { Services } from '../../../services'
import { deleteMatching } from '../erasing/deleteMatching'

const { dataPath } = paths

/**
 * Names of collections under the person's own `users` document. They are emptied whole, with no
 * condition on the records.
 */
const privateCollections = ['trenerSessions', 'suflerLive', 'diagramSaves', 'drawioSaves']

/**
 * Paths that can be built from the uid or the address alone, so these documents are deleted
 * without a search.
 */
function privateDocuments({ uid, email }: Caller): Path[] {
  return [
    [paths.privateUsersCollection, uid],
    [paths.supportAccessCollection, uid],
    ['mail_agent_settings', uid],
    dataPath(paths.guideProgressCollection, uid),
    dataPath(paths.testerFeedbackCollection, uid),
    dataPath('dev_boards', `solo_${uid}`),
    paths.presencePath(email),
  ]
}

/** A record is his when one of these fields has that value. */
function privateRecords({ uid, email }: Caller): [collection: Path, fields: Record<string, string>][] {
  return [
    [dataPath(paths.personalNotesCollection), { user: email }],
    [dataPath(paths.globalCalendarCollection), { user: email }],
    [dataPath(paths.voiceTasksCollection), { assignedTo: email }],
    [dataPath(paths.messagesCollection), { senderEmail: email, recipientEmail: email }],
    [dataPath(paths.typingStatusCollection), { from: email, to: email }],
    [dataPath(paths.invitationsCollection), { senderUid: uid, recipientEmail: email }],
    [[paths.mailQueueCollection], { agentId: uid }],
    [['mail_saved_templates'], { ownerId: uid }],
    [['mail_assets_agents'], { ownerId: uid }],
  ]
}

/** Other people's records that are open to him by his address. They stay, without it. */
function sharedRecords({ email }: Caller): [collection: Path, namesHim: Condition, changes: Changes][] {
  return [
    [[paths.leadsCollection], where('supporterEmail', '==', email), endedLoan],
    [[paths.mailQueueCollection], where('createdBy', '==', email), { createdBy: '' }],
    [
      dataPath(paths.globalCalendarCollection),
      where('participants', 'array-contains', email),
      { participants: arrayRemove(email) },
    ],
  ]
}

/**
 * The steps run one after another, and the first that throws stops the rest. The mail queue is in
 * both lists, so the order counts: messages with his `agentId` are deleted first, and those he
 * merely created for another agent then stay with an empty `createdBy`.
 */
export async function erasePrivateData({ documents, files }: Services, caller: Caller): Promise<void> {
  const { uid } = caller
  for (const [collection, fields] of privateRecords(caller)) {
    const conditions = Object.entries(fields).map(([field, value]) => where(field, '==', value))
    // Several fields mean "either": a message goes when he sent it or received it, so it is gone
    // for the other person too.
    await deleteMatching(documents, collection, anyOf(...conditions))
  }
  for (const [collection, namesHim, changes] of sharedRecords(caller)) {
    for (const { id } of await documents.list(collection, [namesHim]))
      await documents.update([...collection, id], changes)
  }
  for (const name of privateCollections) await deleteMatching(documents, ['users', uid, name], true)
  // These templates are found by their document id, which starts with the uid of their owner.
  await deleteMatching(documents, ['mail_templates_agents'], idBeginsWith(`${uid}_`))
  await documents.batch((batch) => privateDocuments(caller).forEach((path) => batch.delete(path)))
  await endDelegations(documents, uid)
  await leaveContacts(documents, caller)
  await eraseFiles(files, uid)
}

function idBeginsWith(prefix: string): Condition {
  return allOf(where(documentId, '>=', prefix), where(documentId, '<', `${prefix}\uffff`))
}

/**
 * Covers both sides, whether he was the boss or the assistant. Each delegation has a mirror
 * document whose id is made from the boss's address and the assistant's uid, so the mirror can be
 * found only through the delegation's own fields.
 */
function endDelegations(documents: Documents, uid: string): Promise<void> {
  const his = anyOf(where('bossUid', '==', uid), where('assistantUid', '==', uid))
  return deleteMatching<Delegation>(documents, [paths.delegationsCollection], his, ({ bossEmail, assistantUid }) =>
    documents.delete([paths.delegationMirrorsCollection, paths.delegationMirrorDocId(bossEmail ?? '', assistantUid)]),
  )
}

/**
 * Walks his own contact list and takes him out of the list of each person on it. The other profile
 * is read first because `arrayRemove` is given the entries as they are stored there, not just his
 * uid. Where the profile is missing or does not list him, nothing is written.
 */
async function leaveContacts(documents: Documents, { uid, profile }: Caller): Promise<void> {
  for (const contact of profile?.externalContacts ?? []) {
    const other = await documents.find<UserProfile>(paths.userPath(contact.uid))
    const entries = other?.externalContacts?.filter((entry) => entry.uid === uid) ?? []
    if (entries.length > 0)
      await documents.update(paths.userPath(contact.uid), { externalContacts: arrayRemove(...entries) })
  }
}

/**
 * The closing `_` or `/` is part of each prefix: without it, uid `ab` would also match the files
 * of `abc`. Voice messages are not looked up by uid in their path, so the whole folder is listed
 * and the uploader of each file decides.
 */
async function eraseFiles(files: FileStore, uid: string): Promise<void> {
  for (const prefix of [`avatars/${uid}_`, `chat_files/${uid}/`, `mail_assets_agents/${uid}/`])
    await files.deleteAll(prefix)
  const voiceMessages = await files.list('chat_voice_messages/')
  for (const { path } of voiceMessages.filter(({ uploaderUid }) => uploaderUid === uid)) await files.delete(path)
}
