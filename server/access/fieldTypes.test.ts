import { afterAll, beforeAll, expect, test } from 'vitest'
import { arrayUnion, removeField, serverTime, ServerTime, type Data } from '@/core/database/documents'
import { firstEntry, mail, ofAgent, openSampleWorld, pathOf, type SampleWorld } from './testing/sampleWorld'

let world: SampleWorld

beforeAll(async () => {
  world = await openSampleWorld()
})
afterAll(() => world.close())

/** The code with which the agent's write is refused, or null. */
async function refusalOf(path: string, changes: Data): Promise<string | null> {
  const documents = await world.as('agent')
  return documents.set(pathOf(path), changes, { merge: true }).then(
    () => null,
    ({ code }) => code,
  )
}

const entry = { user: mail('agent'), orgId: 'biuro', date: '2026-03-01', participants: [mail('colleague')] }
const partner = { id: 'a', nazwa: 'Warsztat', zakres: 'warsztat', opis: '', telefon: '', rodzaje: [] }
const meeting = { id: 'm2', date: '2026-03-01', time: '10:00' }

const offerWith = (fields: Data) => ({ ofertaKlienta: { partnerzy: [{ ...partner, ...fields }] } })

test.each<[what: string, path: string, changes: Data]>([
  ['a time that is no text, in a calendar that others share', 'D/kalendarz_ogolny/bad', { ...entry, time: 5 }],
  ['an entry without a day', 'D/kalendarz_ogolny/bad', { user: entry.user }],
  ["a day taken away from the colleague's list", 'D/kalendarz_ogolny/entry', { date: removeField() }],
  ['a name that is no text', 'klienci/bad', { ...ofAgent, name: 5 }],
  ['a time beyond the calendar', 'klienci/bad', { ...ofAgent, createdAt: new ServerTime(1e18) }],
  ['a hole in the meetings', 'klienci/bad', { ...ofAgent, meetings: [null] }],
  ['an own name that is no text', 'D/users/agent', { name: 5 }],
  ['an empty list that reads as true', 'klienci/plain', { isSystemHidden: [] }],
  ['a link that runs code, for clients to press', 'D/users/agent', offerWith({ link: 'javascript:alert(1)' })],
  ['a partner with an endless name', 'D/users/agent', offerWith({ link: '', nazwa: 'x'.repeat(81) })],
  ['a wrong value deep in a new meeting', 'klienci/plain', { meetings: arrayUnion({ ...meeting, time: {} }) }],
])('refused: %s', async (_what, path, changes) => {
  expect(await refusalOf(path, changes)).toBe('invalid-argument')
})

test.each<[what: string, path: string, changes: Data]>([
  ['fields without a value, and unknown ones', 'klienci/new', { ...ofAgent, phone: null, amount: 12.5, newField: [5] }],
  ["the older records' server time", 'klienci/new', { ...ofAgent, createdAt: serverTime() }],
  ['a partner with a safe link', 'D/users/agent', offerWith({ link: 'https://warsztat.example' })],
  ['a value taken away', 'klienci/plain', { phone: removeField() }],
])('accepted: %s', async (_what, path, changes) => {
  expect(await refusalOf(path, changes)).toBeNull()
})

test('a record stored in another form can still be worked with, but gets no worse', async () => {
  const old = { ...ofAgent, name: 5, meetings: [null, { ...meeting, time: 10 }], history: [{ ...firstEntry, id: 1 }] }
  await world.documents.set(pathOf('klienci/old'), old)
  expect(await refusalOf('klienci/old', { phone: '700', name: 5 })).toBeNull()
  expect(await refusalOf('klienci/old', { meetings: [meeting, ...old.meetings] })).toBeNull()
  expect(await refusalOf('klienci/old', { history: arrayUnion({ ...firstEntry, id: 'h2' }) })).toBeNull()
  expect(await refusalOf('klienci/old', { nextMeeting: old.meetings[1] })).toBeNull()
  expect(await refusalOf('klienci/old', { meetings: [{ ...meeting, time: 11 }] })).toBe('invalid-argument')
  expect(await refusalOf('klienci/old', { name: 6 })).toBe('invalid-argument')
})

test('who may not write a record learns nothing about it', async () => {
  expect(await refusalOf('klienci/bought', { name: 5 })).toBe('permission-denied')
})
