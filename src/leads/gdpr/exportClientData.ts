// A client may ask for all that the office holds about him. The server gathers it, and it is printed here.
import {
  gdprExportSkippedFields,
  gdprPdfDetailLabels,
  gdprPdfFieldLabels,
  gdprPdfSectionTitles,
  isInternalDetail,
} from './exportTables'
import type { Data } from '@/core/database/documents'
import { toPdfAscii } from '@/core/foldText'
import { etykietaRodzaju, etykietaStatusu } from '@/core/claims/claimWording'
import { toHistoryArray } from '@/core/leads/leadHistory'
import { clientPolicies, czestotliwosciPlatnosci, policyStatuses } from '@/core/policies/policies'
import { policyCategoryLabel } from '@/core/policies/policyCategories'
import { odczytajCzasMs } from '@/core/time/readTimes'
import type { SprawaSzkody } from '@/core/records/claim'
import type { HistoryEntry, Lead, LeadFields } from '@/core/records/lead'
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
    if (!answer.success) throw new Error(answer.error)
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
    ...recordSections(data),
    ...printedSection(translate('gdpr.pdf.historySection'), historyLines(toHistoryArray(data.history))),
    ...printedSection(translate('gdpr.pdf.aiSummarySection'), linesOf(analysis.filter(([, value]) => value))),
    ...printedSection(translate('gdpr.pdf.otherSection'), linesOf(other)),
  ]
}

type Entry = [name: string, value: unknown]

/** A section for each list and record that the server has gathered. */
function recordSections(data: Data): PdfParagraph[] {
  const titles = gdprPdfSectionTitles(translate)
  const { lifeProfile, claims, ...lead } = data as LeadFields & { claims?: SprawaSzkody[] }
  const records: Data = {
    ...lead,
    policies: clientPolicies(lead),
    activePolicy: null,
    lifeProfile: lifeProfile?.facts?.map(({ data, ...fact }) => ({ ...fact, ...data })),
    claims: claims?.map(({ rodzaj, status, ...claim }) => ({
      ...{ rodzaj: translate(etykietaRodzaju(rodzaj)), status: translate(etykietaStatusu(status, rodzaj)) },
      ...claim,
    })),
  }
  return Object.keys({ ...titles, ...records })
    .filter((field) => !['history', ...analysisFields].includes(field) && !gdprExportSkippedFields.has(field))
    .flatMap((field) => printedSection(titles[field] ?? field, recordLines(records[field])))
}

function recordLines(record: unknown): string[] {
  if (typeof record !== 'object') return []
  const items = Array.isArray(record) ? record.map((item) => detailText(item)) : [detailText(record)]
  return items.filter(Boolean).map((text) => `- ${text}`)
}

function detailText(value: unknown, field = ''): string {
  if (Array.isArray(value))
    return value
      .map((item) => detailText(item))
      .filter(Boolean)
      .join(' | ')
  if (value !== null && typeof value === 'object') {
    const labels = { ...gdprPdfFieldLabels(translate), ...gdprPdfDetailLabels(translate) }
    return Object.entries(value)
      .filter(([name]) => !isInternalDetail(name))
      .map(([name, detail]) => [labels[name] ?? name, detailText(detail, name)])
      .filter(([, text]) => text)
      .map((pair) => pair.join(': '))
      .join('; ')
  }
  if (typeof value === 'boolean') return translate(value ? 'common.yes' : 'common.no')
  const text = String(value ?? '')
  if (field === 'policyCategory') return policyCategoryLabel(text)
  if (field === 'paymentFrequency') return czestotliwosciPlatnosci.find(({ id }) => id === text)?.etykieta ?? text
  if (field === 'policyStatus') return translate(policyStatuses.find(({ id }) => id === text)?.labelKey ?? text)
  return /^\d{4}-\d\d-\d\dT/.test(text) ? polishTime(text) : text
}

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
