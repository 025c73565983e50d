// Which conversation a message belongs to, who is typing, and what has been read.
import type { Stored } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/emails'
import { dataPath, messagesCollection, typingStatusCollection, typingStatusDocId } from '@/core/paths'
import { companyChannelId, type ChatMessage, officeChannelId, type TypingStatus } from '@/core/records/messages'
import { nowIso } from '@/core/time/today'
import { type Database, setDocument, updateDocument, where } from '@/platform/database'
import { useList } from '@/ui/useLive'

const typingFreshMs = 3000

type Addressed = Pick<ChatMessage, 'senderEmail' | 'recipientEmail'>

function isChannel(conversation: string): boolean {
  return conversation === officeChannelId || conversation === companyChannelId
}

/** The channel, or the other party. Null for a message between two other people. */
export function conversationKey(message: Addressed, myEmail: string): string | null {
  const [me, sender] = [myEmail, message.senderEmail].map(toLowerTrimmed)
  const recipient = toLowerTrimmed(message.recipientEmail) || officeChannelId
  if (isChannel(recipient) || sender === me) return recipient
  return recipient === me ? sender : null
}

/** Channels show nobody typing. A failure is only logged. */
export async function setTypingState(
  db: Database,
  myEmail: string,
  conversation: string,
  isTyping: boolean,
): Promise<void> {
  const [from, to] = [myEmail, conversation].map(toLowerTrimmed)
  if (!from || !to || isChannel(to)) return
  const status: TypingStatus = { from, to, isTyping, updatedAt: nowIso() }
  await setDocument(db, dataPath(typingStatusCollection, typingStatusDocId(from, to)), status).catch((error: unknown) =>
    console.warn('[Messenger] pominięty błąd:', error),
  )
}

export function useTypingStatuses(myEmail: string): readonly TypingStatus[] {
  return useList<TypingStatus>(dataPath(typingStatusCollection), [where('to', '==', toLowerTrimmed(myEmail))]).records
}

/** A page that was closed in mid-sentence never says that it stopped, so an old mark does not count. */
export function isTypingIn(statuses: readonly TypingStatus[], conversation: string, now = Date.now()): boolean {
  const status = statuses.find(({ from }) => from === toLowerTrimmed(conversation))
  return status?.isTyping === true && now - Date.parse(status.updatedAt) < typingFreshMs
}

/** Marks what the other party wrote to me. Each message is tried twice, and none holds up the others. */
export async function markConversationRead(
  db: Database,
  messages: readonly Stored<ChatMessage>[],
  myEmail: string,
  conversation: string,
): Promise<void> {
  const [me, other] = [myEmail, conversation].map(toLowerTrimmed)
  const unread = messages.filter(
    ({ senderEmail, recipientEmail, read }) =>
      !read && toLowerTrimmed(senderEmail) === other && toLowerTrimmed(recipientEmail) === me,
  )
  await Promise.all(
    unread.map(({ id }) => {
      const mark = () => updateDocument(db, dataPath(messagesCollection, id), { read: true })
      return mark()
        .catch(mark)
        .catch((error: unknown) => console.error('Nie udało się oznaczyć wiadomości jako przeczytanej:', id, error))
    }),
  )
}
