import { expect, test } from 'vitest'
import { ServerTime } from '@/core/database/documents'
import { channelReadMarker, chatStats, unreadChannelMessages } from './unread'

const now = Date.parse('2026-05-10T12:00Z')
const hour = 3_600_000
const [me, ewa] = ['ja@biuro.pl', 'ewa@biuro.pl']

function message(recipientEmail: string, hoursAgo: number | null, fields = {}) {
  const timestamp = hoursAgo === null ? null : new ServerTime(now - hoursAgo * hour)
  const id = `${recipientEmail}-${hoursAgo}`
  return { id, text: '', senderEmail: ewa, senderName: 'Ewa Lis', read: false, recipientEmail, timestamp, ...fields }
}

test.each([
  ['without a marker, three days count', {}, ['firma-48', 'firma-null']],
  ['with a marker, what came after it', { znaczniki: { firma: '2026-05-09T13:00Z' } }, ['firma-null']],
  ['nothing from before the account', { najwczesniej: now - hour }, ['firma-null']],
])('announcements: %s', (_rule, reader, ids) => {
  const messages = [message('firma', 96), message('firma', 48), message(me, 1), message('firma', null)]
  const own = message('firma', 0, { senderEmail: 'JA@biuro.pl' })
  const { firma } = unreadChannelMessages([...messages, own], { me, znaczniki: {}, ...reader }, now)
  expect(firma.map(({ id }) => id)).toEqual(ids)
})

test('a marker is never earlier than the newest message, even by a clock that is ahead', () => {
  expect(channelReadMarker([message('all', -1)], 'all', now)).toBe('2026-05-10T13:00:00.000Z')
  expect(channelReadMarker([message('firma', -1)], 'all', now)).toBe('2026-05-10T12:00:00.000Z')
})

test('the closed messenger names whoever wrote last, an announcement before an older message', () => {
  const direct = [message(me, 5), message(me, 3), message(me, 2, { read: true })]
  const reader = { me, znaczniki: {} }
  const named = { 'ewa@biuro_pl': 'Ewcia' }
  expect(chatStats(direct, [], reader, named, now)).toEqual({ count: 2, label: 'Od: Ewcia', targetId: ewa })
  expect(chatStats(direct, [message('firma', 1)], reader, {}, now)).toEqual({
    count: 3,
    label: 'Ogłoszenie firmy: Ewa',
    targetId: 'firma',
  })
})
