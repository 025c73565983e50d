// A message from the help desk in somebody's messenger, which also rings his phone.
import { serverTime, type Writer } from '@/core/database/documents'
import { newId } from '@/core/database/ids'
import { dataPath, messagesCollection } from '@/core/database/paths'
import type { ChatMessage } from '@/core/records/messages'
import { supportAddress } from '@/core/settings'

/** A text that names a client needs his id, so that it is erased with him. */
export function tellPerson(
  writer: Writer,
  recipientEmail: string,
  text: string,
  leadId?: string | null,
  { id = newId(), isQuiet = false } = {},
): void {
  const message: Omit<ChatMessage, 'timestamp'> = {
    text,
    ...(leadId && { leadId }),
    ...(isQuiet && { isQuiet }),
    recipientEmail,
    senderEmail: supportAddress,
    senderName: 'KELVO',
    read: false,
  }
  writer.create(dataPath(messagesCollection, id), { ...message, timestamp: serverTime() })
}
