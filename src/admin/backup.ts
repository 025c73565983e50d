// The system's records in one file, and back. What is in it, each collection's `lifecycle` says.
import type { Stored } from '@/core/database/documents'
import { translate } from '@/core/texts/text'
import { dzisIso, nowIso } from '@/core/time/today'
import { UserError } from '@/core/texts/userError'
import { logSystemEvent } from '@/platform/addAuditEntry'
import { saveFile } from '@/platform/saveFile'
import { askAdmin } from './adminCall'

const exportVersion = 3
const recordsInWrite = 200
/** The server takes no more than 20 MB, and a letter may have three bytes. */
const lettersInWrite = 5_000_000

type BackupRecord = Stored<{ orgId?: unknown; leadId?: unknown; isSystemHidden?: unknown }>

/** In blocks, so that one long list holds up nobody else. */
async function* pagesOf(sekcja: string): AsyncGenerator<BackupRecord[]> {
  for (let po = ''; ;) {
    const { rekordy = [] } = await askAdmin<{ rekordy: BackupRecord[] }>('kopiaZapasowa', { sekcja, po })
    if (rekordy.length === 0) return
    yield rekordy
    po = rekordy.at(-1)!.id
  }
}

export async function sectionNames(): Promise<string[]> {
  return (await askAdmin<{ sekcje: string[] }>('kopiaZapasowa')).sekcje ?? []
}

export async function onGlobalBackup(onProgress: (section: string) => void = () => {}): Promise<void> {
  // Written in pieces: the text of a large system, or of its clients alone, would not fit into one.
  const pieces: BlobPart[] = [`{"timestamp":${JSON.stringify(nowIso())},"exportVersion":${exportVersion}`]
  for (const name of await sectionNames()) {
    onProgress(name)
    pieces.push(`,${JSON.stringify(name)}:[\n`)
    let separator = ''
    for await (const page of pagesOf(name)) {
      pieces.push(new Blob([separator, page.map((record) => JSON.stringify(record)).join(',\n')]))
      separator = ',\n'
    }
    pieces.push(']')
  }
  saveFile(`FULL_BACKUP_KELVO_${dzisIso()}.json`, new Blob([...pieces, '}'], { type: 'application/json' }))
  await logSystemEvent('info', 'BACKUP_DOWNLOAD', 'Pobrano PEŁNY backup (wersja 3.0).')
}

export type Backup = Record<string, BackupRecord[]>

/** Refuses a file that is no backup before anything is written. What else older files hold is left out. */
export function readBackup(text: string, sections: readonly string[]): Backup {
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
  for (const name of sections) {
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

interface Part {
  sekcja: string
  rekordy: BackupRecord[]
}

export interface Comparison {
  /** Where something would return. */
  parts: Part[]
  /** How much of each section. */
  returning: Record<string, number>
  stored: number
}

type OnProgress = (done: number, all: number) => void

/** What a restore would bring back, and how much would stay as it is. */
export async function compareBackup(backup: Backup, onProgress: OnProgress): Promise<Comparison> {
  const parts = Object.entries(backup).flatMap(([sekcja, records]) =>
    inParts(records).map((rekordy) => ({ sekcja, rekordy })),
  )
  const found: Comparison = { parts: [], returning: {}, stored: 0 }
  for (const [index, { sekcja, rekordy }] of parts.entries()) {
    const ids = rekordy.map(({ id, orgId, leadId, isSystemHidden }) => ({ id, orgId, leadId, isSystemHidden }))
    const question = { exportVersion, sekcja, rekordy: ids, tylkoPolicz: true }
    const { jest = 0, wraca = 0 } = await askAdmin<{ jest: number; wraca: number }>('przywrocKopie', question)
    found.stored += jest
    if (wraca > 0) {
      found.returning[sekcja] = (found.returning[sekcja] ?? 0) + wraca
      found.parts.push(parts[index])
    }
    onProgress(index + 1, parts.length)
  }
  return found
}

export async function restoreMissing({ parts }: Comparison, onProgress: OnProgress): Promise<void> {
  for (const [index, part] of parts.entries()) {
    await askAdmin('przywrocKopie', { exportVersion, ...part, ostatnia: index === parts.length - 1 })
    onProgress(index + 1, parts.length)
  }
}
