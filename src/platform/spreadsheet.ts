// Reads and writes spreadsheets. The library is heavy and loads on first use.
import type { CellObject } from '@e965/xlsx'
import type { LanguageCode } from '@/core/texts/languages'
import { remembered } from '@/core/texts/remembered'
import { currentLanguage } from '@/core/texts/text'
import { explainMissingCode } from './missingCode'

export const spreadsheetType = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'

export interface Sheet {
  name: string
  rows: (string | number)[][]
  /** In characters. */
  columnWidths?: number[]
}

/**
 * The first sheet of an XLSX, XLS or CSV file, as the texts that its cells show; days as `YYYY-MM-DD`. Empty rows keep their
 * place. A sheet may claim a million rows and columns, so only cells that are there are read, and the others are holes.
 */
export async function readFirstSheet(file: Blob): Promise<string[][]> {
  return (await readSheets(file)).rows
}

/** The first sheet, and the names of others that hold something. */
export async function readSheets(file: Blob): Promise<{ rows: string[][]; otherSheets: string[] }> {
  const { read, SSF, utils } = await import('@e965/xlsx').catch(explainMissingCode)
  const bytes = new Uint8Array(await file.arrayBuffer())
  const readCsv = (csv: string) => read(csv, { type: 'string', raw: true, dense: true, FS: separatorOf(csv) })
  // `raw` keeps a CSV's cells as typed: a number would lose its leading zero or its plus, a date its form.
  const book = isWorkbook(bytes) ? read(bytes, { dense: true, cellNF: true }) : readCsv(decodeCsv(bytes))
  const dates = { date1904: book.Workbook?.WBProps?.date1904 }
  const textOf = (cell: CellObject) => {
    if (cell.v === undefined || cell.t === 'e' || cell.t === 'z') return ''
    if (cell.t !== 'n') return cell.w ?? String(cell.v)
    if (holdsDay(cell)) return SSF.format(/h/i.test(String(cell.z)) ? 'yyyy-mm-dd hh:mm' : 'yyyy-mm-dd', cell.v, dates)
    return isCutShort(cell) ? String(cell.v) : (cell.w ?? utils.format_cell(cell))
  }
  const [first = [], ...others] = book.SheetNames.map((name) => book.Sheets[name]['!data'] ?? [])
  const rows = Array.from(first, (cells) => {
    const row: string[] = []
    for (const place of Object.keys(cells ?? [])) row[Number(place)] = textOf(cells[Number(place)])
    return row
  })
  const isFilled = (_name: string, place: number) =>
    others[place].some((cells) => cells?.some((cell) => cell && textOf(cell).trim()))
  return { rows, otherSheets: book.SheetNames.slice(1).filter(isFilled) }
}

/** A phone number with its prefix is shown as "4.85015E+13", while the cell still holds it whole. */
function isCutShort({ v, w }: CellObject): boolean {
  return Number.isSafeInteger(v) && /E\+/i.test(w ?? '')
}

/** Some formats for dates cannot be shown, and others leave out the century. */
function holdsDay({ z, v }: CellObject): boolean {
  const letters = String(z ?? '').replace(/"[^"]*"|\\.|\[[^\]]*\]|General/gi, '')
  return /y/i.test(letters) && /[md]/i.test(letters) && Number(v) >= 1
}

/** The separator is what parts the header's cells: notes further down may be full of commas, and so may a title above it. */
function separatorOf(csv: string): string {
  const lines = csv.slice(0, 20_000).match(/(?:"[^"]*"|[^"\r\n])+/g) ?? []
  const [first = '', ...others] = lines.slice(0, 10).map((line) => line.replace(/"[^"]*"/g, ''))
  const countOf = (line: string, mark: string) => line.split(mark).length
  const markOf = (line: string) =>
    [';', ',', '\t'].reduce((most, mark) => (countOf(line, mark) > countOf(line, most) ? mark : most))
  // A title's commas don't come again in the line below it.
  const isTitle = others.length > 0 && !others[0].includes(markOf(first))
  const header = isTitle && others.find((line) => countOf(line, markOf(line)) > 2)
  return markOf(header || first)
}

function isWorkbook([first, second]: Uint8Array): boolean {
  return (first === 0x50 && second === 0x4b) || (first === 0xd0 && second === 0xcf)
}

/** In which code page spreadsheets save, and by which letters it is known. Of two that fit equally, the first counts. */
const codePages: [page: string, letters: RegExp, language: LanguageCode][] = [
  ['windows-1250', /[ąćęłńóśźż]/gi, 'pl'],
  ['windows-1250', /[áčďéěíňóřšťúůýž]/gi, 'cz'],
  ['windows-1250', /[áäčďéíĺľňóôŕšťúýž]/gi, 'sk'],
  ['windows-1250', /[áéíóöőúüű]/gi, 'hu'],
  ['windows-1250', /[ăâîşţ]/gi, 'ro'],
  ['windows-1252', /[áéíñóúü]/gi, 'es'],
  ['windows-1252', /[àâçèéêëîïôœùû]/gi, 'fr'],
  ['windows-1252', /[àèéìòù]/gi, 'it'],
  ['windows-1254', /[çğıöşüİ]/gi, 'tr'],
]

const countOf = (text: string, known: RegExp) => text.match(known)?.length ?? 0

/** The letters tell it, whoever reads the list: a Polish office has Ukrainian ones too. */
function decodeCodePage(bytes: Uint8Array): string {
  const decoded = remembered((page) => new TextDecoder(page).decode(bytes))
  const polish = decoded('windows-1250')
  if (!/[^\P{L}a-ząćęłńóśźż]/iu.test(polish)) return polish
  const cyrillic = decoded('windows-1251')
  // Only in another alphabet has a word no letter in common with English.
  const ownWords = countOf(cyrillic, /(?<!\p{L})\p{Script=Cyrillic}{2,}(?!\p{L})/gu)
  if (ownWords > countOf(cyrillic, /[a-z]\p{Script=Cyrillic}|\p{Script=Cyrillic}[a-z]/giu)) {
    const greek = decoded('windows-1253')
    // The commonest letters of the one are rare in the other.
    return countOf(greek, /[αιοάίό]/gi) > countOf(cyrillic, /[аио]/gi) ? greek : cyrillic
  }
  const ofReader = codePages.filter(([, , language]) => language === currentLanguage())
  const [text] = [codePages[0], ...ofReader, ...codePages]
    .map(([page, letters]): [string, number] => [decoded(page), countOf(decoded(page), letters)])
    .reduce((best, one) => (one[1] > best[1] ? one : best))
  return text
}

/** What is no UTF-8 was saved as "Unicode text", or in a code page. */
function decodeCsv(bytes: Uint8Array): string {
  const mark = (bytes[0] << 8) | bytes[1]
  if (mark === 0xfffe) return new TextDecoder('utf-16le').decode(bytes)
  if (mark === 0xfeff) return new TextDecoder('utf-16be').decode(bytes)
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return decodeCodePage(bytes)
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
