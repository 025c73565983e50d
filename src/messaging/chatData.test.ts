import { beforeEach, expect, test, vi } from 'vitest'
import { ServerTime } from '@/core/database/documents'
import { db, runBatch, setDocument, updateDocument } from '@/platform/database'
import { conversationKey, isTypingIn, markRead, setTypingState, unreadFrom } from './chatData'
import { chatDayLabel, formatChatTime } from './chatFormat'

vi.mock('@/platform/database', () => ({
  db: {},
  runBatch: vi.fn(async () => {}),
  setDocument: vi.fn(async () => {}),
  updateDocument: vi.fn(async () => {}),
}))
beforeEach(() => void vi.clearAllMocks())

const [me, ewa, jan] = ['ja@biuro.pl', 'ewa@biuro.pl', 'jan@biuro.pl']

test.each([
  [ewa, undefined, 'all'],
  [ewa, 'firma', 'firma'],
  ['Ewa@biuro.pl', me, ewa],
  [me, 'GUEST_A1', 'guest_a1'],
  [ewa, jan, null],
])('a message from %s to %s lies in the conversation %s', (senderEmail, recipientEmail, key) => {
  expect(conversationKey({ senderEmail, recipientEmail }, me)).toBe(key)
})

test('typing is told to people, not to channels, and goes stale', async () => {
  for (const conversation of ['all', 'firma', ewa]) await setTypingState(db, me, conversation, true)
  expect(vi.mocked(setDocument).mock.calls.map(([, path]) => path.at(-1))).toEqual(['ja@biuro_pl__ewa@biuro_pl'])

  const statuses = [{ from: ewa, to: me, isTyping: true, updatedAt: new Date(0).toISOString() }]
  expect([2999, 3000].map((now) => isTypingIn(statuses, ewa, now))).toEqual([true, false])
})

test('only her unread messages to me are marked, and one that has gone holds up no other', async () => {
  const sent = { text: '', senderName: '', timestamp: null, read: false, senderEmail: ewa, recipientEmail: me }
  const messages = [
    { ...sent, id: 'unread' },
    { ...sent, id: 'read', read: true },
    { ...sent, id: 'mine', senderEmail: me, recipientEmail: ewa },
    { ...sent, id: 'office', recipientEmail: 'all' },
  ]
  vi.mocked(runBatch).mockRejectedValueOnce(new Error('not-found'))
  await markRead(db, unreadFrom([...messages, { ...sent, id: 'later' }], me, ewa))
  expect(vi.mocked(updateDocument).mock.calls.map(([, path]) => path.at(-1))).toEqual(['unread', 'later'])
})

test.each([
  ['2026-03-30T00:05', 'Dzisiaj'],
  ['2026-03-29T00:10', 'Wczoraj'],
  ['2026-03-28T23:50', '28.03.2026'],
  [null, ''],
])('on the night after the change of time, %s is "%s"', (time, label) => {
  expect(chatDayLabel(time, new Date('2026-03-30T00:30'))).toBe(label)
})

test("a message shows the device's time, and none while it waits for the server", () => {
  expect([new ServerTime(Date.parse('2026-07-01T07:05Z')), null].map(formatChatTime)).toEqual(['09:05', ''])
})
