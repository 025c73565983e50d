// People of a test server at their pages, for the tests of the client's handlers.
import { WebSocket } from 'ws'
import { createDatabase, type Database, setDatabaseAccount } from '@/platform/database'
import type { TestPerson, TestServer } from '@server/testing/startTestServer'
import { page } from './pageDatabase'
import { testRoot } from './testRoot'

const tabs: Database[] = []

export function openTabAs(address: string, person: TestPerson): Database {
  const db = createDatabase({ address, WebSocket })
  setDatabaseAccount(db, person)
  tabs.push(db)
  return db
}

/** Opens the page as this person, and gives what its root hands to a handler. The test mocks `@/platform/database`. */
export function openPageAs(address: string, person: TestPerson, values?: object) {
  page.db = openTabAs(address, person)
  return testRoot(person, values)
}

export function closeTabsAnd(server: TestServer): Promise<void> {
  for (const db of tabs.splice(0)) setDatabaseAccount(db, null)
  return server.close()
}
