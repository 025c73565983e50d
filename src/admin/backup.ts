// The whole system's records in one file, and back. Logins and stored files are not in it.
import { documentId, limitTo, orderBy, type Path, type Stored, where } from '@/core/database/documents'
import {
  auditLogsCollection,
  dataPath,
  globalCalendarCollection,
  leadsCollection,
  messagesCollection,
  organizationsCollection,
  personalNotesCollection,
  usersCollection,
} from '@/core/paths'
import { translate } from '@/core/text'
import { dzisIso, nowIso } from '@/core/time/today'
import { UserError } from '@/core/userError'
import { logSystemEvent } from '@/platform/addAuditEntry'
import { db, readList } from '@/platform/database'
import { saveFile } from '@/platform/saveFile'
import { askAdmin } from './adminCall'

const exportVersion = 3
const recordsInRead = 200
const recordsInWrite = 200
/** The server takes no more than 20 MB, and a letter may have three bytes. */
const lettersInWrite = 5_000_000

type BackupRecord = Stored<object>

const sections: Record<string, Path> = {
  organizations: [organizationsCollection],
  users: dataPath(usersCollection),
  leads: [leadsCollection],
  messages: dataPath(messagesCollection),
  globalEvents: dataPath(globalCalendarCollection),
  personalNotes: dataPath(personalNotesCollection),
  auditLogs: [auditLogsCollection],
}

/** In blocks, so that one long list holds up nobody else. */
async function* pagesOf(collection: Path): AsyncGenerator<BackupRecord[]> {
  let page: BackupRecord[] = []
  do {
    const isAhead = where(documentId, '>', page.at(-1)?.id ?? '')
    page = await readList<object>(db, collection, [isAhead, orderBy(documentId), limitTo(recordsInRead)])
    if (page.length > 0) yield page
  } while (page.length === recordsInRead)
}

export async function onGlobalBackup(onProgress: (section: string) => void = () => {}): Promise<void> {
  // Written in pieces: the text of a large system, or of its clients alone, would not fit into one.
  const pieces: BlobPart[] = [`{"timestamp":${JSON.stringify(nowIso())},"exportVersion":${exportVersion}`]
  for (const [name, path] of Object.entries(sections)) {
    onProgress(name)
    pieces.push(`,${JSON.stringify(name)}:[\n`)
    let separator = ''
    for await (const page of pagesOf(path)) {
      pieces.push(new Blob([separator, page.map((record) => JSON.stringify(record)).join(',\n')]))
      separator = ',\n'
    }
    pieces.push(']')
  }
  saveFile(`FULL_BACKUP_KELVO_${dzisIso()}.json`, new Blob([...pieces, '}'], { type: 'application/json' }))
  await logSystemEvent('info', 'BACKUP_DOWNLOAD', 'Pobrano PEŁNY backup (wersja 3.0).')
}

export type Backup = Record<string, BackupRecord[]>

/** Refuses a file that is no backup before anything is written. */
export function readBackup(text: string): Backup {
  const malformed = () => new UserError(translate('sek.SuperAdminDashboard.toNieKopia'))
  let file: Record<string, unknown>
  try {
    file = JSON.parse(text)
  } catch {
    throw malformed()
  }
  const { exportVersion: version } = file ?? {}
  if (typeof version !== 'number' || version < 1 || version > exportVersion || !(file.leads || file.users))
    throw malformed()
  const found: Backup = {}
  for (const name of Object.keys(sections)) {
    const records = file[name] ?? (name === 'organizations' ? file.companies : undefined)
    if (records === undefined) continue
    const isSound = (record: unknown) =>
      !!record && typeof (record as BackupRecord).id === 'string' && !!(record as BackupRecord).id
    if (!Array.isArray(records) || !records.every(isSound)) throw malformed()
    found[name] = records
  }
  return found
}

export function inParts(records: readonly BackupRecord[]): BackupRecord[][] {
  const parts: BackupRecord[][] = []
  let letters = 0
  for (const record of records) {
    const { length } = JSON.stringify(record)
    letters += length
    const last = parts.at(-1)
    if (last && last.length < recordsInWrite && letters <= lettersInWrite) {
      last.push(record)
    } else {
      parts.push([record])
      letters = length
    }
  }
  return parts
}

export async function restoreBackup(backup: Backup, onProgress: (done: number, all: number) => void): Promise<number> {
  const parts = Object.entries(backup).flatMap(([sekcja, records]) =>
    inParts(records).map((rekordy) => ({ sekcja, rekordy })),
  )
  const all = parts.reduce((sum, { rekordy }) => sum + rekordy.length, 0)
  let done = 0
  for (const [index, part] of parts.entries()) {
    await askAdmin('przywrocKopie', { exportVersion, ...part, ostatnia: index === parts.length - 1 })
    done += part.rekordy.length
    onProgress(done, all)
  }
  return done
}
