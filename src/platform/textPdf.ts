// Plain text as a PDF on A4 pages, measured in millimetres. The library is heavy and loads on first use.
import type { PDFFont } from '@cantoo/pdf-lib'
import boldFont from 'dejavu-fonts-ttf/ttf/DejaVuSans-Bold.ttf?url'
import regularFont from 'dejavu-fonts-ttf/ttf/DejaVuSans.ttf?url'
import { explainMissingCode } from './missingCode'

export interface PdfParagraph {
  text: string
  /** In points. */
  size: number
  bold?: boolean
  /** In millimetres, as the gap. */
  indent?: number
  gapAfter?: number
}

const pointsPerMm = 72 / 25.4
const sheet = { left: 14, width: 182, firstLine: 20, top: 18, lastLine: 280 }

/** The fonts built into PDF readers have no Polish letters, so the page brings the server's own. */
export async function writeTextPdf(paragraphs: readonly PdfParagraph[]): Promise<Blob> {
  const load = Promise.all([import('@cantoo/pdf-lib'), import('fontkit')])
  const [{ PageSizes, PDFDocument }, fontkit] = await load.catch(explainMissingCode)
  const pdf = await PDFDocument.create()
  pdf.registerFontkit(fontkit)
  const [regular, heavy] = await Promise.all(
    [regularFont, boldFont].map(async (url) => {
      const answer = await fetch(url)
      if (!answer.ok) throw new Error(`${url}: ${answer.status}`)
      return pdf.embedFont(await answer.arrayBuffer(), { subset: true })
    }),
  )
  const printable = new Set(regular.getCharacterSet())
  const [regularWidth, heavyWidth] = [regular, heavy].map(letterWidths)
  let page = pdf.addPage(PageSizes.A4)
  let y = sheet.firstLine

  for (const { text, size, bold, indent = 0, gapAfter = 0 } of paragraphs) {
    const font = bold ? heavy : regular
    const widthOf = bold ? heavyWidth : regularWidth
    const fits = (line: string) => widthOf(line) * size <= (sheet.width - indent) * pointsPerMm
    const known = text
      .normalize('NFC')
      .replace(/[^\s]/gu, (letter) => (printable.has(letter.codePointAt(0)!) ? letter : ''))
    for (const line of wrapText(known, fits)) {
      if (y > sheet.lastLine) {
        page = pdf.addPage(PageSizes.A4)
        y = sheet.top
      }
      const x = (sheet.left + indent) * pointsPerMm
      page.drawText(line, { font, size, x, y: page.getHeight() - y * pointsPerMm })
      y += size > 11 ? 7 : 6
    }
    y += gapAfter
  }
  return new Blob([new Uint8Array(await pdf.save())], { type: 'application/pdf' })
}

/** The width of a line at size 1. Each letter is measured once: to set whole lines again and again takes long. */
function letterWidths(font: PDFFont): (line: string) => number {
  const widths = new Map<string, number>()
  return (line) => {
    let sum = 0
    for (const letter of line) {
      const width = widths.get(letter) ?? font.widthOfTextAtSize(letter, 1)
      widths.set(letter, width)
      sum += width
    }
    return sum
  }
}

/** Breaks between words, and inside a word that is longer than a line. */
export function wrapText(text: string, fits: (line: string) => boolean): string[] {
  return text.split(/\r?\n/).flatMap((given) => {
    const lines: string[] = []
    let line = ''
    for (const letter of given.replace(/\p{Cc}/gu, ' ')) {
      if (!fits(line + letter)) {
        const blank = (line + letter).lastIndexOf(' ')
        const end = blank > 0 ? blank : line.length
        lines.push(line.slice(0, end))
        line = (line + letter).slice(end).trimStart()
      } else line += letter
    }
    return [...lines, line]
  })
}
