// Which conversation a message belongs to, who is typing, and what has been read.
import type { Stored, Writer } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { dataPath, messagesCollection, typingStatusCollection, typingStatusDocId } from '@/core/database/paths'
import { companyChannelId, type ChatMessage, officeChannelId, type TypingStatus } from '@/core/records/messages'
import { nowIso } from '@/core/time/today'
import { odczytajCzasMs } from '@/core/time/readTimes'
import { type Database, runBatch, setDocument, updateDocument, where } from '@/platform/database'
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

/** For sorting: what the server has not confirmed yet is the newest. */
export function sentAt({ timestamp }: Pick<ChatMessage, 'timestamp'>): number {
  return odczytajCzasMs(timestamp) ?? Number.MAX_SAFE_INTEGER
}

export type Conversations = ReadonlyMap<string, readonly Stored<ChatMessage>[]>

/** Each in the order of the given messages. */
export function conversationsOf(messages: readonly Stored<ChatMessage>[], myEmail: string): Conversations {
  const conversations = new Map<string, Stored<ChatMessage>[]>()
  for (const message of messages) {
    const key = conversationKey(message, myEmail)
    if (!key) continue
    const known = conversations.get(key)
    if (known) known.push(message)
    else conversations.set(key, [message])
  }
  return conversations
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
  return useList<TypingStatus>(myEmail ? dataPath(typingStatusCollection) : null, [
    where('to', '==', toLowerTrimmed(myEmail)),
  ]).records
}

/** A page that was closed in mid-sentence never says that it stopped, so an old mark does not count. */
export function isTypingIn(statuses: readonly TypingStatus[], conversation: string, now = Date.now()): boolean {
  const status = statuses.find(({ from }) => from === toLowerTrimmed(conversation))
  return status?.isTyping === true && now - Date.parse(status.updatedAt) < typingFreshMs
}

/** A batch takes only so many writes. */
const sliceSize = 500

export async function writeInSlices<Item>(
  db: Database,
  items: readonly Item[],
  write: (batch: Writer, item: Item) => void,
): Promise<void> {
  for (let start = 0; start < items.length; start += sliceSize) {
    await runBatch(db, (batch) => items.slice(start, start + sliceSize).forEach((item) => write(batch, item)))
  }
}

export function unreadFrom(
  messages: readonly Stored<ChatMessage>[],
  myEmail: string,
  conversation: string,
): Stored<ChatMessage>[] {
  const [me, other] = [myEmail, conversation].map(toLowerTrimmed)
  return messages.filter(
    ({ senderEmail, recipientEmail, read }) =>
      !read && toLowerTrimmed(senderEmail) === other && toLowerTrimmed(recipientEmail) === me,
  )
}

/** All at once; when that fails, for one of them may just have been deleted, each by itself. */
export async function markRead(db: Database, messages: readonly Stored<ChatMessage>[]): Promise<void> {
  const pathOf = ({ id }: Stored<ChatMessage>) => dataPath(messagesCollection, id)
  await writeInSlices(db, messages, (batch, message) => batch.update(pathOf(message), { read: true })).catch(() =>
    Promise.all(
      messages.map((message) =>
        updateDocument(db, pathOf(message), { read: true }).catch((error: unknown) =>
          console.error('Nie udało się oznaczyć wiadomości jako przeczytanej:', message.id, error),
        ),
      ),
    ),
  )
}
