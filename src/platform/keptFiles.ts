// Files that are not sent yet, kept in IndexedDB: a photo from the app's camera is nowhere else.
import { errorCode } from '@/core/texts/userError'
import { numberedRecords, resultOf } from './database/indexedDb'

export interface KeptFile {
  /** Missing where the browser refuses storage. */
  id?: number
  /** Whose it is, and what it belongs to. */
  subject: string
  file: File
}

const inStore = numberedRecords('files')

/** Those that this page is just sending: nobody is to send them a second time. */
const underWay = new Set<number>()

const listeners = new Set<() => void>()

/** For whoever names the unsent ones: several may be on their way at once, also from a card that was closed. */
export function hearEndedSendings(listener: () => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

export async function keepFile(subject: string, file: File): Promise<KeptFile> {
  const id = await inStore('readwrite', (store) => resultOf<number>(store.add({ subject, file })))
  return { id, subject, file }
}

export async function forgetFile({ id }: KeptFile): Promise<void> {
  if (id !== undefined) await inStore('readwrite', (store) => resultOf(store.delete(id)))
}

/** It stays here only where the connection has broken off, to be sent again. */
export async function sendKept<Result>(kept: KeptFile, send: () => Promise<Result>): Promise<Result> {
  const { id = 0 } = kept
  underWay.add(id)
  try {
    const result = await send()
    await forgetFile(kept)
    return result
  } catch (error) {
    if (errorCode(error) !== 'unavailable') await forgetFile(kept)
    throw error
  } finally {
    underWay.delete(id)
    for (const tell of listeners) tell()
  }
}

export async function forgetFiles(about: string): Promise<void> {
  await Promise.all((await unsentFiles(about)).map(forgetFile))
}

/** Of a subject, or of all that begin with it. */
export async function unsentFiles(about: string): Promise<KeptFile[]> {
  const all = (await inStore('readonly', (store) => resultOf<KeptFile[]>(store.getAll()))) ?? []
  return all.filter(({ id = 0, subject }) => `${subject} `.startsWith(`${about} `) && !underWay.has(id))
}
