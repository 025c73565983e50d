import { makeItemId, randomBase36 } from '@/core/database/ids'
import { dataPath, messagesCollection } from '@/core/database/paths'
import type { ChatMessage } from '@/core/records/messages'
import { db, runBatch, serverTime } from '@/platform/database'

const idTail = 12

/** Its id rises with time, so that messages that wait for a connection stay in the order in which they were written. */
export function storeChatMessage(message: Omit<ChatMessage, 'timestamp'>): Promise<void> {
  const id = makeItemId() + randomBase36(idTail)
  return runBatch(db, (batch) =>
    batch.create(dataPath(messagesCollection, id), { ...message, timestamp: serverTime() }),
  )
}
