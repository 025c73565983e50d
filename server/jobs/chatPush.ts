// Tells a person's phone of a private message. Channels stay quiet.
import { dataPath, delegationsCollection, messagesCollection, userPath } from '@/core/database/paths'
import { isDelegationActive } from '@/core/people/delegationRules'
import { senderName } from '@/core/people/people'
import { isRealOfficeId, officeIdOf } from '@/core/people/roles'
import type { ChatMessage } from '@/core/records/messages'
import type { Delegation } from '@/core/records/secretariat'
import type { UserProfile } from '@/core/records/user'
import type { Stored } from '@/core/database/documents'
import { supportAddress } from '@/core/settings'
import type { Translate } from '@/core/texts/text'
import { minutaMs, msPerDay } from '@/core/time/days'
import type { Follower } from '../database/contract'
import { pushOnceIn } from '../pushTo'
import { sayTo } from '../say'
import type { Services } from '../services'
import { enqueue } from './frame/enqueue'
import { job } from './frame/job'

const longestBody = 120

const followMessages: Follower<ChatMessage> = {
  collection: `D/${messagesCollection}`,
  copyFormat: null,
  tellsPeople: true,
  follow({ id, before, after }, tx, authorUid) {
    const recipient = after?.recipientEmail ?? ''
    const isPrivate = recipient.includes('@') && recipient !== supportAddress && recipient !== after?.senderEmail
    if (!before && isPrivate && !after?.read && !after?.isQuiet)
      enqueue(tx, 'chatPush', { messageId: id }, undefined, authorUid)
  },
}

function bodyOf({ text, attachment }: ChatMessage, t: Translate): string {
  if (text) return text.length > longestBody ? `${text.slice(0, longestBody)}...` : text
  return t(attachment?.isVoiceMessage ? 'server.push.chatVoice' : 'server.push.chatFile')
}

/** Of one office or structure, in his contacts, or one working for the other. */
async function knows(
  { documents, now }: Services & { now: Date },
  person: Stored<UserProfile>,
  sender: Stored<UserProfile>,
): Promise<boolean> {
  const office = officeIdOf(person)
  if (isRealOfficeId(office) && office === officeIdOf(sender)) return true
  if (person.strukturaId && person.strukturaId === sender.strukturaId) return true
  if (person.contactUids?.includes(sender.id)) return true
  const pairs = [`${person.id}_${sender.id}`, `${sender.id}_${person.id}`]
  const grants = await Promise.all(pairs.map((id) => documents.find<Delegation>([delegationsCollection, id])))
  return grants.some((grant) => grant && isDelegationActive(grant, now))
}

export default job<{ messageId: string }>({
  followers: [followMessages],
  tellsPeople: true,
  async work(services) {
    const { accounts, documents, payload } = services
    const message = await documents.find<ChatMessage>(dataPath(messagesCollection, payload.messageId))
    // It may have been read meanwhile on another device.
    if (!message?.recipientEmail || message.read) return
    const profileOf = async (email: string) => {
      const login = await accounts.findByEmail(email)
      return login && documents.find<UserProfile>(userPath(login.uid))
    }
    const recipient = await profileOf(message.recipientEmail)
    const sender = await profileOf(message.senderEmail)
    if (!recipient) return

    // However much he writes, he is heard only so often; the messages are there all the same.
    const windowMs = !sender || (await knows(services, recipient, sender)) ? minutaMs : msPerDay
    const key = ['chat-push', message.senderEmail, recipient.id]
    const t = sayTo(recipient)
    const author = message.senderEmail === supportAddress ? { name: message.senderName } : sender
    const push = {
      type: 'CHAT_MESSAGE',
      title: t('server.push.chatMessage', { name: senderName(author) || message.senderEmail }),
      body: bodyOf(message, t),
      data: { senderEmail: message.senderEmail },
      sound: true,
    }
    await pushOnceIn(windowMs, key, services, recipient, push, sender?.id)
  },
})
