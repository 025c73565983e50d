import { bareMoney } from '@/core/amounts/readAmounts'
import { formatExportDate } from '@/core/time/formatDates'
import { isOwnLead } from '@/core/leads/leadAccess'
import { nextOpenMeeting } from '@/core/leads/leadMeetings'
import type { LoadedLead } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { dzisIso } from '@/core/time/today'
import { errorMessage } from '@/core/texts/userError'
import { logSystemEvent } from '@/platform/addAuditEntry'
import { db } from '@/platform/database'
import { saveFile } from '@/platform/saveFile'
import { writeWorkbook } from '@/platform/spreadsheet'
import { lastActivity, premiumOfAll } from './exportLeads'
import { fetchFullLeads } from '../leadData'

function nextTask(lead: LoadedLead): string {
  const meeting = nextOpenMeeting(lead)
  return meeting ? `${meeting.date} ${meeting.time ?? ''}: ${meeting.topic ?? ''}` : ''
}

/** As a number, so that the spreadsheet adds the column up. */
function premiumCell(lead: LoadedLead): string | number | undefined {
  const premium = premiumOfAll(lead)
  return bareMoney(premium) ?? premium
}

const columns: [title: string, width: number, value: (lead: LoadedLead) => string | number | undefined][] = [
  ['Nazwa / Firma', 30, (lead) => lead.name],
  ['NIP', 13, (lead) => lead.nip],
  ['Telefon', 16, (lead) => lead.phone],
  ['E-mail', 30, (lead) => lead.email],
  ['Adres i Kod Pocztowy', 36, (lead) => lead.address],
  ['Wiek / Data urodzenia', 20, (lead) => lead.birthdate],
  ['Status', 18, (lead) => lead.status],
  ['Data pozyskania', 16, (lead) => formatExportDate(lead.createdAt)],
  ['Źródło', 18, (lead) => lead.source || 'Ręcznie'],
  ['Interesujący Produkt', 24, (lead) => lead.policyType || lead.needs],
  ['Wartość Składki', 16, premiumCell],
  ['Notatka Podręczna', 36, (lead) => lead.stickyNote],
  ['Zgłoszenie / Komentarz początkowy', 36, (lead) => lead.message],
  ['OSTATNIA AKTYWNOŚĆ (Tylko odczyt)', 50, lastActivity],
  ['NASTĘPNE ZADANIE (Tylko odczyt)', 36, nextTask],
]

interface Deps {
  leads: readonly LoadedLead[]
  user: { email: string }
  setAiToast: SetToast
}

/** A spreadsheet of the agent's own clients, whatever else he may see. */
export async function handleAgentBackup({ leads, user, setAiToast }: Deps): Promise<void> {
  try {
    const ids = leads.filter((lead) => isOwnLead(lead, user)).map(({ id }) => id)
    const rows = (await fetchFullLeads(db, ids)).map((lead) => columns.map(([, , value]) => value(lead) ?? ''))
    const titles = columns.map(([title]) => title)
    const sheet = { name: 'Klienci', rows: [titles, ...rows], columnWidths: columns.map(([, width]) => width) }
    saveFile(`Backup_KELVO_${dzisIso()}.xlsx`, await writeWorkbook([sheet]))
    const details = `Agent pobrał pełną kopię swojej bazy w formacie XLSX (${rows.length} rekordów).`
    void logSystemEvent('critical', 'MASOWY_EKSPORT_DANYCH', details)
  } catch (error) {
    setAiToast({
      type: 'error',
      message: translate('sek.eksportImport.eksportNieudany', { powod: errorMessage(error) }),
    })
  }
}
