// Recordings that are not written out yet, kept in IndexedDB so that they outlast the page.
import { nowIso } from '@/core/time/today'
import { numberedRecords, resultOf } from './database/indexedDb'
import type { RecordedAudio } from './transcribe'

export interface KeptRecording {
  /** Missing where the browser refuses storage: it is then gone with the page. */
  id?: number
  /** What it was said about. */
  subject: string
  audio: RecordedAudio
  /** When it was said, since "tomorrow" counts from then. Missing in what was kept before it was noted. */
  saidAt?: string
  /** Its author has pressed save: it becomes an entry of its own, and waits for no field any more. */
  isSaved?: boolean
  /** It was written out when its field had gone already. */
  text?: string
}

const inStore = numberedRecords('recordings')

export async function keepRecording(subject: string, audio: RecordedAudio, isSaved?: boolean): Promise<KeptRecording> {
  const recording = { subject, audio, isSaved, saidAt: nowIso() }
  const id = await inStore('readwrite', (store) => resultOf<number>(store.add(recording)))
  return { ...recording, id }
}

/** Stores what has changed about a recording, unless somebody has written it out meanwhile. */
export async function changeRecording(
  { id }: KeptRecording,
  changes: Pick<KeptRecording, 'isSaved' | 'text'>,
): Promise<void> {
  if (id === undefined) return
  await inStore('readwrite', async (store) => {
    const stored = await resultOf<KeptRecording | undefined>(store.get(id))
    if (stored) await resultOf(store.put({ ...stored, ...changes }))
  })
}

const listeners = new Set<() => void>()

/** For whoever writes out what no field on screen waits for. */
export function hearLeftRecordings(listener: () => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

export function tellOfLeftRecording(): void {
  for (const tell of listeners) tell()
}

export async function forgetRecording({ id }: KeptRecording): Promise<void> {
  if (id !== undefined) await inStore('readwrite', (store) => resultOf(store.delete(id)))
}

/**
 * Every page of this device may find the same recording, and so may a card and what works behind it. One at a time has
 * it; for whoever comes when it is written out already, there is nothing left to do.
 */
export async function whileKept<Result>(
  recording: KeptRecording,
  work: (kept: KeptRecording) => Promise<Result>,
): Promise<Result | undefined> {
  const { id } = recording
  if (id === undefined) return work(recording)
  async function workIfKept() {
    const found = await inStore('readonly', (store) => resultOf<KeptRecording[]>(store.getAll(id)))
    if (!found) return work(recording)
    return found[0] && work(found[0])
  }
  // Missing in old browsers.
  const locks = navigator.locks as LockManager | undefined
  return locks ? locks.request(`kelvo recording ${id}`, workIfKept) : workIfKept()
}

export async function keptRecordings(): Promise<KeptRecording[]> {
  return (await inStore('readonly', (store) => resultOf<KeptRecording[]>(store.getAll()))) ?? []
}
