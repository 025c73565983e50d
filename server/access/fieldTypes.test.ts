/*
 * Writes records as a signed-in account and looks at the code of the refusal, to pin down which
 * types and lengths of fields are accepted. Nearly all cases go through refusalOf, which merges
 * the changes into the record at the path and turns success into null. Records in a form that an
 * account could not write are first stored through world.documents. The sample world is opened
 * once for all tests, so what one case stores is still there for the next, and a new case needs a
 * path whose record suits it.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { arrayUnion, removeField, serverTime, ServerTime, type Data } from '@/core/database/documents'
import { appointmentLimits, longerLists, longerTexts, longestList, longestText } from '@/core/limits/textLimits'
import { firstEntry, mail, ofAgent, openSampleWorld, pathOf, type SampleWorld } from './testing/sampleWorld'

let world: SampleWorld

beforeAll(async () => {
  world = await openSampleWorld()
})
afterAll(() => world.close())

/** The code with which the agent's write is refused, or null. */
async function refusalOf(path: string, changes: Data, who = 'agent'): Promise<string | null> {
  // Merging lets a case name only the fields it is about; the others keep their stored values.
  const documents = await world.as(who)
  return documents.set(pathOf(path), changes, { merge: true }).then(
    () => null,
    ({ code }) => code,
  )
}

/**
 * A colleague takes part in this entry, so a wrong value in it would reach his calendar as well.
 */
const entry = { user: mail('agent'), orgId: 'biuro', date: '2026-03-01', participants: [mail('colleague')] }
const partner = { id: 'a', nazwa: 'Warsztat', zakres: 'warsztat', opis: '', telefon: '', rodzaje: [] }
const meeting = { id: 'm2', date: '2026-03-01', time: '10:00' }

/**
 * The given fields are laid over a valid partner, so a case fails for the field it names and not
 * for a missing one.
 */
const offerWith = (fields: Data) => ({ ofertaKlienta: { partnerzy: [{ ...partner, ...fields }] } })

// Refused writes store nothing, so the cases that share an id ending in "bad" each try to create
// the record anew. The time 1e18 lies beyond 8.64e15, the largest that a JavaScript Date can hold.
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

// A null, a removed field and a field with an unknown name are no faults of type, so all of them
// must pass.
test.each<[what: string, path: string, changes: Data]>([
  ['fields without a value, and unknown ones', 'klienci/new', { ...ofAgent, phone: null, amount: 12.5, newField: [5] }],
  ["the older records' server time", 'klienci/new', { ...ofAgent, createdAt: serverTime() }],
  ['a partner with a safe link', 'D/users/agent', offerWith({ link: 'https://warsztat.example' })],
  ['a value taken away', 'klienci/plain', { phone: removeField() }],
])('accepted: %s', async (_what, path, changes) => {
  expect(await refusalOf(path, changes)).toBeNull()
})

test('a record stored in another form can still be worked with, but gets no worse', async () => {
  // Stored past the agent's checks: the numbers in name, time and id and the null among the
  // meetings would be refused if he wrote them himself.
  const old = { ...ofAgent, name: 5, meetings: [null, { ...meeting, time: 10 }], history: [{ ...firstEntry, id: 1 }] }
  await world.documents.set(pathOf('klienci/old'), old)
  // The name is sent again with its stored value 5, so it does not count as changed.
  expect(await refusalOf('klienci/old', { phone: '700', name: 5 })).toBeNull()
  // The new meeting pushes the faulty ones from places 0 and 1 to 1 and 2, so old faults must be
  // recognised by their content and not by their position.
  expect(await refusalOf('klienci/old', { meetings: [meeting, ...old.meetings] })).toBeNull()
  expect(await refusalOf('klienci/old', { history: arrayUnion({ ...firstEntry, id: 'h2' }) })).toBeNull()
  // Even a faulty value copied into another field passes, because the record held it already.
  expect(await refusalOf('klienci/old', { nextMeeting: old.meetings[1] })).toBeNull()
  // The time 11 is as wrong as the stored 10 but new, so the old fault does not excuse it.
  expect(await refusalOf('klienci/old', { meetings: [{ ...meeting, time: 11 }] })).toBe('invalid-argument')
  expect(await refusalOf('klienci/old', { name: 6 })).toBe('invalid-argument')
})

