export type CsvValue = string | number | boolean | null | undefined

const startsLikeFormula = /^[=+\-@\t\r]/
const numberOrPhone = /^[+-]\d[\d ().,-]*$/

/** A quoted cell. Text that a spreadsheet would run as a formula gets an apostrophe in front. */
export function csvCell(value: CsvValue): string {
  const text = String(value ?? '')
  const isRisky = typeof value === 'string' && startsLikeFormula.test(text) && !numberOrPhone.test(text)
  return `"${isRisky ? "'" : ''}${text.replaceAll('"', '""')}"`
}

interface CsvOptions {
  /** Without it a spreadsheet misreads Polish letters. */
  byteOrderMark?: boolean
  lineEnd?: '\r\n' | '\n'
  endLastLine?: boolean
}

/** Cells are parted by semicolons, as Polish spreadsheets expect. */
export function csvText(
  rows: readonly (readonly CsvValue[])[],
  { byteOrderMark = true, lineEnd = '\r\n', endLastLine = false }: CsvOptions = {},
): string {
  const lines = rows.map((row) => row.map(csvCell).join(';')).join(lineEnd)
  return (byteOrderMark ? '\uFEFF' : '') + lines + (endLastLine ? lineEnd : '')
}
