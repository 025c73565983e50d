import { expect, test } from 'vitest'
import { holdsFiguresOf, isEditOf, ordersNoNote } from './noteText'
import { movedMeeting, planEvents, readNoteAnalysis } from './noteAnalysis'

const now = new Date('2026-05-01T12:00')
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
  const { added, clashes } = planEvents(events, [], 'anna@kelvo.example', {}, [], now)
  expect(added).toHaveLength(1)
  expect(clashes).toMatchObject([{ meeting: added[0] }])
})

test('the note that closes a task asks only about a meeting that it moves', () => {
  const stored = [{ id: 'm', date: '2026-05-04', time: '10:00' }]
  const events = eventsOf({ date: '2026-05-04' }, { action: 'update', targetMeetingId: 'm', time: '12:00' })
  const { added, clashes } = planEvents(events, stored, '', { closesTask: true }, [], now)
  expect(added).toHaveLength(1)
  expect(clashes).toMatchObject([{ meeting: { id: 'm' }, event: { date: '2026-05-04', time: '12:00' } }])
})

test.each([
  ['a day that has passed', { date: '2026-04-30' }],
  ['an hour that has passed', { date: '2026-05-01', time: '11:00' }],
  ['a meeting that would only move to an hour that has passed', { targetMeetingId: 'old', action: 'update' }],
  ['a meeting that stays where it is', { targetMeetingId: 'm', action: 'update', date: '2026-05-04', time: '10:00' }],
])('%s is no plan', (_case, event) => {
  const stored = [
    { id: 'old', date: '2026-04-20', time: '10:00' },
    { id: 'm', date: '2026-05-04', time: '10:00' },
  ]
  expect(planEvents(eventsOf(event), stored, '', {}, [], now)).toEqual({ added: [], clashes: [], overlaps: [] })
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

test.each([
  ['Nie twórz notatki, tylko przypomnij jutro', true],
  ['nie rób z tego notatki', true],
  ['Próba, nie zapisuj tego.', true],
  ['Nie zapisuj go do newslettera, woli SMS', false],
  ['Nie zapisuj tego klienta na piątek', false],
])('"%s" orders to keep no note: %s', (note, isOrder) => {
  expect(ordersNoNote(note)).toBe(isOrder)
})

const dictated = 'no więc żona Anna chce polisę na życie przypomnij mi jutro'

test.each([
  ['Żona Anna chce polisę na życie.', true],
  ['Przepraszam, nie mogę pomóc w tej sprawie.', false],
  ['Przepraszam, nie mogę zapisać, że żona chce polisę na życie.', false],
  ['Żona chce polisę, choruje na [dane wrażliwe ukryte].', false],
  ['Unable to process this request.', false],
  ['', false],
])('"%s" is the note in better words: %s', (answer, isEdit) => {
  expect(isEditOf(answer, dictated)).toBe(isEdit)
})

test.each([
  ['chce płacić 289,50 zł', '289', true],
  ['budżet 1 200 zł', '1200', true],
  ['za 17 300 zł', '300', true],
  ['chce płacić 280 zł', '500000', false],
  ['mieszka teraz na Lipowej 7/2', 'ul. Lipowa 7/2, Kraków', true],
  ['mieszka na Lipowej', 'ul. Lipowa', false],
])('"%s" holds the figures of "%s": %s', (note, value, holds) => {
  expect(holdsFiguresOf(note, value)).toBe(holds)
})
