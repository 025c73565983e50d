import { expect, test, vi } from 'vitest'
import { type DeepLinkDeps, openDeepLink } from './openDeepLink'

const entry = { id: '7', date: '2026-04-01', user: 'ja@biuro.pl' }
const dayView = (day: string) => ({
  beginAt: 'calendar',
  setCurrentDate: new Date(`${day}T12:00`),
  setCalendarMode: 'day',
})

/** What was called, with its argument. */
function follow(type: string, data: Record<string, unknown>, myAssistantDelegations: object[] = []) {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  const calls: Record<string, unknown> = {}
  const values: Record<string, unknown> = { globalEvents: [entry], myAssistantDelegations }
  const get = (_: object, name: string) => values[name] ?? ((argument: unknown) => (calls[name] = argument))
  openDeepLink(new Proxy({}, { get }) as DeepLinkDeps, type, data)
  return calls
}

test.each<[string, Record<string, unknown>, object]>([
  ['NEW_LEAD', {}, {}],
  ['HARD_DEADLINE', { leadId: '' }, {}],
  ['HARD_DEADLINE', { leadId: 'a' }, { navigateToLead: 'a' }],
  ['CHAT_MESSAGE', { senderEmail: null }, {}],
  ['constructor', { leadId: 'a' }, {}],
  ['SECRETARIAT_REQUEST', { requestId: 'r1' }, { showRequest: 'r1' }],
  ['CHAT_MESSAGE', { senderEmail: 'ty@biuro.pl' }, { setChatRecipient: 'ty@biuro.pl', setIsChatOpen: true }],
  ['CALENDAR_REMINDER', { leadId: 'a', eventId: 7 }, { navigateToLead: 'a' }],
  ['CALENDAR_REMINDER', { eventDate: '5.3.2026' }, dayView('2026-03-05')],
  ['CALENDAR_REMINDER', { eventDate: '2026-03-05T09:00' }, dayView('2026-03-05')],
  ['CALENDAR_REMINDER', { eventDate: '5 marca 2026' }, { beginAt: 'calendar' }],
  [
    'CALENDAR_REMINDER',
    { eventId: 7, eventDate: '2026-03-05' },
    { ...dayView('2026-04-01'), setPrzypomnienie: { title: '', body: '', eventId: '7' } },
  ],
])('%s with %o', (type, data, calls) => {
  expect(follow(type, data)).toEqual(calls)
})

test("an adviser's hard deadline leads his assistant to the secretariat, and her own to her office", () => {
  const served = [{ bossUid: 'jan' }]
  expect(follow('HARD_DEADLINE', { ownerUid: 'jan' }, served)).toEqual({ openSecretariat: 'deadlines' })
  expect(follow('HARD_DEADLINE', { ownerUid: 'ewa' }, served)).toEqual({ openOffice: 'deadlines' })
})
