import type { ReportCallStats } from '../centre/callStats'
import type { AgentRow } from '../centre/reportFigures'
import { procentDo100 } from '../statistics'
import { contactColor, type DrawPage, levelColor, titleBlock } from './pdfReport'
import { type PdfColor, type PdfSheet, skrocTekstPdf } from './PdfSheet'
import type { PdfTexts } from './pdfTexts'

export const stronaPolaczenPdf: DrawPage = (sheet, { figures: { callStats, pacing, agents }, texts }) => {
  titleBlock(sheet, texts.p3Title, texts.p3Subtitle)
  if (!callStats) {
    sheet.text(texts.noCallData, 148.5, 110, { size: 12, color: 'muted', align: 'center' })
    return
  }
  drawTiles(sheet, callStats, texts)
  drawResults(sheet, callStats, texts)
  drawWindows(sheet, callStats, texts)
  drawWeeks(sheet, pacing, texts)
  drawAgents(sheet, agents, callStats, texts)
}

function drawTiles(sheet: PdfSheet, calls: ReportCallStats, texts: PdfTexts): void {
  const { total, uniqueLeads, kontaktowalnosc, odebral, avgProby, nieodebral } = calls
  const tiles: [label: string, value: unknown, note: string, color: PdfColor][] = [
    [texts.kpiTotalCalls, total, texts.kpiTotalCallsSub(uniqueLeads), 'black'],
    [texts.kpiContact, `${kontaktowalnosc}%`, texts.kpiContactSub(odebral), contactColor(kontaktowalnosc)],
    [texts.kpiAvgAttempts, avgProby, texts.kpiAvgAttemptsSub, 'indigo'],
    [texts.kpiMissed, nieodebral, texts.kpiMissedSub(procentDo100(nieodebral, total)), 'orange'],
  ]
  for (const [place, [label, value, note, color]] of tiles.entries()) {
    const x = 10 + 50 * place
    sheet.rect(x, 42, 46, 28, 'bg', 3)
    sheet.text(label, x + 3, 50, { size: 5.5, bold: true, color: 'muted' })
    sheet.text(value, x + 3, 62, { size: 16, bold: true, color })
    sheet.text(note, x + 3, 67, { size: 5.5, color: 'muted' })
  }
}

function drawResults(sheet: PdfSheet, calls: ReportCallStats, texts: PdfTexts): void {
  const rows: [label: string, count: number, color: PdfColor][] = [
    [texts.answered, calls.odebral, 'emerald'],
    [texts.notAnswered, calls.nieodebral, 'orange'],
    [texts.callback, calls.oddzwoni, 'blue'],
  ]
  sheet.box(texts.resultsBreakdown, 10, 78, 105, 62)
  for (const [place, [label, count, color]] of rows.entries()) {
    const y = 96 + 14 * place
    const share = procentDo100(count, calls.total)
    sheet.text(label, 16, y + 4, { size: 7, bold: true, color })
    sheet.bar(55, y, 48, 5, share, 100, color)
    sheet.text(`${count} (${share}%)`, 107, y + 4, { size: 7, bold: true, align: 'right' })
  }
}

function drawWindows(sheet: PdfSheet, { bestWindows }: ReportCallStats, texts: PdfTexts): void {
  sheet.box(texts.bestWindows, 123, 78, 90, 62)
  if (bestWindows.length === 0) sheet.text(texts.notEnoughData, 129, 108, { size: 7, color: 'muted' })
  for (const [place, { weekday, hour, rate, total }] of bestWindows.entries()) {
    const y = 96 + 11 * place
    if (place === 0) sheet.rect(127, y - 2, 83, 10, 'orange50', 2)
    sheet.text(`${place + 1}.`, 129, y + 5, { size: 7, bold: true, color: place === 0 ? 'orange' : 'muted' })
    sheet.text(`${texts.weekdays[weekday]} ${hour}:00-${hour + 1}:00`, 135, y + 5, { size: 7, bold: true })
    sheet.text(texts.attempts(total), 165, y + 5, { size: 6, color: 'muted' })
    const color = levelColor(rate, 60, 35, 'muted')
    sheet.text(`${rate}%`, 208, y + 5, { size: 8, bold: true, color, align: 'right' })
  }
}

function drawWeeks(sheet: PdfSheet, pacing: readonly number[], texts: PdfTexts): void {
  const ground = 130
  const highest = Math.max(1, ...pacing)
  sheet.box(texts.weeklyPace, 221, 78, 66, 62)
  for (const [place, value] of pacing.entries()) {
    const x = 225 + 15 * place
    const isBest = value > 0 && value === highest
    const height = Math.max(2, (value / highest) * 28)
    sheet.rect(x, ground - height, 12, height, isBest ? 'indigo' : [199, 210, 254], 2)
    const color = isBest ? 'indigo' : 'muted'
    sheet.text(value, x + 6, ground - height - 2, { size: 6, bold: true, color, align: 'center' })
    sheet.text(`T${place + 1}`, x + 6, 134, { size: 6, color: 'muted', align: 'center' })
  }
}

const mostAgents = 12

function drawAgents(
  sheet: PdfSheet,
  people: readonly AgentRow[],
  { perAgent }: ReportCallStats,
  texts: PdfTexts,
): void {
  const agents = people
    .flatMap(({ email }) => {
      const calls = perAgent[email]
      return calls ? { email, total: calls.total, rate: procentDo100(calls.odebral, calls.total) } : []
    })
    .sort((one, other) => other.rate - one.rate)
    .slice(0, mostAgents)
  if (agents.length === 0) return

  const slot = 269 / agents.length
  sheet.box(texts.contactPerAgent, 10, 148, 277, 50)
  for (const [place, { email, total, rate }] of agents.entries()) {
    const x = 16 + slot * place
    const middle = x + slot / 2 - 1
    const width = Math.min(slot - 6, 40)
    const color = contactColor(rate)
    const height = Math.max(1, (rate / 100) * 18)
    sheet.text(skrocTekstPdf(email.split('@')[0], 9), middle, 166, { size: 5.5, color: 'muted', align: 'center' })
    sheet.rect(middle - width / 2, 168, width, 18, 'light', 1)
    sheet.rect(middle - width / 2, 186 - height, width, height, color, 1)
    sheet.text(`${rate}%`, middle, 190, { size: 6.5, bold: true, color, align: 'center' })
    sheet.text(texts.attemptsShort(total), middle, 195, { size: 5, color: 'muted', align: 'center' })
  }
}
