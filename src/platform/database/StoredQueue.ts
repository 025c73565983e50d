// One account's unsent writes in IndexedDB, in their order. Nothing but the server's answer takes one out.
import type { Entry } from '@/core/database/wire'
import { logStorageRefused } from './errors'
import { completed, openIndexedDb, resultOf } from './indexedDb'

export class StoredQueue {
  private database: IDBDatabase | null = null

  get isOpen(): boolean {
    return this.database !== null
  }

  async open(name: string): Promise<void> {
    const before = this.database
    try {
      const database = await openIndexedDb(name, 1, (created) => {
        created.createObjectStore('entries', { autoIncrement: true }).createIndex('id', 'id', { unique: true })
      })
      // Meanwhile another write has opened it, or a sign-out has closed it.
      if (this.database !== before) return database.close()
      // Once another tab deletes it, it is not opened again.
      database.onversionchange = () => this.close()
      this.database = database
    } catch (error) {
      logStorageRefused(error)
    }
  }

  close(): void {
    this.database?.close()
    this.database = null
  }

  /** Says whether they are safe on the device: all of them, or none. */
  async add(entries: readonly Entry[]): Promise<boolean> {
    const added = await this.run('readwrite', 'strict', (store) => entries.map((entry) => store.add(entry)))
    return added !== undefined
  }

  async all(): Promise<Entry[]> {
    return (await this.run('readonly', 'relaxed', (store) => resultOf<Entry[]>(store.getAll()))) ?? []
  }

  /** An entry that stays by mishap is sent once more, and gets the same answer. */
  async remove(ids: readonly string[]): Promise<void> {
    await this.run('readwrite', 'relaxed', async (store) => {
      const keyOf = (id: string) => resultOf<IDBValidKey | undefined>(store.index('id').getKey(id))
      for (const key of await Promise.all(ids.map(keyOf))) if (key !== undefined) store.delete(key)
    })
  }

  private async run<R>(
    mode: IDBTransactionMode,
    durability: IDBTransactionDurability,
    work: (store: IDBObjectStore) => R | Promise<R>,
  ): Promise<R | undefined> {
    try {
      const tx = await this.begin(mode, durability)
      return tx && (await completed(tx, () => work(tx.objectStore('entries'))))
    } catch {
      return undefined
    }
  }

  /** An iPhone ends the storage of a page that sleeps, and gives it back to whoever opens it anew. */
  private async begin(mode: IDBTransactionMode, durability: IDBTransactionDurability) {
    const begin = () => this.database?.transaction('entries', mode, { durability })
    try {
      return begin()
    } catch {
      await this.open(this.database!.name)
      return begin()
    }
  }
}
