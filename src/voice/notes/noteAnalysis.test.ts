import { expect, test } from 'vitest'
import { movedMeeting, planEvents, readNoteAnalysis } from './noteAnalysis'

const eventsOf = (...events: unknown[]) => readNoteAnalysis({ events }).events

test.each([
  ['289,50', '289'],
  ['1 200 zł/mies.', '1200'],
  ['1.200', '1200'],
  ['1.234,56', '1234'],
  [150.5, '150'],
  ['brak', ''],
])('the premium %s is stored as "%s"', (amount, stored) => {
  expect(readNoteAnalysis({ profileUpdates: { amount } }).amount).toBe(stored)
})

test.each([null, [], { events: 'jutro', crmNote: {}, leadStatus: 'none' }])(
  'the answer %j changes nothing',
  (answer) => {
    expect(readNoteAnalysis(answer)).toMatchObject({ status: undefined, note: '', wantsNote: true, events: [] })
  },
)

test('a second event in the same slot is a question, and one without a day is dropped', () => {
  const events = eventsOf({ date: '2026-05-04' }, { date: '2026-05-04', time: '10:00' }, { date: 'jutro' }, null)
  const { added, clashes } = planEvents(events, [], 'anna@kelvo.example', {})
  expect(added).toHaveLength(1)
  expect(clashes).toMatchObject([{ meeting: added[0] }])
})

test('the note that closes a task asks only about a meeting that it moves', () => {
  const stored = [{ id: 'm', date: '2026-05-04', time: '10:00' }]
  const events = eventsOf({ date: '2026-05-04' }, { action: 'update', targetMeetingId: 'm', time: '12:00' })
  const { added, clashes } = planEvents(events, stored, '', { closesTask: true })
  expect(added).toHaveLength(1)
  expect(clashes).toMatchObject([{ meeting: { id: 'm' }, event: { date: '2026-05-04', time: '12:00' } }])
})

test('a moved meeting keeps its length and names only its last term', () => {
  const notes = 'Oferta (Przełożono z: 2026-05-01 @ 09:00)'
  const meeting = { id: 'm', date: '2026-05-04', time: '10:00', endTime: '11:00', reminderMinutes: 30, notes }
  expect(movedMeeting(meeting, eventsOf({ date: '2026-05-06', time: '15:00' })[0])).toMatchObject({
    date: '2026-05-06',
    endTime: '16:00',
    reminderMinutes: 30,
    notes: 'Oferta (Przełożono z: 2026-05-04 @ 10:00)',
  })
})
