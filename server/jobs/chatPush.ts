// Tells a person's phone of a private message. Channels stay quiet.
import { dataPath, messagesCollection, userPath } from '@/core/paths'
import type { ChatMessage } from '@/core/records/messages'
import type { UserProfile } from '@/core/records/user'
import { supportAddress } from '@/core/settings'
import { translate } from '@/core/text'
import type { Follower } from '../database/contract'
import { pushTo } from '../pushTo'
import { enqueue } from './frame/enqueue'
import { job } from './frame/job'

const longestBody = 120

const followMessages: Follower<ChatMessage> = {
  collection: `D/${messagesCollection}`,
  copyFormat: null,
  tellsPeople: true,
  follow({ id, before, after }, tx) {
    const recipient = after?.recipientEmail ?? ''
    const isPrivate = recipient.includes('@') && recipient !== supportAddress && recipient !== after?.senderEmail
    if (!before && isPrivate && !after?.read) enqueue(tx, 'chatPush', { messageId: id })
  },
}

function bodyOf({ text, attachment }: ChatMessage): string {
  if (text) return text.length > longestBody ? `${text.slice(0, longestBody)}...` : text
  return translate(attachment?.isVoiceMessage ? 'server.push.chatVoice' : 'server.push.chatFile')
}

export default job<{ messageId: string }>({
  followers: [followMessages],
  async work(services) {
    const { accounts, documents, payload } = services
    const message = await documents.find<ChatMessage>(dataPath(messagesCollection, payload.messageId))
    // It may have been read meanwhile on another device.
    if (!message?.recipientEmail || message.read) return
    const login = await accounts.findByEmail(message.recipientEmail)
    if (!login) return
    await pushTo(services, await documents.find<UserProfile>(userPath(login.uid)), {
      type: 'CHAT_MESSAGE',
      title: translate('server.push.chatMessage', { name: message.senderName || message.senderEmail }),
      body: bodyOf(message),
      data: { senderEmail: message.senderEmail },
      sound: true,
    })
  },
})
