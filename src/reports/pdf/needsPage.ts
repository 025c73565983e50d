import type { AgentAlert } from '../centre/reportFigures'
import type { Potrzeba } from '../needWords'
import { procentDo100 } from '../statistics'
import { type DrawPage, liczbaPdf, type PdfReport, titleBlock } from './pdfReport'
import { type PdfColor, type PdfSheet, skrocTekstPdf } from './PdfSheet'

const needColors: [Potrzeba, PdfColor][] = [
  ['health', 'rose'],
  ['accident', 'amber'],
  ['life', 'blue'],
  ['business', 'purple'],
]

export const stronaPotrzebPdf: DrawPage = (sheet, report) => {
  const { texts, figures } = report
  titleBlock(sheet, texts.p4Title, texts.p4Subtitle)
  drawNeeds(sheet, report)
  if (figures.alerts.length > 0) drawAnomalies(sheet, texts.anomalies, figures.alerts)
  drawPlan(sheet, report)
}

function drawNeeds(sheet: PdfSheet, { figures: { needs }, texts }: PdfReport): void {
  const total = Object.values(needs).reduce((sum, count) => sum + count, 0)
  const highest = Math.max(1, ...Object.values(needs))
  sheet.rect(10, 42, 130, 78, 'bg', 3)
  sheet.text(texts.needsScanner, 16, 51, { size: 7, bold: true })
  sheet.text(texts.needsTotal(total), 16, 57, { size: 6, color: 'muted' })
  sheet.line(16, 59, 134, 59)
  for (const [place, [need, color]] of needColors.entries()) {
    const y = 64 + 14 * place
    sheet.rect(14, y - 1, 128, 12, [245, 248, 255], 2)
    sheet.text(texts.needs[need], 17, y + 6, { size: 7, bold: true, color })
    sheet.bar(72, y + 2, 62, 6, needs[need], highest, color)
    sheet.text(needs[need], 130, y + 6, { size: 8, bold: true, align: 'right' })
    sheet.text(`${procentDo100(needs[need], total)}%`, 130, y + 10, { size: 6, color: 'muted', align: 'right' })
  }
}

const alertColors: Record<AgentAlert['type'], [text: PdfColor, ground: PdfColor]> = {
  danger: ['red', 'red50'],
  warning: ['orange', 'orange50'],
  success: ['emerald', 'green50'],
  info: ['blue', 'blue50'],
}

function drawAnomalies(sheet: PdfSheet, title: string, alerts: readonly AgentAlert[]): void {
  sheet.box(title, 148, 42, 139, 78)
  for (const [place, { name, type, msg }] of alerts.slice(0, 6).entries()) {
    const y = 57 + 11 * place
    const [color, ground] = alertColors[type]
    sheet.rect(152, y - 1, 133, 10, ground, 2)
    sheet.text(skrocTekstPdf(name, 18), 155, y + 6, { size: 6.5, bold: true, color })
    sheet.text(skrocTekstPdf(msg, 50), 186, y + 6, { size: 6, color: 'muted' })
  }
}

interface PdfAction {
  priority: 1 | 2 | 3
  title: string
  advice: string
}

const mostActions = 4

/** The first that apply, in this order. */
export function pdfActions({ figures, texts }: PdfReport): PdfAction[] {
  const { stats, callStats, conversion, needs } = figures
  const { hibernatedPremium, meetingsHeld: held, meetingsFailed: failed } = stats
  const contact = callStats?.kontaktowalnosc ?? 100
  const [best] = callStats?.bestWindows ?? []
  const attempts = callStats?.avgProby ?? '-'

  const candidates: [applies: boolean, priority: PdfAction['priority'], title: string, advice: string][] = [
    [hibernatedPremium > 5000, 1, texts.actHibernated(liczbaPdf(hibernatedPremium, texts)), texts.actHibernatedDesc],
    [
      contact < 35,
      1,
      texts.actLowContact(contact),
      best ? texts.actLowContactWindow(texts.weekdays[best.weekday], best.hour, best.rate) : texts.actLowContactGeneric,
    ],
    [conversion < 15 && held > 2, 1, texts.actClosing(conversion), texts.actClosingDesc],
    [failed > held && failed > 2, 2, texts.actNoShow(failed, held), texts.actNoShowDesc],
    [Number(attempts) > 5, 2, texts.actSlowContact(attempts), texts.actSlowContactDesc],
    [needs.life === 0, 3, texts.actNoLifeNeeds, texts.actNoLifeNeedsDesc],
  ]
  return candidates
    .filter(([applies]) => applies)
    .slice(0, mostActions)
    .map(([, priority, title, advice]) => ({ priority, title, advice }))
}

const cardColors: Record<PdfAction['priority'], [ground: PdfColor, label: PdfColor]> = {
  1: [
    [127, 29, 29],
    [252, 165, 165],
  ],
  2: [
    [124, 45, 18],
    [253, 186, 116],
  ],
  3: ['dark', [148, 163, 184]],
}

const quiet: PdfColor = [51, 65, 85]

function drawPlan(sheet: PdfSheet, report: PdfReport): void {
  const { texts } = report
  const actions = pdfActions(report)
  sheet.rect(10, 128, 277, 70, 'black', 3)
  sheet.text(texts.actionPlan, 16, 137, { size: 8, bold: true, color: 'white' })
  sheet.line(16, 139, 281, 139, quiet, 0.5)
  if (actions.length === 0) {
    sheet.text(texts.noCriticalIssues, 148.5, 168, { size: 10, bold: true, color: 'emerald', align: 'center' })
  }

  const width = 269 / actions.length
  for (const [place, { priority, title, advice }] of actions.entries()) {
    const x = 14 + width * place
    const [ground, label] = cardColors[priority]
    sheet.rect(x, 142, width - 6, 52, ground, 3)
    sheet.text(texts.priority(priority), x + 4, 150, { size: 6, bold: true, color: label })
    sheet.lines(title, x + 4, 159, width - 14, 2, { size: 7.5, bold: true, color: 'white' })
    sheet.line(x + 4, 168, x + width - 10, 168, quiet)
    sheet.lines(advice, x + 4, 175, width - 14, 3, { size: 6.5, color: [148, 163, 184] })
  }
}