/**
 * Valid records for the cases below, which lengthen one text or list in them.
 */
const talk = { name: 'Rozmowa', mode: 'live', tips: [], summary: '', createdAt: '2026-01-06' }
const board = { epics: [], tasks: [], staticNotes: [], lastChange: 1, lastUpdateBy: '' }
const note = { title: '', content: '', type: 'text', items: [], tags: [], assignee: '', createdBy: '', createdAt: 1 }
/**
 * Calls make with 0 up to count - 1: many(3, String) gives '0', '1' and '2'.
 */
const many = <T>(count: number, make: (n: number) => T) => Array.from({ length: count }, (_, n) => make(n))

// Each row gives a limit and a way to build a record of any size that is valid apart from its
// length. Without a last element the writer is the agent; the catalogue of terms is written as the
// owner.
test.each<[what: string, most: number, path: string, recordOf: (size: number) => Data, who?: string]>([
  ['a note on a client', longestText, 'klienci/long', (n) => ({ ...ofAgent, stickyNote: 'x'.repeat(n) })],
  [
    'a whiteboard',
    longerTexts.board,
    'users/agent/diagramSaves/long',
    (n) => ({ name: '', createdAt: 1, elementCount: 1, elements: 'x'.repeat(n) }),
  ],
  [
    'a scheme',
    longerTexts.scheme,
    'users/agent/drawioSaves/long',
    (n) => ({ name: '', updatedAt: 1, xml: 'x'.repeat(n) }),
  ],
  [
    'a heard talk',
    longerTexts.transcript,
    'users/agent/trenerSessions/long',
    (n) => ({ ...talk, transcript: 'x'.repeat(n) }),
  ],
  [
    "an appointment's notes",
    appointmentLimits.storedText,
    'D/kalendarz_ogolny/long',
    (n) => ({ ...entry, notes: 'x'.repeat(n) }),
  ],
  ["a client's labels", longestList, 'klienci/long', (n) => ({ ...ofAgent, labelIds: many(n, String) })],
  [
    "a client's history",
    longerLists.clientHistory,
    'klienci/long',
    (n) => ({ ...ofAgent, history: many(n, (id) => ({ id: `${id}`, type: 'note', date: '', content: '' })) }),
  ],
  [
    "a client's meetings",
    longerLists.clientMeetings,
    'klienci/long',
    (n) => ({ ...ofAgent, meetings: many(n, (id) => ({ id: `${id}` })) }),
  ],
  [
    "a policy's members",
    longerLists.policyMembers,
    'klienci/long',
    (n) => ({ ...ofAgent, policies: [{ id: 'p', members: many(n, (id) => ({ id: `${id}`, name: 'Ola' })) }] }),
  ],
  [
    "a fleet's policies",
    longerLists.clientPolicies,
    'klienci/long',
    (n) => ({ ...ofAgent, policies: many(n, (id) => ({ id: `${id}` })) }),
  ],
  [
    "the team's tasks",
    longerLists.boardTasks,
    'D/dev_boards/biuro',
    (n) => ({ ...board, tasks: many(n, (id) => ({ id, epicId: 1, owner: '', content: '', status: 'done' })) }),
  ],
  [
    "the team's notes",
    longerLists.boardNotes,
    'D/dev_boards/biuro',
    (n) => ({ ...board, staticNotes: many(n, (id) => ({ ...note, id: `${id}` })) }),
  ],
  [
    'the catalogue of terms',
    longerLists.termsCatalogue,
    'D/owu_products/_katalog',
    (n) => ({
      produkty: many(n, (id) => ({
        id: `${id}`,
        name: '',
        company: '',
        segment: '',
        status: '',
        grupowy: false,
        tresc: true,
      })),
    }),
    'owner',
  ],
])('%s may be as long as the limit, and no longer', async (_what, most, path, recordOf, who) => {
  expect(await refusalOf(path, recordOf(most), who)).toBeNull()
  // One more than was just stored at the same path, so the allowance for records that were too
  // long before cannot apply.
  expect(await refusalOf(path, recordOf(most + 1), who)).toBe('invalid-argument')
})

