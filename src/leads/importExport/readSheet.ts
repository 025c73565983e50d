import { type Cells, findColumns } from './findColumns'
import { readRow } from './readRow'

/** "Razem PZU", "Suma składek:", "Wygenerowano 5.01.2026". */
const sumLabel = /^(?:razem|suma|łącznie|ogółem|podsumowanie|wygenerowano|total|generated)(?!\p{L})/iu
const companyForm = /\s(?:sp\.?\s|spółka|s\.\s?[ac]\b)/i

/** "--- z listy po Andrzeju ---" parts the rows of some lists, and "RAZEM" stands beside their sums. */
function isDivider(texts: readonly string[], { phone }: Cells): boolean {
  const isAmountOrDay = (text: string) => /^[\d\s.,:/-]+(?:zł|pln)?$/i.test(text)
  const [label = '', ...others] = texts.map((text) => text.trim()).filter((text) => !isAmountOrDay(text))
  const isSum = !phone && sumLabel.test(label) && !companyForm.test(label)
  return others.length === 0 && (isSum || (texts.length === 1 && /^[-–—=*].*[-–—=*]$/s.test(label)))
}

/** The rows of a list and what its headings told. Null without a column of names. */
export function readSheet(sheet: string[][]) {
  const columns = findColumns(sheet)
  if (!columns) return null
  const { headerRows, cellsOf } = columns
  const textsIn = (cells: string[]) => Object.values(cells).filter((cell) => cell.trim())
  const filled = sheet
    .map((cells, place) => ({ line: place + 1, cells, texts: textsIn(cells) }))
    .filter(({ line, texts }) => line > headerRows && texts.length > 0)
  // Printed lists have their headings on each page.
  const headings = textsIn(sheet[headerRows - 1]).join('\t')
  const dividers = filled.filter(
    ({ cells, texts }) => texts.join('\t') === headings || isDivider(texts, cellsOf(cells)),
  )
  const read = filled
    .filter((one) => !dividers.includes(one))
    .map(({ line, cells }) => ({ line, cells: Object.entries(cells).join('\t'), ...readRow(cellsOf(cells)) }))
    .filter(({ row }) => Object.values(row).some(Boolean))
  // Where a row's cells have moved aside, his phone stands under his name.
  const isNamed = ({ row }: (typeof read)[number]) => /\p{L}/u.test(row.name)
  const named = read.filter(isNamed)
  return {
    ...{ columns, dividers },
    nameless: read.filter((one) => !isNamed(one)),
    cut: named.filter(({ hasCutNumber }) => hasCutNumber),
    whole: named.filter(({ hasCutNumber }) => !hasCutNumber),
  }
}

export type ReadSheet = NonNullable<ReturnType<typeof readSheet>>
