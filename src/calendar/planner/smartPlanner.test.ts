import { expect, test } from 'vitest'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { appointmentLimits, longestList } from '@/core/limits/textLimits'
import type { Lead } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import { minutesToTime } from '@/core/time/timeOfDay'
import {
  callCandidates,
  callSessionEntries,
  findCallWindow,
  findFreeWindows,
  proposeTaskSessions,
  type Slot,
} from './smartPlanner'

const monday = new Date('2026-09-14T15:00')
const hours = ({ start, end }: Slot) => `${minutesToTime(start)}-${minutesToTime(end)}`

function busy(date: string, ...terms: string[]) {
  return { taken: terms.map((term) => ({ date, time: term.split('-')[0], endTime: term.split('-')[1] })) }
}

test.each([
  [['10:00-11:00'], ['09:00-10:00', '11:00-17:00']],
  [['16:40-17:30'], ['09:00-16:40']],
  [['08:00'], ['09:00-17:00']],
  [[''], ['09:00-17:00']],
  [['08:30'], ['09:30-17:00']],
  [['09:00-10:00', '10:25-17:00'], []],
  [
    ['12:00-13:00', '10:00-15:00'],
    ['09:00-10:00', '15:00-17:00'],
  ],
])('a day with %j is free at %j', (terms, free) => {
  expect(findFreeWindows(busy('2026-09-15', ...terms), '2026-09-15', '2026-09-15').map(hours)).toEqual(free)
})

test('a training takes its days, and nobody works on a holiday', () => {
  const training = { date: '2026-12-28', endDate: '2026-12-30' }
  expect(findFreeWindows({ taken: [training] }, '2026-12-24', '2027-01-04').map(({ date }) => date)).toEqual([
    '2026-12-31',
    '2027-01-04',
  ])
})

test("an assistant's plan spares the hours that her adviser keeps free", () => {
  const block = { id: 'b', od: '08:00', do: '12:00', dni: [2], dataOd: '', dataDo: '', etykieta: '' }
  const diary = { ...busy('2026-09-15', '13:00-14:00'), blocks: [block] }
  expect(findFreeWindows(diary, '2026-09-15', '2026-09-15').map(hours)).toEqual(['12:00-13:00', '14:00-17:00'])
})

test('a task takes one session of each free stretch from tomorrow on, and skips the weekend', () => {
  const wish = { totalHours: 11.25, maxSessionHours: 2, deadline: '2026-09-25' }
  const proposal = proposeTaskSessions(busy('2026-09-15', '10:00-11:00'), wish, monday)
  expect(proposal?.sessions.map((session) => `${session.date.slice(8)} ${hours(session)}`)).toEqual([
    '15 09:00-10:00',
    '15 11:00-13:00',
    '16 09:00-11:00',
    '17 09:00-11:00',
    '18 09:00-11:00',
    '21 09:00-11:00',
  ])
  expect(proposal?.shortfallMinutes).toBe(15)
})

test.each([
  ['2026-09-14', 2, null],
  ['2026-09-15', 2, { sessions: [{ date: '2026-09-15' }], shortfallMinutes: 480 }],
  ['2026-09-25', 0, { sessions: [], shortfallMinutes: 600 }],
])('ten hours until %s in sessions of %d', (deadline, maxSessionHours, proposal) => {
  expect({
    proposal: proposeTaskSessions({ taken: [] }, { totalHours: 10, maxSessionHours, deadline }, monday),
  }).toMatchObject({
    proposal,
  })
})

test('calls get the first free stretch of five days, ten minutes each', () => {
  const noon = new Date('2026-09-14T12:00')
  expect(findCallWindow(busy('2026-09-14', '09:00-13:00'), noon)).toMatchObject({ start: 13 * 60, capacity: 24 })
  const fullWeek = [14, 15, 16, 17, 18].flatMap((day) => busy(`2026-09-${day}`, '09:00-17:00').taken)
  expect(findCallWindow({ taken: fullWeek }, monday)).toBeNull()
})

test.each([
  ['2026-09-14T00:00', '2026-09-14', 9 * 60],
  ['2026-09-14T13:46', '2026-09-14', 14 * 60],
  ['2026-09-14T16:40', '2026-09-15', 9 * 60],
  ['2026-09-14T23:59', '2026-09-15', 9 * 60],
])('at %s the calls can begin on %s', (now, date, start) => {
  expect(findCallWindow({ taken: [] }, new Date(now))).toMatchObject({ date, start })
})

test.each<[string, string, boolean, Partial<Lead>?]>([
  ['nobody has reached', translate('callResult.callMissed'), true],
  ['did not answer, as his card says', 'Nie odbiera (Próba: 2)', true],
  ['was to ring back', translate('callResult.callbackPending'), true],
  ['was spoken to', translate('callResult.callAnswered'), false],
  ['is to be tried again', translate('callResult.callMissed'), false, { nextMeeting: { date: '2026-09-15' } }],
  [
    'has died',
    translate('callResult.callMissed'),
    false,
    { szkodySkrot: { liczba: 0, otwarte: 0, terminy: [], ostatniaWyplata: '', zmarl: true } },
  ],
  ['has such a status', '', true, { status: 'Brak kontaktu' }],
])('whoever %s waits for a call: %3$s', (_who, last, waits, fields) => {
  const lastHistoryEntry = makeHistoryEntry('status', last, 'ja@x.pl')
  const lead = { id: 'a', status: 'W obsłudze', lastHistoryEntry, ...fields }
  expect(callCandidates([lead], monday)).toEqual(waits ? [lead] : [])
})

test('a session of any number of calls fits into entries that can be stored', () => {
  const leads = Array.from({ length: 2500 }, (_, n) => ({
    id: `${n}`,
    name: `Aleksandra Nowakowska-${n}`,
    phone: '501 000 101',
  }))
  const entries = callSessionEntries({ date: '2026-09-14', start: 540, end: 600 }, leads)
  expect(entries.flatMap(({ leadIds }) => leadIds)).toEqual(leads.map(({ id }) => id))
  expect(entries.flatMap(({ notes }) => notes!.split('\n'))).toHaveLength(2500)
  for (const { notes, leadIds } of entries) {
    expect(notes!.length).toBeLessThanOrEqual(appointmentLimits.text)
    expect(leadIds!.length).toBeLessThanOrEqual(longestList)
  }
  expect(callSessionEntries({ date: '2026-09-14', start: 540, end: 600 }, leads.slice(0, 24))).toHaveLength(1)
})
