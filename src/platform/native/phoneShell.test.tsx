/*
 * Runs the phone features against a faked shell, whose plugins are plain objects with just the
 * methods that a test needs. It covers the answers given without a working plugin, the data
 * written for the caller overlay and the notes widget, the double back press and the push token.
 * Stored data is read back through the fake preferences, and handlers are caught as they are
 * registered and then called by hand.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { HistoryEntry, LeadMeeting } from '@/core/records/lead'
import { fakeShell } from '../fakeDevice'
import { buildCallerRecord, writeCallerOverlayData } from './callerOverlay'
import { nativeStartup } from './nativeStartup'
import { requestMicrophone } from './permissions'
import { hasContactsPermission } from './phoneBook'
import { registerNativePush } from './push'
import { takePendingWidgetAction, writeNotesWidgetData } from './widgets'

// The back press test replaces the clock and the history; left in place, they would reach the
// tests after it.
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/**
 * Gives back the object that later writes fill, already parsed, so tests can compare values
 * instead of JSON text.
 */
function phoneStore(): Record<string, unknown> {
  const stored: Record<string, unknown> = {}
  fakeShell({
    Preferences: { set: async ({ key, value }: Record<string, string>) => (stored[key] = JSON.parse(value)) },
  })
  return stored
}

test('a browser and a failing plugin give the neutral answers', async () => {
  const ask = () =>
    Promise.all([nativeStartup(), takePendingWidgetAction(), hasContactsPermission(), requestMicrophone()])
  // In a browser the microphone counts as granted without a question, hence the true.
  expect(await ask()).toEqual([undefined, null, false, true])
  // The plugins are there but have no methods, so each call on them fails. The microphone now
  // turns false, because the app counts as native and the plugin gives no answer.
  fakeShell({ App: {}, StatusBar: {}, CalendarWidgetSync: {}, ContactsSync: {}, SpeechRecognition: {} })
  expect(await ask()).toEqual([undefined, null, false, false])
})

test('the overlay knows active clients by the last nine digits', async () => {
  const stored = phoneStore()
  // The first two share the key 601234567 and the later one wins. The others fall out for a number
  // that is too short, a status that is not synced, and a deletion.
  await writeCallerOverlayData([
    { id: 'earlier', phone: '601234567', status: 'Kontakt' },
    { id: 'later', phone: '+48 601 234 567', status: 'Umówiony' },
    { id: 'short', phone: '123456', status: 'Kontakt' },
    { id: 'new', phone: '500100200', status: 'Nowy' },
    { id: 'deleted', phone: '500100300', status: 'Kontakt', deleted: true },
  ])
  expect(stored.crm_caller_data).toEqual({
    601234567: { name: '+48 601 234 567', status: 'Umówiony', nextMeeting: '', lastNote: '', leadId: 'later' },
  })
})

test.each([
  ['2026-03-01', '2026-03-09 10:00 · Polisa'],
  ['2026-04-01', '2026-02-01'],
])('on %s the overlay shows the meeting %s and the last real note', (today, nextMeeting) => {
  // On 2026-03-01 the completed meeting of 2026-03-02 is passed over for the open one a week
  // later. On 2026-04-01 all are overdue, and the oldest has neither time nor topic to add.
  const meetings = [
    { date: '2026-03-09', time: '10:00', topic: 'Polisa' },
    { date: '2026-03-02', completed: true },
    { date: '2026-02-01' },
  ] as LeadMeeting[]
  // Read from the end, the system entry and the deleted note are skipped. The line break in the
  // remaining one comes out as a single space.
  const history = [
    { type: 'note', content: 'Pyta\n o OC' },
    { type: 'note', content: 'Pomyłka', deleted: true },
    { type: 'system', content: 'Zmiana' },
  ] as HistoryEntry[]
  const record = buildCallerRecord({ id: '1', stickyNote: ' ', meetings, history }, new Date(today))
  expect(record).toMatchObject({ nextMeeting, lastNote: 'Pyta o OC' })
})

test('the notes widget gets the ten newest notes and the count of all', async () => {
  const stored = phoneStore()
  // Ten undated notes and a dated one make eleven, and the deleted one is not counted. Only ten
  // fit, so one undated note is left out of the list but stays in the count.
  const undated = Array.from({ length: 10 }, (_, index) => ({ id: `old${index}` }))
  const newest = { id: 'newest', content: '\n Kupić   znaczki\nDalej', lastEdit: '2026-09-17T10:00:00Z' }
  await writeNotesWidgetData([...undated, newest, { id: 'gone', deleted: true }], { untitled: 'Bez tytułu' })

  const { count, notes } = stored.notes_widget_data as { count: number; notes: object[] }
  expect([count, notes.length]).toEqual([11, 10])
  expect(notes.slice(0, 2)).toEqual([
    { id: 'newest', title: 'Kupić znaczki', date: '17 września' },
    { id: 'old0', title: 'Bez tytułu', date: '' },
  ])
})

// The limit is 2000 ms: after 1500 the second press closes the app, after 2500 it only counts as a
// new first press.
test.each([
  [1500, 1],
  [2500, 0],
])('two back presses %i ms apart on the first screen', async (gap, exits) => {
  vi.useFakeTimers()
  // A length of 1 means there is nothing to go back to, which is the only case where presses are
  // timed.
  vi.stubGlobal('history', { length: 1 })
  const { App } = fakeShell({ App: { addListener: vi.fn(), exitApp: vi.fn() } })
  await nativeStartup()
  const press = App.addListener.mock.calls[0][1]

  press()
  vi.advanceTimersByTime(gap)
  press()
  expect(App.exitApp).toHaveBeenCalledTimes(exits)
})

test.each([
  ['granted', ['abc']],
  ['denied', []],
])('with the push permission %s, a token that is ready at once arrives as %j', async (receive, tokens) => {
  const listeners: Record<string, (event: object) => void> = {}
  fakeShell({
    PushNotifications: {
      requestPermissions: async () => ({ receive }),
      addListener: async (name: string, listener: (event: object) => void) => (listeners[name] = listener),
      // The token comes during register itself, so the listener has to be in place before that
      // call.
      register: async () => listeners.registration({ value: 'abc' }),
    },
  })
  const onToken = vi.fn()
  await registerNativePush(onToken, vi.fn())
  expect(onToken.mock.calls.flat()).toEqual(tokens)
})
