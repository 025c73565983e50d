/*
 * Calls each function of this folder as people who are not the owner and expects 403. The names
 * come from the directory, so a new function is covered without being added here.
 */
import { readdirSync } from 'node:fs'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'

const names = readdirSync(import.meta.dirname)
  .filter((file) => file.endsWith('.ts') && !file.endsWith('.test.ts'))
  .map((file) => file.replace('.ts', ''))

let server: TestServer
const people: TestPerson[] = []
beforeAll(async () => {
  server = await startTestServer()
  people.push(await server.addPerson('agent'))
  people.push(await server.addPerson('manager', { role: 'Manager Zespołu' }))
  // A title that somebody gave himself opens nothing.
  people.push(await server.addPerson('titled', { role: 'Administrator Systemu' }))
})
afterAll(() => server.close())

// The empty body shows that the caller is refused before his input is checked.
test.each([...names, 'gieldaOperator'])('nobody but the owner reaches %s', async (name) => {
  for (const person of people) expect((await server.call(person, name, {})).status).toBe(403)
})
