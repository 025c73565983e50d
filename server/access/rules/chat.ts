import { allOf, anyOf, DatabaseError, limitTo, ServerTime, where } from '@/core/database/documents'
import {
  dataPath,
  messagesCollection,
  presenceCollection,
  typingStatusCollection,
  typingStatusDocId,
  usersCollection,
} from '@/core/database/paths'
import {
  type ChatAttachment,
  type ChatMessage,
  companyChannelId,
  officeChannelId,
  type PresenceRecord,
  type ReplyReference,
  type TypingStatus,
} from '@/core/records/messages'
import { supportAddress } from '@/core/settings'
import { longestChatMessage } from '@/core/limits/textLimits'
import { deleted, ofClientInOffice, personal } from '../../lifecycle/lifecycle'
import type { Actor } from '../actor'
import { field, ownId } from '../conditions'
import { areIds } from '../fields'
import { flag, flags, listOf, number, optional, record, text, texts, textUpTo, time } from '../fieldTypes'
import { worksWith } from '../people'
import { type Attempt, rulesFor, setWhole } from '../rulesFor'

const replyTo = record<ReplyReference>({ ...texts('id', 'senderName'), text: textUpTo(longestChatMessage) })

const attachment = record<ChatAttachment>({
  ...texts('url', 'name', 'type'),
  size: number,
  ...optional({ expiresAt: text, isVoiceMessage: flag, replyTo }),
})

/**
 * A client's address, or that of somebody who has left for good, would take a message that nobody ever reads. The answer
 * tells who has an account, so to strangers it is given no more often than to a search.
 */
async function hasReader(me: Actor, email: string, write: Attempt): Promise<boolean> {
  if (email === supportAddress) return true
  const isKnown = me.isSuperAdmin || (await haveWritten(me, email, write)) || (await worksWith(me, [email], write))
  if (!isKnown && !(await write.countSearch())) throw new DatabaseError('resource-exhausted')
  const accounts = await write.list(dataPath(usersCollection), [where('email', '==', email), limitTo(1)])
  return accounts.length > 0
}

async function haveWritten(me: Actor, email: string, write: Attempt): Promise<boolean> {
  const between = (sender: string, recipient: string) =>
    allOf(where('senderEmail', '==', sender), where('recipientEmail', '==', recipient))
  const isTheirs = anyOf(between(me.email, email), between(email, me.email))
  return (await write.list(dataPath(messagesCollection), [isTheirs, limitTo(1)])).length > 0
}

export const messages = rulesFor<ChatMessage>(`D/${messagesCollection}`, {
  lifecycle: {
    ...ofClientInOffice,
    inHand: 'stays',
    handOver: 'stay',
    account: deleted(({ email }) => anyOf(field('senderEmail').is(email), field('recipientEmail').is(email))),
    inClientExport: false,
    inOfficeExport: false,
  },
  keys: ['recipientEmail', 'senderEmail', 'orgId', 'strukturaId', 'biuraStruktury', 'timestamp', 'read', 'leadId'],
  indexes: [['recipientEmail', 'orgId'], ['recipientEmail', 'strukturaId'], ['senderEmail'], ['leadId']],
  listIndexes: ['biuraStruktury'],
  read: (me) =>
    anyOf(
      field('recipientEmail').is(me.email),
      field('senderEmail').is(me.email),
      allOf(field('recipientEmail').is(officeChannelId), field('orgId').is(me.office)),
      allOf(
        field('recipientEmail').is(companyChannelId),
        anyOf(field('strukturaId').is(me.profile?.strukturaId), field('biuraStruktury').contains(me.office)),
      ),
    ),
  refusesVisits: true,
  async create(me, { senderEmail, recipientEmail, orgId }, write) {
    if (!areIds(recipientEmail) || recipientEmail === companyChannelId) return false
    if (recipientEmail === officeChannelId && !me.belongsTo(orgId)) return false
    // The page stores the help desk's automatic answer itself, so it may speak in that name to its own user.
    if (senderEmail === supportAddress && recipientEmail === me.email) return true
    if (senderEmail !== me.email) return false
    return !recipientEmail?.includes('@') || hasReader(me, recipientEmail, write)
  },
  // A super administrator may mark an office's chat as read.
  change: (me, message, _after, write) =>
    (message.recipientEmail === me.email || me.isSuperAdmin) && write.changesOnly('read'),
  remove: (me, message) => message.senderEmail === me.email || message.recipientEmail === me.email,
  // A channel is read up to its newest message: dated ahead, one would hide from everybody all that follow.
  complete: (_me, message, { stored, now }) => (stored ? message : { ...message, timestamp: new ServerTime(now) }),
  fields: {
    text: textUpTo(longestChatMessage),
    ...texts('senderEmail', 'senderName'),
    read: flag,
    ...optional({
      ...texts('recipientEmail', 'orgId', 'type', 'leadId', 'guestId', 'strukturaId'),
      ...flags('isFromWeb', 'isBot', 'isQuiet'),
      timestamp: time,
      attachment,
      replyTo,
      biuraStruktury: listOf(text),
    }),
  },
})

export const typingStatus = rulesFor<TypingStatus>(`D/${typingStatusCollection}`, {
  lifecycle: {
    ...personal(({ email }) => anyOf(field('from').is(email), field('to').is(email))),
    inHand: 'namesNobody',
    inBackup: false,
  },
  ...setWhole<TypingStatus>(
    (me, { from, to }, write) => from === me.email && areIds(to) && write.id === typingStatusDocId(from, to),
  ),
  keys: ['from', 'to', 'updatedAt'],
  indexes: [['to']],
  read: (me) => anyOf(field('to').is(me.email), field('from').is(me.email)),
  fields: { ...texts('from', 'to', 'updatedAt'), isTyping: flag },
})

export const presence = rulesFor<PresenceRecord>(`D/${presenceCollection}`, {
  lifecycle: { ...personal(({ email }) => ownId.is(email)), inHand: 'namesNobody', inBackup: false },
  ...setWhole<PresenceRecord>(
    (me, { email, orgId }, write) => write.id === me.email && email === me.email && (orgId ?? me.orgId) === me.orgId,
  ),
  keys: ['orgId', 'lastActive'],
  indexes: [['orgId', 'lastActive']],
  read: (me) => anyOf(ownId.is(me.email), field('orgId').is(me.office)),
  fields: { ...texts('email', 'lastActive', 'name'), ...optional(texts('orgId', 'avatarUrl')) },
})
