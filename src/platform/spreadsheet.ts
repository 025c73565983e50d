// Reads and writes spreadsheets. The library is heavy and loads on first use.
import type { CellObject } from '@e965/xlsx'
import { explainMissingCode } from './missingCode'

export const spreadsheetType = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'

export interface Sheet {
  name: string
  rows: (string | number)[][]
  /** In characters. */
  columnWidths?: number[]
}

/** The first sheet of an XLSX, XLS or CSV file, as the texts that its cells show. Empty rows keep their place. */
export async function readFirstSheet(file: Blob): Promise<string[][]> {
  const { read, utils } = await import('@e965/xlsx').catch(explainMissingCode)
  const bytes = new Uint8Array(await file.arrayBuffer())
  const readCsv = (csv: string) => read(csv, { type: 'string', raw: true, FS: separatorOf(csv) })
  // `raw` keeps a CSV's cells as typed: a number would lose its leading zero or its plus, a date its form.
  const book = isWorkbook(bytes) ? read(bytes, { dateNF: 'yyyy-mm-dd' }) : readCsv(decodeCsv(bytes))
  const sheet = book.Sheets[book.SheetNames[0]]
  for (const cell of Object.values(sheet) as CellObject[]) if (isCutShort(cell)) cell.w = String(cell.v)
  return utils.sheet_to_json(sheet, { header: 1, raw: false, defval: '', range: 0 })
}

/** A phone number with its prefix is shown as "4.85015E+13", while the cell still holds it whole. */
function isCutShort({ t, v, w }: CellObject): boolean {
  return t === 'n' && Number.isSafeInteger(v) && /E\+/i.test(w ?? '')
}

/** The separator is what parts the header's cells: notes further down may be full of commas. */
function separatorOf(csv: string): string {
  const header = /^(?:"[^"]*"|[^"\r\n])*/.exec(csv)?.[0].replace(/"[^"]*"/g, '') ?? ''
  const countOf = (mark: string) => header.split(mark).length
  return [';', ',', '\t'].reduce((most, mark) => (countOf(mark) > countOf(most) ? mark : most))
}

function isWorkbook([first, second]: Uint8Array): boolean {
  return (first === 0x50 && second === 0x4b) || (first === 0xd0 && second === 0xcf)
}

/** What is no UTF-8 was saved by a Polish spreadsheet in its own code page. */
export function decodeCsv(bytes: Uint8Array): string {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return new TextDecoder('windows-1250').decode(bytes)
  }
}

/** An XLSX file. Texts stay texts, so none can run as a formula. */
export async function writeWorkbook(sheets: Sheet[]): Promise<Blob> {
  const { utils, write } = await import('@e965/xlsx').catch(explainMissingCode)
  const book = utils.book_new()
  for (const { name, rows, columnWidths } of sheets) {
    const sheet = utils.aoa_to_sheet(rows)
    sheet['!cols'] = columnWidths?.map((wch) => ({ wch }))
    utils.book_append_sheet(book, sheet, name)
  }
  return new Blob([write(book, { type: 'array', bookType: 'xlsx', compression: true })], { type: spreadsheetType })
}
