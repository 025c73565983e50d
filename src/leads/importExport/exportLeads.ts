/*
 * Exports the selected leads as a semicolon-separated CSV file and records the export in the
 * office's journal. exportToExcel fetches the leads, hides from each what the user may not see,
 * and passes them to leadsCsv, which runs them through one table of columns. The selection is
 * cleared and the export recorded after the file is saved, so a failure keeps the selection for
 * another try. lastActivity and premiumOfAll also serve the workbook backup, so a change to them
 * alters both files.
 */
import { formatAmount2 } from '@/core/amounts/formatAmounts'
import { csvText, type CsvValue } from '@/core/texts/csv'
import { formatExportDate } from '@/core/time/formatDates'
import { withoutAmounts } from '../hideAmounts'
import { nextOpenMeeting } from '@/core/leads/leadMeetings'
import { leadPermissions, type LeadWriter } from '@/core/leads/leadPermissions'
import { scoreScale, statusSprzedana } from '@/core/leads/leadVocabulary'
import { boughtPolicies } from '@/core/policies/sales'
import type { LoadedLead } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { dzisIso } from '@/core/time/today'
import { errorMessage } from '@/core/texts/userError'
import { wyslijAlarm } from '@/platform/orgChat'
import { addAuditEntry } from '@/platform/addAuditEntry'
import { db } from '@/platform/database'
import { saveFile } from '@/platform/saveFile'
import { fetchFullLeads } from '../leadData'
import { yearlyValue } from '../list/funnel'

/** An export of more leads than this is reported to the office's managers. */
const ordinaryExport = 5

/**
 * Takes the last entry in the list's order that is not deleted, not empty and not of type
 * 'system'. With none left, the CSV says 'Brak historii' and the backup leaves a blank.
 */
export function lastActivity({ history }: LoadedLead): string | undefined {
  return history.findLast((entry) => !entry.deleted && entry.content && entry.type !== 'system')?.content
}

function nextTask(lead: LoadedLead): string {
  const meeting = nextOpenMeeting(lead)
  if (!meeting) return translate('leadCard.noPlannedTasks')
  return `${meeting.date} ${meeting.time ?? ''}: ${meeting.topic ?? ''} - ${meeting.notes ?? ''}`
}

/** A buyer's amount is that of one policy, which he may have given up. Others have what was typed. */
export function premiumOfAll(lead: LoadedLead): number | string | undefined {
  // A lead with the buyer's status but no bought policy still falls back to the typed amount.
  const isBuyer = lead.status === statusSprzedana && boughtPolicies(lead).length > 0
  return isBuyer ? yearlyValue(lead) : lead.amount
}

function premiumText(lead: LoadedLead): string {
  const premium = premiumOfAll(lead)
  // The sum 850.5 gives '850.50 PLN', the typed '200-300' gives '200-300 PLN', and 0 or an empty
  // amount gives no text at all.
  return premium ? `${typeof premium === 'number' ? formatAmount2(premium) : premium} PLN` : ''
}

function policyInForce({ activePolicy: policy }: LoadedLead): string {
  if (!policy) return 'Brak aktywnej polisy'
  return `${policy.insurer ?? ''} (Nr: ${policy.number || 'Brak'}) - Składka: ${policy.premium ?? ''} PLN`
}

/**
 * A function rather than a constant, so that translate is asked for its titles at each export and
 * not once at loading.
 */
