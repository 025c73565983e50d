import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import PDFDocument from 'pdfkit'

const fonts = join(dirname(createRequire(import.meta.url).resolve('dejavu-fonts-ttf/package.json')), 'ttf')
const lineWidth = 30
const linesInColumn = 14
const columnsAt = [40, 310]

/** Cuts a paragraph into lines. With hyphens, a word that no longer fits is parted, as insurers print their terms. */
function linesOf(paragraph: string, isHyphenated: boolean): string[] {
  const lines = ['']
  for (const word of paragraph.split(' ')) {
    const line = lines.at(-1)!
    const room = lineWidth - line.length - 2
    const isLetters = /^\p{L}+$/u.test(word)
    if (line.length + word.length < lineWidth) lines[lines.length - 1] = line ? `${line} ${word}` : word
    else if (isHyphenated && isLetters && room >= 2 && word.length - room >= 2)
      lines.splice(-1, 1, `${line} ${word.slice(0, room)}-`, word.slice(room))
    else lines.push(word)
  }
  return lines
}

interface PrintedTerms {
  paragraphs: readonly string[]
  /** Below the columns of each page, in small letters. */
  footnote: string
  /** On the last page. Its first column is narrow, so that its words are parted too. */
  table: readonly (readonly [start: string, rest: string, value: string])[]
}

/** Insurers' terms as they are printed: two columns, a heading, a footnote and a number on every page, and a table. */
export function printTerms({ paragraphs, footnote, table }: PrintedTerms, isHyphenated: boolean): Promise<Buffer> {
  const pdf = new PDFDocument({ size: 'A4', margin: 0 }).font(join(fonts, 'DejaVuSans.ttf'))
  const parts: Buffer[] = []
  const put = (text: string, x: number, y: number, size = 9) =>
    pdf.fontSize(size).text(text, x, y, { lineBreak: false })
  const lines = paragraphs.flatMap((paragraph) => linesOf(paragraph, isHyphenated))
  const onPage = linesInColumn * columnsAt.length
  for (let start = 0; start < lines.length; start += onPage) {
    if (start > 0) pdf.addPage()
    put('Ogólne warunki ubezpieczenia', 40, 20)
    lines
      .slice(start, start + onPage)
      .forEach((line, index) =>
        put(line, columnsAt[Math.floor(index / linesInColumn)], 60 + (index % linesInColumn) * 13),
      )
    put(footnote, 40, 780, 6)
    put(String(start / onPage + 1), 290, 810)
  }
  table.forEach(([begins, rest, value], row) => {
    const y = 400 + row * 40
    put(isHyphenated ? `${begins}-` : `${begins}${rest}`, 40, y)
    put(value, 310, y)
    if (isHyphenated) put(rest, 40, y + 13)
  })
  return new Promise((resolve) => {
    pdf.on('data', (part: Buffer) => parts.push(part))
    pdf.on('end', () => resolve(Buffer.concat(parts)))
    pdf.end()
  })
}
