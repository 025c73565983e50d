/*
 * Plans calendar entries between colleagues, then moves people or takes an office out of its
 * structure, and looks who is still invited. The steps share one server and build on each other,
 * so their order matters: a move or a structure change queues a check, and `nextDay` runs it.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { dataPath, globalCalendarCollection, organizationPath, userPath } from '@/core/database/paths'
import type { GlobalEvent } from '@/core/records/calendar'
import { minutaMs, msPerDay } from '@/core/time/days'
import { startTestServer, type TestPerson, type TestServer } from '../testing/startTestServer'

let server: TestServer
const people: Record<string, TestPerson> = {}
const entryPath = (id: string) => dataPath(globalCalendarCollection, id)

beforeAll(async () => {
  server = await startTestServer()
  for (const orgId of ['lipowa', 'polna', 'obca']) await server.documents.set(organizationPath(orgId), { name: orgId })
  people.owner = await server.addPerson('owner', { role: 'Administrator Systemu', orgId: 'kelvo-main' })
  for (const [name, orgId] of Object.entries({
    director: 'lipowa',
    manager: 'polna',
    agent: 'polna',
    leaver: 'polna',
  })) {
    people[name] = await server.addPerson(name, { orgId, role: name === 'agent' ? 'Doradca' : 'Manager Zespołu' })
  }
})
afterAll(() => server.close())

async function plan(id: string, organiser: string, guests: readonly string[], more: Partial<GlobalEvent> = {}) {
  // A name that isn't in `people`, such as 'Pani Ewa', goes in as it stands, like a guest without
  // an account.
  const participants = guests.map((name) => people[name]?.email ?? name)
  const { email } = people[organiser]
  await server.documents.set(entryPath(id), {
    user: email,
    date: '2091-01-10',
    notes: 'Odprawa',
    participants,
    ...more,
  })
}
async function guestsOf(id: string) {
  const entry = await server.documents.find<GlobalEvent>(entryPath(id))
  return entry?.participants?.map((email) => email.split('@')[0])
}
const move = (name: string, orgId: string) => server.documents.update(userPath(people[name].uid), { orgId })
/**
 * Checks are queued for a day after the real clock, so the run is told a time one minute past
 * that. The clock itself stays where it is.
 */
const nextDay = () => server.jobs.workQueue(new Date(Date.now() + msPerDay + minutaMs))
const inStructure = (akcja: string, more: object) => server.call(people.owner, 'strukturaZarzadzaj', { akcja, ...more })

test('whoever leaves reads no more of what his former colleagues plan, and an office no more of its former structure', async () => {
  const { answer } = await inStructure('utworz', { nazwa: 'Zachód' })
  const strukturaId = (answer.struktura as { id: string }).id
  await inStructure('dodajBiuro', { strukturaId, orgId: 'polna' })
  await inStructure('ustawDyrektora', { strukturaId, email: people.director.email })
  await plan('team', 'manager', ['agent', 'leaver'])
  // Its day is over, so the job leaves its guests alone.
  await plan('over', 'manager', ['agent', 'leaver'], { date: '2020-01-10' })
  await plan('structure', 'director', ['manager', 'agent', 'leaver'])
  await plan('leftToTeam', 'leaver', ['agent'], { orgId: 'polna' })
  await plan('report', 'manager', ['director', 'agent', 'Pani Ewa'])

  // Within the structure they still work together.
  await move('leaver', 'lipowa')
  await nextDay()
  expect(await guestsOf('team')).toEqual(['agent', 'leaver'])
  await move('leaver', 'obca')
  await nextDay()
  expect(await guestsOf('team')).toEqual(['agent'])
  expect(await guestsOf('over')).toEqual(['agent', 'leaver'])
  expect(await guestsOf('structure')).toEqual(['manager', 'agent'])

  await inStructure('usunBiuro', { strukturaId, orgId: 'polna' })
  await nextDay()
  expect(await guestsOf('structure')).toEqual([])
  // The director goes, as the manager's office has left him. 'Pani Ewa' matches no account, so the
  // job never weighs her.
  expect(await guestsOf('report')).toEqual(['agent', 'Pani Ewa'])
  // The organiser is in 'obca' by now, but the entry bears the agent's own office, 'polna', and so
  // stays with the colleagues there.
  expect(await guestsOf('leftToTeam')).toEqual(['agent'])

  // Two offices become one, the manager last.
  await move('agent', 'obca')
  // Nothing is due yet. Without the day's delay the agent would lose 'team' here, while the
  // manager is still in 'polna'.
  await server.jobs.workQueue()
  await move('manager', 'obca')
  await nextDay()
  expect(await guestsOf('team')).toEqual(['agent'])
})
