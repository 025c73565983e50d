import { expect, test } from 'vitest'
import { ServerTime } from '@/core/database/documents'
import { supportAddress } from '@/core/settings'
import { conversationsOf } from '../chatData'
import { buildConversationList, type ChatContact, type ListSources } from './conversationEntries'

const me = 'ja@biuro.pl'

function contact(email: string, fields: Partial<ChatContact> = {}): ChatContact {
  return { uid: email, email, name: email, role: '', isExternal: false, avatarUrl: null, isOnline: false, ...fields }
}

let count = 0
function message(senderEmail: string, recipientEmail: string, fields = {}) {
  const timestamp = new ServerTime(++count * 1000)
  return {
    id: `m${count}`,
    text: '',
    senderName: 'Nadawca',
    read: false,
    senderEmail,
    recipientEmail,
    timestamp,
    ...fields,
  }
}

function list(messages: ReturnType<typeof message>[], sources: Partial<ListSources> = {}) {
  return buildConversationList({
    me,
    conversations: conversationsOf(messages, me),
    contacts: [contact(supportAddress, { isOnline: true })],
    aliases: {},
    book: null,
    hidden: [],
    forcedUnread: [],
    pinned: [],
    channelCounts: { all: 0, firma: 0 },
    isContactOnline: () => false,
    ...sources,
  })
}

test('the help desk stands first, then who is online, pinned and newest', () => {
  const contacts = ['dawna', 'nowa', 'obecna', 'przypieta'].map((name) =>
    contact(`${name}@b.pl`, { isOnline: name === 'obecna' }),
  )
  const messages = [message('dawna@b.pl', me), message('nowa@b.pl', me)]
  const sources = { contacts: [...contacts, contact(supportAddress, { isOnline: true })], pinned: ['przypieta@b.pl'] }
  expect(list(messages, sources).map(({ id }) => id.split('@')[0])).toEqual([
    supportAddress.split('@')[0],
    'all',
    'obecna',
    'przypieta',
    'nowa',
    'dawna',
  ])
})

test('a visitor of the web site, a stranger and the announcements show once they have written', () => {
  const fromWeb = { isFromWeb: true, senderName: 'Gość Jan' }
  const messages = [
    message('guest_1', me, fromWeb),
    message('guest_1', me, fromWeb),
    message('obca@inne.pl', me, { read: true }),
    message('szef@b.pl', 'firma'),
  ]
  expect(list(messages, { forcedUnread: ['obca@inne.pl'], hidden: ['ukryta@b.pl'] }).slice(2)).toMatchObject([
    { id: 'firma', type: 'firma', unreadCount: 0 },
    { name: 'Gość Jan', type: 'guest', unreadCount: 2, isOnline: true },
    { name: 'Nadawca', type: 'private', unreadCount: 1, isInternal: false },
  ])
})

test('who has left the office shows only where something was written with him', () => {
  const contacts = ['written', 'silent'].map((name) => contact(`${name}@b.pl`, { name, isBlocked: true }))
  expect(list([message('written@b.pl', me)], { contacts }).map(({ name }) => name)).toEqual(['Czat Biurowy', 'written'])
})
