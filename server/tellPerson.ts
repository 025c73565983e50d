// A message from the help desk in somebody's messenger, which also rings his phone.
import { serverTime, type Writer } from '@/core/database/documents'
import { newId } from '@/core/ids'
import { dataPath, messagesCollection } from '@/core/paths'
import type { ChatMessage } from '@/core/records/messages'
import { supportAddress } from '@/core/settings'

export function tellPerson(writer: Writer, recipientEmail: string, text: string): void {
  const message: Omit<ChatMessage, 'timestamp'> = {
    text,
    recipientEmail,
    senderEmail: supportAddress,
    senderName: 'KELVO',
    read: false,
  }
  writer.create(dataPath(messagesCollection, newId()), { ...message, timestamp: serverTime() })
}
