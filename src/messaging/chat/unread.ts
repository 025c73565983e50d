// What of the chat is unread. Private messages carry a mark each; a channel has one marker for each reader.
import type { Stored } from '@/core/database/documents'
import { contactAliasKey, toLowerTrimmed } from '@/core/contact/emails'
import { firstNameOrUser } from '@/core/people/people'
import { type ChatMessage, companyChannelId, officeChannelId } from '@/core/records/messages'
import { translate } from '@/core/texts/text'
import { msPerDay } from '@/core/time/days'
import { odczytajCzasMs } from '@/core/time/readTimes'
import { nowIso } from '@/core/time/today'

export type Channel = typeof officeChannelId | typeof companyChannelId
type Message = Stored<ChatMessage>
type Markers = Readonly<Record<string, string>> | undefined

const readMarkerLookbackMs = 3 * msPerDay
const longestUnreadMs = 30 * msPerDay

export function chatChannelOf({ recipientEmail }: Pick<ChatMessage, 'recipientEmail'>): Channel | null {
  const recipient = toLowerTrimmed(recipientEmail) || officeChannelId
  return recipient === officeChannelId || recipient === companyChannelId ? recipient : null
}

function messageTimeMs({ timestamp }: Pick<ChatMessage, 'timestamp'>, fallback: number): number {
  return odczytajCzasMs(timestamp) ?? fallback
}

/** Nothing that is older than 30 days or than the account itself counts as unread. */
export function earliestUnread(accountCreatedAt: string | undefined, now = Date.now()): number {
  return Math.max(now - longestUnreadMs, odczytajCzasMs(accountCreatedAt) ?? 0)
}

/** The new marker of a channel that is read to its end, also when the server's clock is ahead. */
export function channelReadMarker(messages: readonly Message[], channel: Channel, now = Date.now()): string {
  const times = messages.filter((message) => chatChannelOf(message) === channel).map((one) => messageTimeMs(one, now))
  return nowIso(times.reduce((latest, time) => Math.max(latest, time), now))
}

export interface Reader {
  me: string
  znaczniki: Markers
  najwczesniej?: number
}

/** Oldest first, as the given messages are. */
export function unreadChannelMessages(
  messages: readonly Message[],
  { me, znaczniki, najwczesniej = 0 }: Reader,
  teraz = Date.now(),
): Record<Channel, Message[]> {
  const readUpTo = (channel: Channel) =>
    Math.max(odczytajCzasMs(znaczniki?.[channel]) ?? teraz - readMarkerLookbackMs, najwczesniej)
  const limits = { all: readUpTo('all'), firma: readUpTo('firma') }
  const unread: Record<Channel, Message[]> = { all: [], firma: [] }
  for (const message of messages) {
    const channel = chatChannelOf(message)
    if (!channel || toLowerTrimmed(message.senderEmail) === me) continue
    if (messageTimeMs(message, teraz) > limits[channel]) unread[channel].push(message)
  }
  return unread
}

export interface ChatStats {
  count: number
  /** Who wrote last. */
  label: string
  /** The conversation to open. */
  targetId: string
}

/** For the button of the closed messenger. The office's chat is not counted. */
export function chatStats(
  messages: readonly Message[],
  announcements: readonly Message[],
  { me, najwczesniej = 0 }: Reader,
  aliases: Readonly<Record<string, string>> = {},
  now = Date.now(),
): ChatStats {
  const direct = messages.filter(
    (message) =>
      !message.read &&
      toLowerTrimmed(message.recipientEmail) === me &&
      toLowerTrimmed(message.senderEmail) !== me &&
      messageTimeMs(message, now) >= najwczesniej,
  )
  const count = direct.length + announcements.length
  const [newest, announcement] = [direct.at(-1), announcements.at(-1)]
  if (announcement && (!newest || messageTimeMs(announcement, now) >= messageTimeMs(newest, now))) {
    const kto = firstNameOrUser(announcement.senderName)
    return { count, label: translate('czatOrganizacji.ogloszenieOd', { kto }), targetId: companyChannelId }
  }
  if (!newest) return { count, label: '', targetId: '' }
  const kto = aliases[contactAliasKey(newest.senderEmail)] || firstNameOrUser(newest.senderName)
  return { count, label: translate('sek.App.odKogo', { kto }), targetId: toLowerTrimmed(newest.senderEmail) }
}
