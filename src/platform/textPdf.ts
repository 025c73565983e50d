// Plain text as a PDF on A4 pages, measured in millimetres. The library is heavy and loads on first use.
import { toPdfAscii } from '@/core/foldText'
import { explainMissingCode } from './missingCode'

export interface PdfParagraph {
  text: string
  /** In points. */
  size: number
  bold?: boolean
  gapAfter?: number
}

const pointsPerMm = 72 / 25.4
const sheet = { left: 14, width: 182, firstLine: 20, top: 18, lastLine: 280 }

/** The built-in font has no Polish letters, so the text loses its marks. */
export async function writeTextPdf(paragraphs: readonly PdfParagraph[]): Promise<Blob> {
  const { PageSizes, PDFDocument, StandardFonts } = await import('pdf-lib').catch(explainMissingCode)
  const pdf = await PDFDocument.create()
  const regular = pdf.embedStandardFont(StandardFonts.Helvetica)
  const heavy = pdf.embedStandardFont(StandardFonts.HelveticaBold)
  let page = pdf.addPage(PageSizes.A4)
  let y = sheet.firstLine

  for (const { text, size, bold, gapAfter = 0 } of paragraphs) {
    const font = bold ? heavy : regular
    const fits = (line: string) => font.widthOfTextAtSize(line, size) <= sheet.width * pointsPerMm
    for (const line of wrapText(toPdfAscii(text), fits)) {
      if (y > sheet.lastLine) {
        page = pdf.addPage(PageSizes.A4)
        y = sheet.top
      }
      page.drawText(line, { font, size, x: sheet.left * pointsPerMm, y: page.getHeight() - y * pointsPerMm })
      y += size > 11 ? 7 : 6
    }
    y += gapAfter
  }
  return new Blob([new Uint8Array(await pdf.save())], { type: 'application/pdf' })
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
