import { expect, test } from 'vitest'
import { addressIn, amountIn, isEditOf, ordersNoNote } from './noteText'
import { movedMeeting, planEvents, readNoteAnalysis } from './noteAnalysis'

const now = new Date('2026-05-01T12:00')
const eventsOf = (...events: unknown[]) => readNoteAnalysis({ events }).events

test.each([
  ['289,50', 289.5],
  ['1 200 zł/mies.', 1200],
  ['1.200', 1200],
  ['1.234,56', 1234.56],
  [150.5, 150.5],
  ['brak', null],
])('the premium %s is read as %s', (amount, stored) => {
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
  expect(planEvents(eventsOf(event), stored, '', {}, [], now)).toEqual({
    added: [],
    clashes: [],
    overlaps: [],
    undated: [],
  })
})

test.each([
  ['spotkanie 5 stycznia', '2026-01-05', [{ event: { date: '2027-01-05' } }], []],
  ['spotkanie 9 stycznia', '2026-11-09', [], [{ date: '2026-11-09' }]],
  ['wczoraj rozmowa o domu', '2026-12-27', [], []],
  ['spotkanie jutro o 19:15', '2027-01-16', [{ event: { date: '2027-01-16' } }], []],
  ['spotkanie jutro o 19:15', '2026-01-16', [], [{ date: '2026-01-16' }]],
  ['nie zapisuj go do newslettera', '2026-01-03', [], []],
  ['1 października podpisał umowę', '2026-10-01', [], []],
])('of "%s" an event on %s is asked about as %j, and its day as %j', (text, date, overlaps, undated) => {
  const december = new Date('2026-12-28T12:00')
  const plan = planEvents(eventsOf({ date }), [], '', { text }, [], december)
  expect(plan).toMatchObject({ added: [], overlaps, undated })
})

test('a weekday counts from the day on which it was said', () => {
  const entry = { id: 'n', date: '2026-04-30T17:00:00.000Z', type: 'note', content: '' } as const
  const note = { text: 'telefon w piątek o 15', entry }
  const { added } = planEvents(eventsOf({ date: '2026-05-02', time: '15:00' }), [], '', note, [], now)
  expect(added).toMatchObject([{ date: '2026-05-01', time: '15:00' }])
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
  ['640 zł do 9 marca', '6400 zł do 9 marca', false],
  ['640 zł do 9 marca', '640 zł do 9 maja', false],
  ['dzwonić w środę po 15', 'Dzwonić w czwartek po 15.', false],
  ['składka 1 200 zł, w środę o 9', 'Składka 1200 zł, środa, 09:00.', true],
  ['oddzwonić w marcu', 'Oddzwonić: marzec 2027.', true],
  ['ma 2 dzieci i 3 psy, przypomnij o 10', 'Ma 2 dzieci i 3 psy.', true],
])('of "%s" "%s" keeps figures and days: %s', (words, answer, isEdit) => {
  expect(isEditOf(answer, words)).toBe(isEdit)
})

test.each([
  ['chce płacić 289,50 zł', 289, 289.5],
  ['chce płacić 149,99', 149.99, 149.99],
  ['budżet 1 200 zł', 1200, 1200],
  ['za 17 300 zł', 300, 300],
  ['chce płacić 280 zł', 2800, null],
])('"%s" names the premium %d as %s', (note, given, said) => {
  expect(amountIn(note, given)).toBe(said)
})

test.each([
  ['mieszka teraz na Lipowej 7/2', 'ul. Lipowa 7/2, Kraków', 'ul. Lipowa 7/2'],
  ['przeprowadził się: Rynek 5 w Krakowie', 'Rynek 5, 30-001 Kraków', 'Rynek 5'],
  ['przeprowadził się na Rynek 5, Kraków', 'Rynek 5, Kraków', 'Rynek 5, Kraków'],
  ['ma 5 psów i kawiarnię', 'Rynek 5', ''],
  ['mieszka na Lipowej', 'ul. Lipowa', ''],
])('"%s" holds of the address "%s" this much: "%s"', (note, address, said) => {
  expect(addressIn(note, address)).toBe(said)
})
