import { lacksScope } from '@/core/people/delegationRules'
import { isOwnLead } from '@/core/leads/leadAccess'
import { leadPath } from '@/core/paths'
import type { LeadFields } from '@/core/records/lead'
import type { ActingAs } from '@/core/records/secretariat'
import { section, translate } from '@/core/text'
import type { SetToast, ToastMessage } from '@/core/toastMessage'
import { type Database, db, newDocumentId, runBatch } from '@/platform/database'
import { readFirstSheet } from '@/platform/spreadsheet'
import { importedLead, type Importer, type Owner, importSource } from './importedLead'
import { namedRows } from './importTemplate'
import { removeDemoLeadsIfAny } from '../sampleClients/removeDemoLeadsIfAny'

const text = section('sek.eksportImport')
const rowsInBatch = 100
const mostRowsNamed = 15

/** `line` is the row's number in the spreadsheet. */
interface Row {
  line: number
  lead: LeadFields
}

interface ImportOutcome {
  stored: number
  /** Stored by an earlier import. */
  known: number
  failedLines: number[]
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
  const rows = namedRows(sheet.slice(1)).flatMap((row, place) =>
    row.name ? [{ line: place + 2, lead: importedLead(row, importer, owner) }] : [],
  )
  const earlier = leads.filter((lead) => lead.source === importSource && isOwnLead(lead, owner))
  const missing = withoutKnown(rows, earlier)

  const failedLines: number[] = []
  for (let start = 0; start < missing.length; start += rowsInBatch) {
    failedLines.push(...(await store(database, missing.slice(start, start + rowsInBatch))))
  }
  return { stored: missing.length - failedLines.length, known: rows.length - missing.length, failedLines }
}

function reportOf({ stored, known, failedLines }: ImportOutcome, actingAs: ActingAs | null): ToastMessage {
  const skipped = known > 0 ? ` ${text('pominietoZnane', { n: known })}` : ''
  if (failedLines.length === 0) return { type: 'success', message: text('zaimportowano', { n: stored }) + skipped }

  const wiersze = failedLines.slice(0, mostRowsNamed).join(', ') + (failedLines.length > mostRowsNamed ? '…' : '')
  // From an assistant without that scope the server refuses every row with a premium or a policy.
  const reason = lacksScope(actingAs, 'finance') ? ` ${translate('delegation.financeBlocked')}` : ''
  return {
    type: 'error',
    message: text('zaimportowanoCzesc', { n: stored, bledne: failedLines.length, wiersze }) + reason + skipped,
  }
}

interface ImportDeps {
  user: Importer
  /** An assistant imports for the adviser in whose name she works. */
  actingAs: ActingAs | null
  leads: readonly LeadFields[]
  setAiToast: SetToast
}

export async function handleImportFile({ user, actingAs, leads, setAiToast }: ImportDeps, file: Blob): Promise<void> {
  const owner = actingAs ? { uid: actingAs.bossUid, email: actingAs.bossEmail } : user
  try {
    const outcome = await importLeads(db, await readFirstSheet(file), user, owner, leads)
    // Before the report, which must be the toast that stays.
    if (outcome.stored > 0) await removeDemoLeadsIfAny({ user, setAiToast })
    setAiToast(reportOf(outcome, actingAs))
  } catch (error) {
    console.error('Błąd importu:', error)
    setAiToast({ type: 'error', message: translate('app.alertImportError') })
  }
}
