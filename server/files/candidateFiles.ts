// What candidates send to an office. No folder of `folders/` leads here: only recruitment's functions reach a byte.
import { unzipSync } from 'fflate'
import { fileLimits } from '@/core/limits/fileRules'
import { storagePath } from '@/core/database/paths'
import { pdfRunsCode } from './pdfRunsCode'
import { typeOfBytes, unknownType } from './typeOfBytes'

/** Begins the paths of all files of a candidate. */
export function candidateFilesOf(candidateId: string): string {
  return `${storagePath('kandydaci', candidateId)}/`
}

export function candidateFilePath(candidateId: string, fileId: string): string {
  return candidateFilesOf(candidateId) + storagePath(fileId)
}

export type FileFault =
  | 'plik_za_duzy'
  | 'plik_uszkodzony'
  | 'typ_niedozwolony'
  | 'zip_nie_docx'
  | 'pdf_aktywna_tresc'
  | 'docx_makra'

const shortNames: Record<string, string> = {
  'application/pdf': 'PDF',
  'application/vnd.openxmlformats-officedocument.wordprocessingml.document': 'DOCX',
  'image/jpeg': 'JPG',
  'image/png': 'PNG',
}

/** What every whole file of the type holds near its end. */
const endings: Record<string, string> = { 'application/pdf': '%%EOF', 'image/jpeg': '\xff\xd9', 'image/png': 'IEND' }

const runsInWord = /vbaProject|vbaData|\/embeddings\/|\/activeX\//i

export function shortTypeName(type: string): string {
  return shortNames[type] ?? ''
}

/** Why a file is not taken, judged by its bytes and not by its name; null when it is. */
export async function candidateFileFault(name: string, bytes: Buffer): Promise<FileFault | null> {
  if (bytes.length > fileLimits.candidateFile.maxBytes) return 'plik_za_duzy'
  if (bytes.length === 0) return 'plik_uszkodzony'
  if (bytes.toString('latin1', 0, 2) === 'PK') return wordFileFault(bytes)

  const type = typeOfBytes(bytes)
  // A document whose first bytes are lost is still named as one.
  if (type === unknownType && /\.(pdf|docx|jpe?g|png)$/i.test(name)) return 'plik_uszkodzony'
  if (!(type in endings)) return 'typ_niedozwolony'
  if (!bytes.includes(Buffer.from(endings[type], 'latin1'))) return 'plik_uszkodzony'
  return (await pdfRunsCode(bytes)) ? 'pdf_aktywna_tresc' : null
}

function wordFileFault(bytes: Buffer): FileFault | null {
  const names: string[] = []
  try {
    // Only the list of what is inside: nothing is unpacked.
    unzipSync(bytes, { filter: ({ name }) => !names.push(name) })
  } catch {
    return 'plik_uszkodzony'
  }
  if (!names.includes('word/document.xml')) return 'zip_nie_docx'
  return names.some((name) => runsInWord.test(name)) ? 'docx_makra' : null
}
