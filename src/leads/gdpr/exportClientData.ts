// A client may ask for all that the office holds about him. The server gathers it, and it is printed here.
import { gdprExportSkippedFields, gdprPdfFieldLabels } from './exportTables'
import type { Data } from '@/core/database/documents'
import { toPdfAscii } from '@/core/foldText'
import { toHistoryArray } from '@/core/leads/leadHistory'
import { odczytajCzasMs } from '@/core/time/readTimes'
import type { HistoryEntry, Lead } from '@/core/records/lead'
import { translate } from '@/core/text'
import type { SetToast } from '@/core/toastMessage'
import { callFunction } from '@/platform/callFunction'
import { saveFile } from '@/platform/saveFile'
import { type PdfParagraph, writeTextPdf } from '@/platform/textPdf'

const sectionGap = 4
const analysisFields = ['aiSummary', 'aiSummaryDate']

export async function handleGdprExport({ setAiToast }: { setAiToast: SetToast }, lead: Lead): Promise<void> {
  try {
    const { answer } = await callFunction<{ data: Data }>('gdprExportClient', { leadId: lead.id })
    if (!answer.success) throw new Error(answer.error ?? 'Eksport nie powiódł się.')
    const name = toPdfAscii(answer.data?.name || lead.id).replace(/\s+/g, '_')
    saveFile(`rodo_eksport_${name}.pdf`, await writeTextPdf(clientDataParagraphs(answer.data ?? {})))
    setAiToast({ type: 'success', message: translate('gdpr.exportSuccessToast') })
  } catch (error) {
    console.error('Błąd eksportu RODO:', error)
    setAiToast({ type: 'error', message: translate('gdpr.exportError') })
  }
}

export function clientDataParagraphs(data: Data, now = new Date()): PdfParagraph[] {
  const labels = gdprPdfFieldLabels(translate)
  const basic = Object.entries(labels).map(([field, label]): Entry => [label, data[field]])
  const analysis = typeof data.aiSummary === 'object' ? Object.entries(data.aiSummary ?? {}) : []
  // What the exchange told of him is about him too.
  const told = typeof data.marketListing === 'object' ? data.marketListing : {}
  const other = Object.entries({ ...told, ...data }).filter(
    ([field]) =>
      !Object.hasOwn(labels, field) && !analysisFields.includes(field) && !gdprExportSkippedFields.has(field),
  )

  return [
    { text: translate('gdpr.pdf.title'), size: 16, bold: true },
    { text: `${translate('gdpr.pdf.generatedLabel')}: ${polishTime(now)}`, size: 9, gapAfter: sectionGap },
    ...printedSection(translate('gdpr.pdf.basicDataSection'), linesOf(basic), 10),
    ...printedSection(translate('gdpr.pdf.historySection'), historyLines(toHistoryArray(data.history))),
    ...printedSection(translate('gdpr.pdf.aiSummarySection'), linesOf(analysis.filter(([, value]) => value))),
    ...printedSection(translate('gdpr.pdf.otherSection'), linesOf(other)),
  ]
}

type Entry = [name: string, value: unknown]

/** Lists, records and empty values are left out. */
function linesOf(entries: Entry[]): string[] {
  return entries
    .filter(([, value]) => value !== '' && value !== undefined && typeof value !== 'object')
    .map(([name, value]) => `${name}: ${value}`)
}

function historyLines(history: HistoryEntry[]): string[] {
  return history
    .toSorted((a, b) => (odczytajCzasMs(a.date) ?? 0) - (odczytajCzasMs(b.date) ?? 0))
    .map(({ date, user, content, original }) => {
      const text = [content, original && `[${original}]`].filter(Boolean).join(' ')
      return `- ${polishTime(date)}${user ? ` (${user})` : ''}: ${text}`
    })
}

function polishTime(time: unknown): string {
  const ms = odczytajCzasMs(time)
  return ms === null ? '' : new Date(ms).toLocaleString('pl-PL')
}

function printedSection(title: string, lines: string[], size = 9): PdfParagraph[] {
  if (lines.length === 0) return []
  const body = lines.map((text, n) => ({ text, size, gapAfter: n === lines.length - 1 ? sectionGap : 0 }))
  return [{ text: title, size: 12, bold: true }, ...body]
}
