// The four pages that a manager prints or sends on. All figures are those on the screen.
import { brandLine } from '@/core/settings'
import { explainMissingCode } from '@/platform/missingCode'
import { saveFile } from '@/platform/saveFile'
import { reportFileName } from '../centre/reportFileName'
import type { ReportFigures } from '../centre/reportFigures'
import type { ReportPeriod } from '../reportPeriods'
import { stronaPolaczenPdf } from './callsPage'
import { stronaPotrzebPdf } from './needsPage'
import type { DrawPage, PdfReport } from './pdfReport'
import { pdfSize, PdfSheet } from './PdfSheet'
import { tekstyRaportuPdf } from './pdfTexts'
import { stronaRankinguPdf } from './rankingPage'
import { stronaWynikowPdf } from './resultsPage'

const pages: DrawPage[] = [stronaWynikowPdf, stronaRankinguPdf, stronaPolaczenPdf, stronaPotrzebPdf]

export async function drawManagementPdf(
  figures: ReportFigures,
  period: ReportPeriod,
  language: string,
  now = new Date(),
): Promise<Uint8Array<ArrayBuffer>> {
  const { PageSizes, PDFDocument, rgb, StandardFonts } = await import('@cantoo/pdf-lib').catch(explainMissingCode)
  const pdf = await PDFDocument.create()
  const fonts = {
    regular: pdf.embedStandardFont(StandardFonts.Helvetica),
    bold: pdf.embedStandardFont(StandardFonts.HelveticaBold),
  }
  const report = { figures, period, texts: tekstyRaportuPdf(language) }
  const [shorter, longer] = PageSizes.A4
  for (const [place, draw] of pages.entries()) {
    const sheet = new PdfSheet(pdf.addPage([longer, shorter]), fonts, rgb)
    drawFrame(sheet, report, place + 1, now)
    draw(sheet, report)
  }
  return new Uint8Array(await pdf.save())
}

function drawFrame(sheet: PdfSheet, { period, texts }: PdfReport, page: number, now: Date): void {
  const { width, height } = pdfSize
  const facts = [texts.headerSubtitle, texts.periods[period], now.toLocaleDateString(texts.locale)]
  sheet.rect(0, 0, width, 14, 'black')
  sheet.text('KELVO INTELLIGENCE', 10, 9, { size: 8, bold: true, color: 'white' })
  sheet.text(facts.join('  |  '), 10, 13.5, { size: 7, color: 'muted' })
  sheet.text(`${page} / ${pages.length}`, 287, 9, { size: 7, color: 'muted', align: 'right' })
  sheet.rect(0, 14, width, 0.5, 'indigo')
  sheet.rect(0, height - 6, width, 6, 'black')
  const footer = texts.footer(`KELVO ${brandLine}`.trim())
  sheet.text(footer, width / 2, height - 2, { size: 6, color: 'muted', align: 'center' })
}

export async function generujRaportPdf(figures: ReportFigures, period: ReportPeriod, language: string): Promise<void> {
  const pdf = await drawManagementPdf(figures, period, language)
  saveFile(reportFileName(tekstyRaportuPdf(language).locale, 'pdf'), pdf, 'application/pdf')
}
