import { arrayUnion } from '@/core/database/documents'
import { lacksScope } from '@/core/people/delegationRules'
import { isOwnLead } from '@/core/leads/leadAccess'
import { leadPath } from '@/core/paths'
import { withSalesNoted } from '@/core/policies/sales'
import type { Lead, LeadFields, LoadedLead } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import type { ActingAs } from '@/core/records/secretariat'
import { section, translate } from '@/core/text'
import type { SetToast } from '@/core/toastMessage'
import { failureText } from '@/core/userError'
import { type Database, db, newDocumentId, runBatch, runTransaction } from '@/platform/database'
import { readFirstSheet } from '@/platform/spreadsheet'
import { findColumns } from './findColumns'
import { holderFields, importedLead, importedPolicy, type Importer, type Owner, policyEntry } from './importedLead'
import { importReport, type ImportOutcome } from './importReport'
import { type ImportedClient, joinedRow, joinRows } from './joinRows'
import { readRow } from './readRow'
import { removeDemoLeadsIfAny } from '../sampleClients/removeDemoLeadsIfAny'

const text = section('sek.eksportImport')
const clientsInBatch = 100

/** Gives those that were refused. A refused batch is halved until only they are left. */
async function storeNew(
  database: Database,
  clients: ImportedClient[],
  leadOf: (client: ImportedClient) => LeadFields,
): Promise<ImportedClient[]> {
  try {
    await runBatch(database, (batch) =>
      clients.forEach((client) => batch.create(leadPath(newDocumentId()), leadOf(client))),
    )
    return []
  } catch (error) {
    if (clients.length === 1) {
      console.error('Błąd importu:', error)
      return clients
    }
    const middle = Math.ceil(clients.length / 2)
    return [
      ...(await storeNew(database, clients.slice(0, middle), leadOf)),
      ...(await storeNew(database, clients.slice(middle), leadOf)),
    ]
  }
}

/** False when it was refused. */
async function addPolicies(database: Database, { id }: LoadedLead, policies: Policy[], importer: Importer) {
  try {
    await runTransaction(database, async (tx) => {
      // The new entries would otherwise be taken for the sales of older policies.
      const stored = withSalesNoted((await tx.read<Lead>(leadPath(id))) ?? {})
      const history = arrayUnion(...policies.map((policy) => policyEntry(policy, importer)))
      tx.update(leadPath(id), { ...holderFields(stored, policies), history })
    })
    return true
  } catch (error) {
    console.error('Błąd importu:', error)
    return false
  }
}

/** Null for a sheet without a column of names, of which nothing is written. */
async function importLeads(
  database: Database,
  sheet: string[][],
  importer: Importer,
  owner: Owner,
  leads: readonly LoadedLead[],
): Promise<ImportOutcome | null> {
  const columns = findColumns(sheet)
  if (!columns) return null
  const { headerRows, cellsOf, unknown } = columns
  const filled = sheet
    .slice(headerRows)
    .map((cells, place) => ({ line: headerRows + place + 1, ...readRow(cellsOf(cells)) }))
    .filter(({ row }) => Object.values(row).some(Boolean))
  const named = filled.filter(({ row }) => row.name)
  const whole = named.filter(({ hasCutNumber }) => !hasCutNumber)

  const rows = whole.map(({ line, row }) => ({ line, row, policy: importedPolicy(row, owner) }))
  const clients = joinRows(
    rows,
    leads.filter((lead) => isOwnLead(lead, owner) && !lead.isDemo),
  )
  const added = clients.filter(({ known }) => !known)
  const known = clients.filter(({ known }) => known)

  const leadOf = ({ rows, policies }: ImportedClient) => importedLead(joinedRow(rows), policies, importer, owner)
  const refused: ImportedClient[] = []
  for (let start = 0; start < added.length; start += clientsInBatch) {
    refused.push(...(await storeNew(database, added.slice(start, start + clientsInBatch), leadOf)))
  }
  let addedPolicies = 0
  for (const client of known) {
    if (client.policies.length === 0) continue
    if (await addPolicies(database, client.known!, client.policies, importer)) addedPolicies += client.policies.length
    else refused.push(client)
  }

  const linesOf = (some: readonly ImportedClient[]) => some.flatMap(({ rows }) => rows.map(({ line }) => line))
  const storedLines = new Set(linesOf(clients.filter((client) => !refused.includes(client))))
  const stored = added.filter((client) => !refused.includes(client))
  return {
    stored: stored.length,
    joined: linesOf(stored).length - stored.length,
    known: known.map(({ rows }) => rows[0].row.name),
    addedPolicies,
    nameless: filled.filter(({ row }) => !row.name).map(({ line }) => line),
    cutNumbers: named.filter(({ hasCutNumber }) => hasCutNumber).map(({ line }) => line),
    refused: linesOf(refused).sort((a, b) => a - b),
    unread: whole.filter(({ line, unread }) => storedLines.has(line) && unread.length > 0),
    unknownColumns: unknown,
  }
}

interface ImportDeps {
  user: Importer
  /** An assistant imports for the adviser in whose name she works. */
  actingAs: ActingAs | null
  /** All of them, as the server knows them now: what is missing here would be imported a second time. */
  loadLeads: () => Promise<readonly LoadedLead[]>
  setAiToast: SetToast
}

export async function handleImportFile(deps: ImportDeps, file: Blob): Promise<void> {
  const { user, actingAs, setAiToast } = deps
  const owner = actingAs ? { uid: actingAs.bossUid, email: actingAs.bossEmail } : user
  let leads: readonly LoadedLead[]
  try {
    leads = await deps.loadLeads()
  } catch (error) {
    return setAiToast({ type: 'error', message: failureText(error, text('bezListyKlientow')) })
  }
  try {
    const outcome = await importLeads(db, await readFirstSheet(file), user, owner, leads)
    if (!outcome) return setAiToast({ type: 'error', message: text('bezNaglowkow'), stays: true })
    // Before the report, which must be the toast that stays.
    if (outcome.stored > 0) await removeDemoLeadsIfAny({ user, setAiToast })
    setAiToast(importReport(outcome, lacksScope(actingAs, 'finance')))
  } catch (error) {
    console.error('Błąd importu:', error)
    setAiToast({ type: 'error', message: translate('app.alertImportError') })
  }
}
