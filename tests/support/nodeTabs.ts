// Clients of the database in Node. Tabs of one device share its storage.
import 'fake-indexeddb/auto'
import { WebSocket } from 'ws'
import type { Constraint, DatabaseError, Path } from '@/core/database/documents'
import { createDatabase, listenList, setDatabaseAccount, type Database, type ListDelivery } from '@/platform/database'

/** Without a device nothing is stored. */
export function openTab(address: string, uid: string, device?: string, token = uid): Database {
  const db = createDatabase({ address, storageName: device, WebSocket })
  setDatabaseAccount(db, { uid, token })
  return db
}

export function closeTab(db: Database): void {
  setDatabaseAccount(db, null)
}

export interface Watched<T> {
  last?: ListDelivery<T>
  error?: DatabaseError
  stop(): void
}

export function watchList<T>(
  db: Database,
  collection: Path,
  constraints: readonly Constraint[] = [],
  onDelivery?: (delivery: ListDelivery<T>) => void,
): Watched<T> {
  const take = (delivery: ListDelivery<T>) => {
    watched.last = delivery
    onDelivery?.(delivery)
  }
  const watched: Watched<T> = {
    stop: listenList(db, collection, constraints, take, (error) => (watched.error = error)),
  }
  return watched
}
