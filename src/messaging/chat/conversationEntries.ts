// The rows of the conversation list.
import type { Stored } from '@/core/database/documents'
import { contactAliasKey, toLowerTrimmed } from '@/core/contact/emails'
import { namesAmong, peopleToChoose } from '@/core/people/people'
import { type ChatMessage, companyChannelId, type KsiazkaAdresowa, officeChannelId } from '@/core/records/messages'
import type { ContactAccessLevel } from '@/core/records/user'
import { supportAddress } from '@/core/settings'
import { translate } from '@/core/texts/text'
import { type Conversations, sentAt, unreadFrom } from '../chatData'
import type { Channel } from './unread'

/** A colleague, a partner from another office, or the help desk. */
export interface ChatContact {
  uid: string
  email: string
  name: string
  role: string
  isExternal: boolean
  /** What was written with him stays. */
  isBlocked?: boolean
  accessLevel?: ContactAccessLevel
  avatarUrl: string | null
  isOnline: boolean
}

export interface ConversationEntry {
  /** The conversation's key: a channel, or the other party in lower case. */
  id: string
  name: string
  type: 'global' | 'firma' | 'private' | 'external' | 'guest'
  unreadCount: number
  isOnline: boolean
  lastMsg: Stored<ChatMessage> | null
  avatarUrl: string | null
  /** False for somebody from outside the office and its structure. */
  isInternal: boolean
  pinned: boolean
}

export interface ListSources {
  me: string
  conversations: Conversations
  contacts: readonly ChatContact[]
  aliases: Readonly<Record<string, string>> | undefined
  book: KsiazkaAdresowa | null
  hidden: readonly string[]
  forcedUnread: readonly string[]
  pinned: readonly string[]
  channelCounts: Record<Channel, number>
  isContactOnline: (email: string) => boolean
}

export const systemNoticeStart = 'SYSTEM: '

export function isChannel(id: string): boolean {
  return id === officeChannelId || id === companyChannelId
}

/** Neither can be selected, deleted or hidden. */
export function isFixedConversation(id: string): boolean {
  return isChannel(id) || id === supportAddress
}

export function buildConversationList(sources: ListSources): ConversationEntry[] {
  const { me, conversations, contacts, book, hidden, channelCounts } = sources
  const entries: ConversationEntry[] = [channelEntry(officeChannelId, channelCounts.all)]
  if (book?.tryb === 'struktura' || conversations.has(companyChannelId)) {
    entries.push(channelEntry(companyChannelId, channelCounts.firma))
  }

  const people = new Map(contacts.map((contact) => [toLowerTrimmed(contact.email), contact]))
  const nameOf = namesAmong([...people.values()])
  const correspondents = [...conversations.keys()].filter((id) => !isChannel(id))
  const reachable = peopleToChoose(contacts).map(({ email }) => toLowerTrimmed(email))
  for (const id of new Set([...reachable, ...correspondents])) {
    // All that was written was deleted, so whatever stands there now is newer.
    const isHidden = hidden.includes(id) && !conversations.has(id)
    if (id && id !== me && !isHidden) entries.push(personEntry(id, people.get(id), nameOf, sources))
  }

  const marked = entries.map((entry) =>
    sources.forcedUnread.includes(entry.id) ? { ...entry, unreadCount: Math.max(1, entry.unreadCount) } : entry,
  )
  return marked.toSorted(
    (a, b) =>
      Number(b.id === supportAddress) - Number(a.id === supportAddress) ||
      Number(b.isOnline) - Number(a.isOnline) ||
      Number(b.pinned) - Number(a.pinned) ||
      orderOf(b) - orderOf(a),
  )
}

/** The channels stand above the pinned people, the office's chat first. */
function orderOf({ id, lastMsg }: ConversationEntry): number {
  if (id === officeChannelId) return Number.MAX_VALUE
  if (id === companyChannelId) return Number.MAX_VALUE / 2
  return lastMsg ? sentAt(lastMsg) : 0
}

function channelEntry(id: Channel, unreadCount: number): ConversationEntry {
  const isOffice = id === officeChannelId
  return {
    id,
    name: translate(isOffice ? 'sek.Messenger.czatBiurowy' : 'czatOrganizacji.ogloszeniaFirmy'),
    type: isOffice ? 'global' : 'firma',
    unreadCount,
    isOnline: true,
    lastMsg: null,
    avatarUrl: null,
    isInternal: true,
    pinned: true,
  }
}

function personEntry(
  id: string,
  contact: ChatContact | undefined,
  nameOf: (contact: ChatContact) => string,
  sources: ListSources,
): ConversationEntry {
  const { me, conversations, book, aliases, isContactOnline } = sources
  const messages = conversations.get(id) ?? []
  const colleague = book?.osoby.find(({ email }) => toLowerTrimmed(email) === id)
  // A notice that the system sends in somebody's name does not carry that name.
  const received = messages.findLast(
    ({ senderEmail, text }) => toLowerTrimmed(senderEmail) === id && !text.startsWith(systemNoticeStart),
  )
  const isGuest = !contact && (received?.isFromWeb === true || id.startsWith('guest_'))
  const guestName = isGuest && (received?.senderName || translate('sek.Messenger.goscZeStronyWww'))

  return {
    id,
    name:
      aliases?.[contactAliasKey(id)] ||
      guestName ||
      (contact?.name && nameOf(contact)) ||
      colleague?.imie ||
      received?.senderName ||
      id,
    type: isGuest ? 'guest' : contact?.isExternal ? 'external' : 'private',
    unreadCount: unreadFrom(messages, me, id).length,
    isOnline: isGuest || contact?.isOnline === true || isContactOnline(id),
    lastMsg: messages.at(-1) ?? null,
    avatarUrl: contact?.avatarUrl ?? null,
    isInternal: contact ? !contact.isExternal : colleague !== undefined,
    pinned: id === supportAddress || sources.pinned.includes(id),
  }
}
