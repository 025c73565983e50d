import { numberFormat } from '@/core/texts/intlFormats'
import type { ReportFigures } from '../centre/reportFigures'
import type { ReportPeriod } from '../reportPeriods'
import type { PdfColor, PdfSheet } from './PdfSheet'
import type { PdfTexts } from './pdfTexts'

/** What every page is drawn from. */
export interface PdfReport {
  figures: ReportFigures
  period: ReportPeriod
  texts: PdfTexts
}

export type DrawPage = (sheet: PdfSheet, report: PdfReport) => void

const amounts = numberFormat({ maximumFractionDigits: 3, useGrouping: true })

export function liczbaPdf(value: number, { locale }: PdfTexts): string {
  return amounts(locale).format(value || 0)
}

/** Green from the first limit, orange from the second. */
export function levelColor(percent: number, good: number, average: number, poor: PdfColor = 'red'): PdfColor {
  if (percent >= good) return 'emerald'
  return percent >= average ? 'orange' : poor
}

export const contactColor = (percent: number) => levelColor(percent, 40, 25)

export function titleBlock(sheet: PdfSheet, title: string, subtitle: string): void {
  sheet.text(title, 10, 27, { size: 20, bold: true })
  sheet.text(subtitle, 10, 34, { size: 8, color: 'muted' })
  sheet.line(10, 37, 287, 37)
}
