// What was sent with a message is deleted with it, also for whoever kept its address.
import { toLowerTrimmed } from '@/core/contact/emails'
import { messagesCollection, userPath } from '@/core/database/paths'
import type { ChatMessage } from '@/core/records/messages'
import type { UserProfile } from '@/core/records/user'
import type { Follower } from '../database/contract'
import { enqueue } from './frame/enqueue'
import { job } from './frame/job'

interface Deleted {
  key: string
  senderEmail: string
}

const followDeleted: Follower<ChatMessage> = {
  collection: `D/${messagesCollection}`,
  copyFormat: null,
  follow({ before, after }, tx, authorUid) {
    const { attachment, senderEmail = '' } = before ?? {}
    const key = /\/files\/([\w-]{32})\//.exec(attachment?.url ?? '')?.[1]
    if (!after && key) enqueue(tx, 'chatFiles', { key, senderEmail } satisfies Deleted, undefined, authorUid)
  },
}

export default job<Deleted>({
  followers: [followDeleted],
  async work({ documents, files, payload: { key, senderEmail } }) {
    const file = await files.findByKey(key)
    // A message may name any address: only its sender's own chat files go.
    const [, ofFile, ofVoice] =
      /^chat_(?:files\/([^/]+)\/|voice_messages\/voice_\d+_(.+)\.webm$)/.exec(file?.path ?? '') ?? []
    const sender = (ofFile || ofVoice) && (await documents.find<UserProfile>(userPath(ofFile || ofVoice)))
    if (file && sender && toLowerTrimmed(sender.email) === toLowerTrimmed(senderEmail)) await files.delete(file.path)
  },
})
