// Sets the documents that `pdfWriter` has noted. The font has Polish letters, which the fonts built into PDF readers lack.
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import { asBuffer } from '../apart/asBuffer'
import type { ContentWriter } from '@/core/needs/needsContent'

export interface PdfInfo {
  Title: string
  Author: string
}

export interface PdfParts extends ContentWriter {
  /** Above the title: a PNG or JPEG. */
  logo(picture: Buffer): void
  title(text: string, subtitle?: string): void
  /** Lines to sign on, side by side. */
  signatures(names: readonly string[]): void
}

export type PdfStep = [part: keyof PdfParts, given: unknown[]]

const margin = 56

/** Without what the font would print as empty boxes. A word of many lines is measured letter by letter, again and again. */
const printable = (text: string) =>
  text
    .normalize('NFC')
    .replaceAll('\t', ' ')
    .replace(/\r\n?/g, '\n')
    .replace(/\p{Emoji_Presentation}|\u200D|\uFE0F/gu, '')
    .replace(/\S{200}/gu, '$&\u200B')

export async function writePdf(info: PdfInfo, steps: readonly PdfStep[], footer: string): Promise<Buffer> {
  const { default: PDFDocument } = await import('pdfkit')
  const fonts = join(dirname(createRequire(import.meta.url).resolve('dejavu-fonts-ttf/package.json')), 'ttf')
  const pdf = new PDFDocument({ size: 'A4', margin, bufferPages: true, lang: 'pl', info })
  pdf.registerFont('text', join(fonts, 'DejaVuSans.ttf'))
  pdf.registerFont('bold', join(fonts, 'DejaVuSans-Bold.ttf'))
  const chunks: Buffer[] = []
  pdf.on('data', (chunk: Buffer) => chunks.push(chunk))
  const width = pdf.page.width - 2 * margin
  const small = () => pdf.font('text').fontSize(9.5).fillColor('#1e293b')

  const parts: PdfParts = {
    logo(picture) {
      const height = 48
      try {
        pdf.image(asBuffer(picture), margin, margin, { fit: [180, height] })
        pdf.y = margin + height + 12
      } catch {
        // A damaged picture must not keep anybody from his document.
      }
    },
    title(text, subtitle) {
      pdf.font('bold').fontSize(17).fillColor('#0f172a').text(printable(text))
      if (subtitle) pdf.moveDown(0.2).font('text').fontSize(9).fillColor('#64748b').text(subtitle)
    },
    heading(text) {
      // Never alone at the foot of a page.
      if (pdf.y > pdf.page.height - margin - 60) pdf.addPage()
      pdf.moveDown(0.9).font('bold').fontSize(11).fillColor('#0f172a').text(printable(text), margin, pdf.y, { width })
      pdf.moveDown(0.3)
    },
    paragraph(text) {
      if (text) small().text(printable(text), margin, pdf.y, { width, lineGap: 2 }).moveDown(0.4)
    },
    facts(rows) {
      for (const [label, value] of rows) {
        if (value)
          small()
            .font('bold')
            .text(`${label}: `, margin, pdf.y, { width, lineGap: 2, continued: true })
            .font('text')
            .text(printable(value))
            .moveDown(0.25)
      }
    },
    list(items) {
      for (const item of items)
        small().text(`•  ${printable(item)}`, margin + 8, pdf.y, { width: width - 8, lineGap: 2 })
      if (items.length > 0) pdf.moveDown(0.3)
    },
    signatures(names) {
      if (pdf.y > pdf.page.height - margin - 90) pdf.addPage()
      const top = pdf.y + 64
      const column = width / names.length
      for (const [place, name] of names.entries()) {
        const left = margin + place * column
        pdf
          .moveTo(left, top)
          .lineTo(left + column - 24, top)
          .lineWidth(0.7)
          .strokeColor('#64748b')
          .stroke()
        small().text(name, left, top + 6, { width: column - 24 })
      }
    },
  }
  for (const [part, given] of steps) (parts[part] as (...given: unknown[]) => void)(...given)

  const { start, count } = pdf.bufferedPageRange()
  for (let page = start; page < start + count; page++) {
    pdf.switchToPage(page)
    // Below the margin a text would start a page of its own.
    pdf.page.margins.bottom = 0
    pdf
      .font('text')
      .fontSize(7.5)
      .fillColor('#64748b')
      .text(`${printable(footer)} · ${page + 1}/${count}`, margin, pdf.page.height - 36, { width, align: 'center' })
  }
  const finished = new Promise<Buffer>((resolve) => pdf.on('end', () => resolve(Buffer.concat(chunks))))
  pdf.end()
  return finished
}
