// Stored files. Build their paths with `storagePath`; a refusal is a `UserError` that says why.
import { longestUploadMs } from '@/core/limits/fileRules'
import { languageHeader } from '@/core/texts/languages'
import { currentLanguage, translate } from '@/core/texts/text'
import { UserError } from '@/core/texts/userError'
import { minutaMs } from '@/core/time/days'
import { idToken } from './accounts/currentAccount'
import { limitedSignal } from './limitedSignal'
import { serverUrl } from './serverUrl'

/** A line that has gone silent tells nobody. By then the server has given up, too. */
const patienceMs = longestUploadMs + minutaMs

export interface UploadedFile {
  path: string
  /** Holds an unguessable key and works without signing in, until the file is deleted. */
  url: string
  /** What the server found the bytes to be. */
  type: string
  size: number
}

async function askFiles(method: string, named: Record<string, string>, body?: Blob): Promise<UploadedFile> {
  const headers = {
    [languageHeader]: currentLanguage(),
    Authorization: `Bearer ${await idToken()}`,
    ...(body && { 'Content-Type': 'application/octet-stream' }),
  }
  const address = serverUrl(`/files/stored?${new URLSearchParams(named)}`)
  const signal = limitedSignal(patienceMs)
  const response = await fetch(address, { method, headers, body, signal }).catch(() => Promise.reject(brokenOff()))
  const answer = await response.json().catch(() => null)
  // Cut off in the middle, or not from our server: what has become of the file is not known then.
  if (!answer) throw brokenOff()
  if (!response.ok) throw new UserError(answer.message ?? translate('server.ownFault'))
  return answer
}

/** As the database says it: another try may well succeed. */
function brokenOff(): UserError {
  return Object.assign(new UserError(translate('sek.database.potrzebnePolaczenie')), { code: 'unavailable' })
}

export function uploadFile(path: string, file: Blob): Promise<UploadedFile> {
  return askFiles('PUT', { path }, file)
}

export async function fileAddress(path: string): Promise<string> {
  return (await askFiles('GET', { path })).url
}

/** By its path or its address. What is already gone, or was never ours, counts as deleted. */
export async function deleteStoredFile(pathOrAddress: string): Promise<void> {
  if (!/^https?:/.test(pathOrAddress)) return void (await askFiles('DELETE', { path: pathOrAddress }))
  const key = /\/files\/([\w-]{32})\//.exec(pathOrAddress)?.[1]
  if (key) await askFiles('DELETE', { key })
}
