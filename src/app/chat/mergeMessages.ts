import type { Stored } from '@/core/database/documents'
import type { ChatMessage } from '@/core/records/messages'
import { sentAt } from '@/messaging/chatData'

type Message = Stored<ChatMessage>

/** Each message once, oldest first. What the server has not confirmed yet comes last, in the order of writing. */
export function mergeMessages(lists: readonly (readonly Message[])[]): Message[] {
  const byId = new Map<string, Message>()
  for (const list of lists) {
    for (const message of list) if (message.senderEmail && message.recipientEmail) byId.set(message.id, message)
  }
  const timed = [...byId.values()].map((message) => ({ message, time: sentAt(message) }))
  return timed.sort((a, b) => a.time - b.time || (a.message.id < b.message.id ? -1 : 1)).map(({ message }) => message)
}
