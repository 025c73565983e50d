/*
 * Saves a workbook of the agent's own clients, one or more rows for each. handleAgentBackup picks
 * the ids, fetches the leads, has rowsOf lay them out, writes the sheet and records the export.
 * The three column lists, for contact, lead and policy, supply titles, widths and cells alike, so
 * a row has their joint length whatever the client has bought.
 */
import { bareMoney } from '@/core/amounts/readAmounts'
import { formatExportDate } from '@/core/time/formatDates'
import { isOwnLead } from '@/core/leads/leadAccess'
import { nextOpenMeeting } from '@/core/leads/leadMeetings'
import { isSampleLead } from '@/core/leads/leadVocabulary'
import { policyMembers, policyNumber } from '@/core/policies/policies'
import { categoryForFile } from '@/core/policies/policyCategories'
import { boughtPolicies, premiumOf, salesOf } from '@/core/policies/sales'
import type { LoadedLead } from '@/core/records/lead'
import type { Policy, PolicyMember } from '@/core/records/policy'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { dataIsoZTekstu } from '@/core/time/readTimes'
import { dzisIso, localDateKey } from '@/core/time/today'
import { errorMessage } from '@/core/texts/userError'
import { logSystemEvent } from '@/platform/addAuditEntry'
import { db } from '@/platform/database'
import { saveFile } from '@/platform/saveFile'
import { writeWorkbook } from '@/platform/spreadsheet'
import { lastActivity, premiumOfAll } from './exportLeads'
import { fetchFullLeads } from '../leadData'

/**
 * A client with no open meeting gets an empty cell here, where the CSV export writes a phrase.
 */
function nextTask(lead: LoadedLead): string {
  const meeting = nextOpenMeeting(lead)
  return meeting ? `${meeting.date} ${meeting.time ?? ''}: ${meeting.topic ?? ''}` : ''
}

/** As a number, so that the spreadsheet adds the column up. */
function premiumCell(lead: LoadedLead): string | number | undefined {
  // A typed '1 090,20' becomes 1090.2, while '200-300' is no single sum and goes in as text.
  const premium = premiumOfAll(lead)
  return bareMoney(premium) ?? premium
}

/**
 * Title, width and value stand together, so a column is added or moved in one place, and rowsOf
 * pads by the length of the lists.
 */
type Column<Row> = [title: string, width: number, value: (row: Row) => string | number | undefined]

const contactColumns: Column<LoadedLead>[] = [
  ['Nazwa / Firma', 30, (lead) => lead.name],
  ['NIP', 13, (lead) => lead.nip],
  ['Telefon', 16, (lead) => lead.phone],
  ['E-mail', 30, (lead) => lead.email],
  ['Adres i Kod Pocztowy', 36, (lead) => lead.address],
  ['Wiek / Data urodzenia', 20, (lead) => lead.birthdate],
]

const leadColumns: Column<LoadedLead>[] = [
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

/** As in the import's template, so that the file brings the policies back as well. */
const policyColumns: Column<SavedPolicy>[] = [
  ['Ubezpieczyciel', 20, ({ policy }) => policy.insurer],
  ['Produkt polisy', 24, ({ policy }) => policy.product],
  ['Kategoria polisy', 20, ({ policy }) => categoryForFile(policy)],
  ['Numer rejestracyjny', 16, ({ policy }) => policy.vehiclePlate],
  ['Numer polisy', 20, ({ policy }) => policyNumber(policy)],
  ['Początek polisy', 16, ({ policy }) => dataIsoZTekstu(policy.startDate)],
  ['Koniec polisy', 16, ({ policy }) => dataIsoZTekstu(policy.endDate)],
  ['Data sprzedaży', 16, ({ soldOn }) => soldOn],
  ['Składka roczna', 16, ({ premium }) => premium || undefined],
  ['Ubezpieczeni', 36, ({ policy }) => policyMembers(policy).map(memberText).filter(Boolean).join('; ')],
]

interface SavedPolicy {
  policy: Policy
  premium: number
  soldOn?: string
}

function memberText({ name, relation, role }: PolicyMember): string {
  // The relation wins over the role, and '?' counts as unknown: relation '?' with role 'dziecko'
  // puts 'dziecko' in the brackets. A member without a name gives an empty text, which the column
  // filters out.
  const known = [relation, role].find((text) => text && text !== '?')
  return name && known ? `${name} (${known})` : (name ?? '')
}

/**
 * Just null and undefined turn into a blank here, so a total premium of 0, as of a client who gave
 * up his one policy, stays a number.
 */
const cellsOf = <Row>(columns: Column<Row>[], row: Row) => columns.map(([, , value]) => value(row) ?? '')

/** Each further policy has a row of its own, with what tells whose it is. One that he gave up would come back as active. */
function rowsOf(lead: LoadedLead): (string | number)[][] {
  // The key is the policy object itself, not its number, so a date is found only if boughtPolicies
  // returns the very same object.
  const soldOn = new Map(salesOf(lead, true).map(({ policy, time }) => [policy, localDateKey(time)]))
  const [first, ...others] = boughtPolicies(lead)
    .filter(({ policyStatus }) => policyStatus !== 'resignation')
    .map((policy) => cellsOf(policyColumns, { policy, premium: premiumOf(policy, lead), soldOn: soldOn.get(policy) }))
  const contact = cellsOf(contactColumns, lead)
  // With 6 contact, 9 lead and 10 policy columns, a client with three policies gets three rows of
  // 25 cells. The lead's columns are filled in the first row alone, so that his total premium is
  // not added up three times. Without a policy there is still one row, its last 10 cells blank.
  return [
    [...contact, ...cellsOf(leadColumns, lead), ...(first ?? policyColumns.map(() => ''))],
    ...others.map((cells) => [...contact, ...leadColumns.map(() => ''), ...cells]),
  ]
}

interface Deps {
  leads: readonly LoadedLead[]
  user: { email: string }
  setAiToast: SetToast
}

/** A spreadsheet of the agent's own clients, whatever else he may see. */
export async function handleAgentBackup({ leads, user, setAiToast }: Deps): Promise<void> {
  try {
    const ids = leads.filter((lead) => isOwnLead(lead, user) && !isSampleLead(lead)).map(({ id }) => id)
    // The rows and the count in the journal come from what is fetched here, not from the list that
    // was passed in.
    const saved = await fetchFullLeads(db, ids)
    const columns = [...contactColumns, ...leadColumns, ...policyColumns]
    const titles = columns.map(([title]) => title)
    const rows = [titles, ...saved.flatMap(rowsOf)]
    const sheet = { name: 'Klienci', rows, columnWidths: columns.map(([, width]) => width) }
    saveFile(`Backup_KELVO_${dzisIso()}.xlsx`, await writeWorkbook([sheet]))
    const details = `Agent pobrał pełną kopię swojej bazy w formacie XLSX (${saved.length} rekordów).`
    // Comes after the file is saved, so a failed backup leaves no entry about a copy taken.
    void logSystemEvent('critical', 'MASOWY_EKSPORT_DANYCH', details)
  } catch (error) {
    setAiToast({
      type: 'error',
      message: translate('sek.eksportImport.eksportNieudany', { powod: errorMessage(error) }),
    })
  }
}