function columns(): [header: string, value: (lead: LoadedLead) => CsvValue][] {
  return [
    ['ID Systemowe', (lead) => lead.id],
    ['Typ Klienta', (lead) => lead.clientType || 'Osoba'],
    [`${translate('leadCard.fullName')} Firmy`, (lead) => lead.name],
    ['NIP', (lead) => lead.nip],
    ['Telefon', (lead) => lead.phone],
    ['E-mail', (lead) => lead.email],
    ['Adres i Kod Pocztowy', (lead) => lead.address],
    ['Wiek / Data urodzenia', (lead) => lead.birthdate],
    ['Status', (lead) => lead.status],
    [translate('leadCard.acquiredDate'), (lead) => formatExportDate(lead.createdAt)],
    ['Źródło', (lead) => lead.source || 'Ręcznie'],
    ['Opiekun (Email)', (lead) => lead.agentEmail],
    ['Interesujący Produkt', (lead) => lead.policyType || lead.needs],
    ['Potencjał (Scoring AI)', (lead) => lead.leadScore && `${lead.leadScore}/${scoreScale(lead)}`],
    ['Wartość Składki', premiumText],
    ['Notatka Podręczna', (lead) => lead.stickyNote],
    ['Zgłoszenie / Komentarz początkowy', (lead) => lead.message],
    ['Ostatnia Aktywność (Historia)', (lead) => lastActivity(lead) ?? 'Brak historii'],
    ['Następne Zaplanowane Zadanie', nextTask],
    ['Aktywna Polisa (Ubezpieczyciel i Numer)', policyInForce],
  ]
}

function leadsCsv(leads: readonly LoadedLead[]): string {
  const table = columns()
  // The byte order mark lets Excel read the Polish letters as UTF-8. It is written here, so
  // csvText must not add a second one between header and rows.
  const header = `\uFEFF${table.map(([title]) => title).join(';')}\n`
  // Anything falsy, 0 included, becomes a blank. Line breaks turn into ' | ', so that each lead
  // keeps to one line.
  const rows = leads.map((lead) => table.map(([, value]) => String(value(lead) || '').replaceAll('\n', ' | ')))
  return header + csvText(rows, { byteOrderMark: false, lineEnd: '\n', endLastLine: rows.length > 0 })
}

interface ExportDeps extends LeadWriter {
  leads: readonly LoadedLead[]
  selectedLeadsForExport: readonly string[]
  setSelectedLeadsForExport(ids: string[]): void
  maskLead(lead: LoadedLead): LoadedLead
  setAiToast: SetToast
}

export async function exportToExcel(deps: ExportDeps): Promise<void> {
  const selected = new Set(deps.selectedLeadsForExport)
  if (selected.size === 0) return

  try {
    // The ids follow the order of the list, and a selected id that is no longer in the list is
    // skipped.
    const ids = deps.leads.map(({ id }) => id).filter((id) => selected.has(id))
    const leads = (await fetchFullLeads(db, ids)).map((lead) => asShown(deps, lead))
    saveFile(`MAX_Eksport_KELVO_${dzisIso()}.csv`, leadsCsv(leads), 'text/csv;charset=utf-8;')
    deps.setSelectedLeadsForExport([])
    deps.setAiToast({ type: 'success', message: translate('app.toastExportDone') })
    recordExport(leads.length)
  } catch (error) {
    deps.setAiToast({
      type: 'error',
      message: translate('sek.eksportImport.eksportNieudany', { powod: errorMessage(error) }),
    })
  }
}

/** The file hides what the screen hides. */
function asShown(deps: ExportDeps, lead: LoadedLead): LoadedLead {
  // Decided lead by lead, as an assistant may see the amounts of one adviser's clients and not of
  // another's. The amounts are taken out before the lead is masked.
  return deps.maskLead(leadPermissions(deps, lead).money ? lead : withoutAmounts(lead))
}

function recordExport(count: number): void {
  const isMass = count > ordinaryExport
  void addAuditEntry(db, {
    type: isMass ? 'critical' : 'info',
    action: isMass ? 'MASOWY_EKSPORT_DANYCH' : 'EKSPORT_DANYCH',
    details: `Agent wyeksportował ${count} rekordów do pliku Excel.`,
    liczbaRekordow: count,
  })
  // Not awaited, and a failure goes to the console alone, since the file has been saved by then.
  if (isMass) wyslijAlarm('eksport', { liczba: count }).catch((error) => console.warn('[App] alarm not sent:', error))
}
