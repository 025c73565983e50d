// People of a test server at their pages, for the tests of the client's handlers.
import { WebSocket } from 'ws'
import { createDatabase, type Database, setDatabaseAccount } from '@/platform/database'
import type { TestPerson, TestServer } from '@server/testing/startTestServer'

const tabs: Database[] = []

export function openTabAs(address: string, person: TestPerson): Database {
  const db = createDatabase({ address, WebSocket })
  setDatabaseAccount(db, person)
  tabs.push(db)
  return db
}

export function closeTabsAnd(server: TestServer): Promise<void> {
  for (const db of tabs.splice(0)) setDatabaseAccount(db, null)
  return server.close()
}