test('a company with thousands of insured people and a long history is one client', async () => {
  const person = { name: 'Anna Kowalska', relation: 'pracownik', birthdate: '1980-01-01', notes: '', isMain: false }
  // Ten policies of 1000 members make 10,000 people, spread so that no single list holds them all.
  const policies = many(10, (n) => ({ id: `p${n}`, number: `${n}`, members: many(1000, () => person) }))
  const history = many(5000, (n) => ({ ...firstEntry, id: `h${n}` }))
  expect(await refusalOf('klienci/company', { ...ofAgent, history, policies })).toBeNull()
  // Appends entry 5001 to the stored history, so the record must stay writable after it was
  // created.
  expect(await refusalOf('klienci/company', { history: arrayUnion({ ...firstEntry, id: 'next' }) })).toBeNull()
})

test("a colleague's calendar takes no entry that is endless as a whole", async () => {
  // This one field uses up the limit for a whole entry, and the day and the people come on top.
  const seriesId = 'x'.repeat(appointmentLimits.entry)
  expect(await refusalOf('D/kalendarz_ogolny/whole', { ...entry, seriesId })).toBe('invalid-argument')
})

test('what was longer than the limit before it was set can be shortened, but does not grow', async () => {
  // Cutting 50 characters leaves the notes alone 50 above the limit for an entry, so the next
  // write passes only because the record shrinks. Adding the completed field costs fewer
  // characters than the cut saves.
  const notes = 'x'.repeat(appointmentLimits.entry + 100)
  await world.documents.set(pathOf('D/kalendarz_ogolny/old'), { ...entry, notes })
  expect(await refusalOf('D/kalendarz_ogolny/old', { completed: true, notes: notes.slice(50) })).toBeNull()
  // These are the notes as first stored, but the record has been shortened since and would grow
  // again.
  expect(await refusalOf('D/kalendarz_ogolny/old', { notes })).toBe('invalid-argument')

  // Both start two above their limits, so taking one away leaves them still too long, yet shorter
  // than what is stored.
  const tags = many(longestList + 2, String)
  const policies = [{ id: 'p', members: [{ name: 'Ola', notes: 'x'.repeat(longestText + 2) }] }]
  await world.documents.set(pathOf('klienci/oldLists'), { ...ofAgent, labelIds: tags, policies })
  expect(await refusalOf('klienci/oldLists', { labelIds: tags.slice(1) })).toBeNull()
  // Measured against the list as it is now, one shorter, the first list counts as growth.
  expect(await refusalOf('klienci/oldLists', { labelIds: tags })).toBe('invalid-argument')
  // As long as the stored list, longestList + 1, but with a number where a text belongs.
  expect(await refusalOf('klienci/oldLists', { labelIds: [5, ...tags.slice(2)] })).toBe('invalid-argument')
  // Every character differs from the stored notes, so it is the length that is compared and not
  // the content, even deep inside a policy's members.
  const shorter = [{ id: 'p', members: [{ name: 'Ola', notes: 'y'.repeat(longestText + 1) }] }]
  expect(await refusalOf('klienci/oldLists', { policies: shorter })).toBeNull()
})

test('who may not write a record learns nothing about it', async () => {
  // The number would be refused as a wrong type, but rights are judged first. An answer of
  // invalid-argument would show a stranger that his write had got as far as the fields.
  expect(await refusalOf('klienci/bought', { name: 5 })).toBe('permission-denied')
})
