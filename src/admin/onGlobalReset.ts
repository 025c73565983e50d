import { dataPath, messagesCollection } from '@/core/database/paths'
import type { ChatMessage } from '@/core/records/messages'
import { db, readList, runBatch, where } from '@/platform/database'

const messagesInBatch = 400

/** Marks all of an office's chat as read. Gives the number of messages. */
export async function onGlobalReset(orgId: string): Promise<number> {
  const messages = await readList<ChatMessage>(db, dataPath(messagesCollection), [where('orgId', '==', orgId)])
  const unread = messages.filter(({ read }) => read !== true)
  for (let start = 0; start < unread.length; start += messagesInBatch) {
    await runBatch(db, (batch) => {
      for (const { id } of unread.slice(start, start + messagesInBatch)) {
        batch.update(dataPath(messagesCollection, id), { read: true })
      }
    })
  }
  return unread.length
}
