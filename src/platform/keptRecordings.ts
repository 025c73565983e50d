// Recordings that are not written out yet, kept in IndexedDB so that they outlast the page.
import { nowIso } from '@/core/time/today'
import { completed, openIndexedDb, resultOf } from './database/indexedDb'
import type { RecordedAudio } from './transcribe'

export interface KeptRecording {
  /** Missing where the browser refuses storage: it is then gone with the page. */
  id?: number
  /** What it was said about. */
  subject: string
  audio: RecordedAudio
  /** When it was said, since "tomorrow" counts from then. Missing in what was kept before it was noted. */
  saidAt?: string
}

const storeName = 'recordings'

async function inStore<Result>(
  mode: IDBTransactionMode,
  work: (store: IDBObjectStore) => Promise<Result>,
): Promise<Result | undefined> {
  try {
    const database = await openIndexedDb('kelvo:recordings', 1, (created) => {
      created.createObjectStore(storeName, { keyPath: 'id', autoIncrement: true })
    })
    return await completed(database.transaction(storeName, mode), (tx) => work(tx.objectStore(storeName))).finally(() =>
      database.close(),
    )
  } catch {
    return undefined
  }
}

export async function keepRecording(subject: string, audio: RecordedAudio): Promise<KeptRecording> {
  const recording = { subject, audio, saidAt: nowIso() }
  const id = await inStore('readwrite', (store) => resultOf<number>(store.add(recording)))
  return { ...recording, id }
}

export async function forgetRecording({ id }: KeptRecording): Promise<void> {
  if (id !== undefined) await inStore('readwrite', (store) => resultOf(store.delete(id)))
}

/**
 * Every page of this device may find the same recording, and so may a card and what works behind it. One at a time has
 * it; for whoever comes when it is written out already, there is nothing left to do.
 */
export async function whileKept<Result>(
  { id }: KeptRecording,
  work: () => Promise<Result>,
): Promise<Result | undefined> {
  if (id === undefined) return work()
  async function workIfKept() {
    const isGone = await inStore('readonly', async (store) => (await resultOf(store.count(id))) === 0)
    return isGone ? undefined : work()
  }
  // Missing in old browsers.
  const locks = navigator.locks as LockManager | undefined
  return locks ? locks.request(`kelvo recording ${id}`, workIfKept) : workIfKept()
}

export async function keptRecordings(): Promise<KeptRecording[]> {
  return (await inStore('readonly', (store) => resultOf<KeptRecording[]>(store.getAll()))) ?? []
}
