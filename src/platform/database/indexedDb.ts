// IndexedDB with promises.

export function resultOf<T>(request: IDBRequest): Promise<T> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result as T)
    request.onerror = () => reject(request.error)
  })
}

/** Settles when the transaction is over. `work` may await requests of this transaction and nothing else. */
export async function completed<R>(tx: IDBTransaction, work: (tx: IDBTransaction) => R | Promise<R>): Promise<R> {
  const over = new Promise((resolve, reject) => {
    tx.oncomplete = resolve
    tx.onabort = () => reject(tx.error ?? new Error('The transaction was given up'))
  })
  const attempt = async () => {
    try {
      return await work(tx)
    } catch (error) {
      // A request that fails has ended its transaction; after any other fault half of the work would be stored.
      if (tx.error) throw tx.error
      tx.abort()
      throw error
    }
  }
  const [result] = await Promise.all([attempt(), over])
  return result
}

/** Some browsers neither open a database nor say that they won't. */
const openingPatience = 5000

export function openIndexedDb(
  name: string,
  version: number,
  setUp: (database: IDBDatabase) => void,
): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open(name, version)
    const timer = setTimeout(() => reject(new Error(`${name} does not open`)), openingPatience)
    request.onupgradeneeded = () => setUp(request.result)
    resultOf<IDBDatabase>(request)
      .then((database) => {
        database.onversionchange = () => database.close()
        resolve(database)
      }, reject)
      .finally(() => clearTimeout(timer))
  })
}

/** A list of numbered records in a database of its own. Gives nothing where the browser refuses storage. */
export function numberedRecords(listName: string) {
  return async function inStore<Result>(
    mode: IDBTransactionMode,
    work: (store: IDBObjectStore) => Promise<Result>,
  ): Promise<Result | undefined> {
    try {
      const database = await openIndexedDb(`kelvo:${listName}`, 1, (created) => {
        created.createObjectStore(listName, { keyPath: 'id', autoIncrement: true })
      })
      return await completed(database.transaction(listName, mode), (tx) => work(tx.objectStore(listName))).finally(() =>
        database.close(),
      )
    } catch {
      return undefined
    }
  }
}
