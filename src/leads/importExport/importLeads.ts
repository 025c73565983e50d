import { lacksScope } from '@/core/people/delegationRules'
import { isOwnLead } from '@/core/leads/leadAccess'
import { importSource } from '@/core/leads/leadVocabulary'
import { leadPath } from '@/core/paths'
import type { LeadFields } from '@/core/records/lead'
import type { ActingAs } from '@/core/records/secretariat'
import { section, translate } from '@/core/text'
import type { SetToast } from '@/core/toastMessage'
import { failureText } from '@/core/userError'
import { type Database, db, newDocumentId, runBatch } from '@/platform/database'
import { readFirstSheet } from '@/platform/spreadsheet'
import { importedLead, type Importer, type Owner } from './importedLead'
import { importReport, type ImportOutcome } from './importReport'
import { namedRows } from './importTemplate'
import { readRow } from './readRow'
import { removeDemoLeadsIfAny } from '../sampleClients/removeDemoLeadsIfAny'

const text = section('sek.eksportImport')
const rowsInBatch = 100

/** `line` is the row's number in the spreadsheet. */
interface Row {
  line: number
  lead: LeadFields
}

function importKey({ name, nip, phone, email, activePolicy }: LeadFields): string {
  return JSON.stringify([name, nip, phone, email, activePolicy?.number ?? ''])
}

/** Each lead of an earlier import stands for one row, so a repeat adds only what is missing. */
function withoutKnown(rows: Row[], earlier: readonly LeadFields[]): Row[] {
  const unmatched = new Map<string, number>()
  for (const key of earlier.map(importKey)) unmatched.set(key, (unmatched.get(key) ?? 0) + 1)
  return rows.filter(({ lead }) => {
    const left = unmatched.get(importKey(lead)) ?? 0
    unmatched.set(importKey(lead), left - 1)
    return left <= 0
  })
}

/** Gives the lines that were refused. A refused batch is halved until only its bad rows are left. */
async function store(database: Database, rows: Row[]): Promise<number[]> {
  try {
    await runBatch(database, (batch) => rows.forEach(({ lead }) => batch.create(leadPath(newDocumentId()), lead)))
    return []
  } catch (error) {
    if (rows.length === 1) {
      console.error('Błąd importu:', error)
      return [rows[0].line]
    }
    const middle = Math.ceil(rows.length / 2)
    return [...(await store(database, rows.slice(0, middle))), ...(await store(database, rows.slice(middle)))]
  }
}

async function importLeads(
  database: Database,
  sheet: string[][],
  importer: Importer,
  owner: Owner,
  leads: readonly LeadFields[],
): Promise<ImportOutcome> {
  const filled = namedRows(sheet.slice(1))
    .map((cells, place) => ({ line: place + 2, ...readRow(cells) }))
    .filter(({ row }) => Object.values(row).some(Boolean))
  const named = filled.filter(({ row }) => row.name)
  const whole = named.filter(({ hasCutNumber }) => !hasCutNumber)

  const rows = whole.map(({ line, row }) => ({ line, lead: importedLead(row, importer, owner) }))
  const earlier = leads.filter((lead) => lead.source === importSource && isOwnLead(lead, owner))
  const missing = withoutKnown(rows, earlier)

  const refused: number[] = []
  for (let start = 0; start < missing.length; start += rowsInBatch) {
    refused.push(...(await store(database, missing.slice(start, start + rowsInBatch))))
  }
  const storedLines = new Set(missing.map(({ line }) => line).filter((line) => !refused.includes(line)))
  return {
    stored: storedLines.size,
    known: rows.length - missing.length,
    nameless: filled.filter(({ row }) => !row.name).map(({ line }) => line),
    cutNumbers: named.filter(({ hasCutNumber }) => hasCutNumber).map(({ line }) => line),
    refused,
    unread: whole.filter(({ line, unread }) => storedLines.has(line) && unread.length > 0),
  }
}

interface ImportDeps {
  user: Importer
  /** An assistant imports for the adviser in whose name she works. */
  actingAs: ActingAs | null
  /** All of them, as the server knows them now: what is missing here would be imported a second time. */
  loadLeads: () => Promise<readonly LeadFields[]>
  setAiToast: SetToast
}

export async function handleImportFile(deps: ImportDeps, file: Blob): Promise<void> {
  const { user, actingAs, setAiToast } = deps
  const owner = actingAs ? { uid: actingAs.bossUid, email: actingAs.bossEmail } : user
  let leads: readonly LeadFields[]
  try {
    leads = await deps.loadLeads()
  } catch (error) {
    return setAiToast({ type: 'error', message: failureText(error, text('bezListyKlientow')) })
  }
  try {
    const outcome = await importLeads(db, await readFirstSheet(file), user, owner, leads)
    // Before the report, which must be the toast that stays.
    if (outcome.stored > 0) await removeDemoLeadsIfAny({ user, setAiToast })
    setAiToast(importReport(outcome, lacksScope(actingAs, 'finance')))
  } catch (error) {
    console.error('Błąd importu:', error)
    setAiToast({ type: 'error', message: translate('app.alertImportError') })
  }
}
