import { arrayUnion, DatabaseError } from '@/core/database/documents'
import { lacksScope } from '@/core/people/delegationRules'
import { isOwnLead } from '@/core/leads/leadAccess'
import { isCountedClient } from '@/core/leads/leadVocabulary'
import { officeIdOf } from '@/core/people/roles'
import { readMoney } from '@/core/amounts/readAmounts'
import { shortMoney } from '@/core/amounts/formatAmounts'
import { leadPath } from '@/core/database/paths'
import { policyTitle } from '@/core/policies/policies'
import type { Lead, LoadedLead } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import type { ActingAs } from '@/core/records/secretariat'
import { section, translate } from '@/core/texts/text'
import { askConfirm } from '@/ui/askConfirm'
import type { SetToast } from '@/ui/toastMessage'
import { failureText } from '@/core/texts/userError'
import { type Database, db, newDocumentId, runBatch, runTransaction } from '@/platform/database'
import { readSheets } from '@/platform/spreadsheet'
import { type Cells, findColumns } from './findColumns'
import {
  changesOfKnown,
  importedLead,
  importedPolicy,
  type Importer,
  type KnownClientChanges,
  otherContact,
  type Owner,
} from './importedLead'
import { findInOffice, type HandedOver, together } from './handedOver'
import { type ImportedClient, type ImportedRow, joinedRow } from './importedRow'
import { importMatters, type ImportMatter, type ImportOutcome, isCleanImport } from './importMatters'
import { joinPolicies } from './joinPolicies'
import { joinRows } from './joinRows'
import { readRow } from './readRow'
import { removeDemoLeadsIfAny } from '../sampleClients/removeDemoLeadsIfAny'

const text = section('sek.eksportImport')
const clientsInBatch = 100

/** Gives those that were not written. A refused batch is halved until only the refused are left. */
async function store(clients: ImportedClient[], write: (some: ImportedClient[]) => Promise<void>, atOnce = 1) {
  const refused: ImportedClient[] = []
  async function attempt(some: ImportedClient[]): Promise<void> {
    try {
      await write(some)
    } catch (error) {
      const isOffline = error instanceof DatabaseError && error.code === 'unavailable'
      if (some.length === 1 || isOffline) {
        console.error('Błąd importu:', error)
        refused.push(...some)
        return
      }
      const middle = Math.ceil(some.length / 2)
      await attempt(some.slice(0, middle))
      await attempt(some.slice(middle))
    }
  }
  let begun = 0
  async function storeRest(): Promise<void> {
    while (begun < clients.length) await attempt(clients.slice(begun, (begun += clientsInBatch)))
  }
  await Promise.all(Array.from({ length: atOnce }, storeRest))
  return refused
}

/** What is written depends on the cards as they are now: somebody may have filled them meanwhile. */
async function complete(
  database: Database,
  clients: ImportedClient[],
  importer: Importer,
  done: Map<ImportedClient, KnownClientChanges>,
): Promise<void> {
  const changes = await runTransaction(database, async (tx) => {
    const paths = clients.map(({ known }) => leadPath(known!.id))
    const stored = await Promise.all(paths.map((path) => tx.read<Lead>(path)))
    return clients.map((client, place) => {
      const change = changesOfKnown(stored[place], client, importer)
      if (change.fields) tx.update(paths[place], { ...change.fields, history: arrayUnion(...change.entries) })
      return change
    })
  })
  clients.forEach((client, place) => done.set(client, changes[place]))
}

/** "Razem PZU", "Suma składek:", "Wygenerowano 5.01.2026". */
const sumLabel = /^(?:razem|suma|łącznie|ogółem|podsumowanie|wygenerowano|total|generated)(?!\p{L})/iu
const companyForm = /\s(?:sp\.?\s|spółka|s\.\s?[ac]\b)/i

/** "--- z listy po Andrzeju ---" parts the rows of some lists, and "RAZEM" stands beside their sums. */
function isDivider(texts: readonly string[], { phone }: Cells): boolean {
  const isAmountOrDay = (text: string) => /^[\d\s.,:/-]+(?:zł|pln)?$/i.test(text)
  const [label = '', ...others] = texts.map((text) => text.trim()).filter((text) => !isAmountOrDay(text))
  const isSum = !phone && sumLabel.test(label) && !companyForm.test(label)
  return others.length === 0 && (isSum || (texts.length === 1 && /^[-–—=*].*[-–—=*]$/s.test(label)))
}

/** Null for a sheet without a column of names, of which nothing is written. */
export async function importLeads(
  database: Database,
  sheet: string[][],
  importer: Importer,
  owner: Owner,
  leads: readonly LoadedLead[],
  findHandedOver: FindHandedOver,
): Promise<Omit<ImportOutcome, 'otherSheets'> | null> {
  const columns = findColumns(sheet)
  if (!columns) return null
  const { headerRows, cellsOf, unknown, furtherPolicies, frequencyHeading } = columns
  const textsIn = (cells: string[]) => Object.values(cells).filter((cell) => cell.trim())
  const filled = sheet
    .map((cells, place) => ({ line: place + 1, cells, texts: textsIn(cells) }))
    .filter(({ line, texts }) => line > headerRows && texts.length > 0)
  // Printed lists have their headings on each page.
  const headings = textsIn(sheet[headerRows - 1]).join('\t')
  const dividers = filled.filter(
    ({ cells, texts }) => texts.join('\t') === headings || isDivider(texts, cellsOf(cells)),
  )
  const read = filled
    .filter((one) => !dividers.includes(one))
    .map(({ line, cells }) => ({ line, cells: Object.entries(cells).join('\t'), ...readRow(cellsOf(cells)) }))
    .filter(({ row }) => Object.values(row).some(Boolean))
  const named = read.filter(({ row }) => row.name)
  const whole = named.filter(({ hasCutNumber }) => !hasCutNumber)

  // Our own export also has the clients whom colleagues have lent him.
  const ofOthers = new Set(leads.filter((lead) => !isOwnLead(lead, owner)).map(({ id }) => id))
  const [lent, his] = [true, false].map((isLent) => whole.filter(({ row }) => ofOthers.has(row.leadId) === isLent))
  const rows = his.map(({ line, cells, row }) => ({ line, cells, row, policy: importedPolicy(row, owner) }))
  const own = leads.filter((lead) => isOwnLead(lead, owner) && !lead.isDemo && !(lead.deleted && lead.isSystemHidden))
  const { clients, handedOver, newPolicies } = await joinRows(rows, own, (some) => findHandedOver(owner.uid, some))
  const archived = clients.filter(({ known }) => known?.deleted)
  const added = clients.filter(({ known }) => !known)
  const expected = new Map<ImportedClient, KnownClientChanges>()
  for (const client of clients) {
    if (client.known && !client.known.deleted) expected.set(client, changesOfKnown(client.known, client, importer))
  }
  const isLacking = (client: ImportedClient) => !!expected.get(client)?.fields
  const known = [...expected.keys()]

  const completed = new Map<ImportedClient, KnownClientChanges>()
  const refused = [
    ...(await store(added, (some) =>
      runBatch(database, (batch) =>
        some.forEach((client) => batch.create(leadPath(newDocumentId()), importedLead(client, importer, owner))),
      ),
    )),
    // Each batch reads before it writes: meanwhile another one can be stored.
    ...(await store(known.filter(isLacking), (some) => complete(database, some, importer, completed), 2)),
  ]

  const lost = new Set(refused)
  const isStored = (client: ImportedClient) => !lost.has(client)
  const stored = added.filter(isStored)
  const changes = [...completed]
  const rowsOf = (some: readonly ImportedClient[]) => some.flatMap((client) => client.rows)
  const written = [...stored, ...changes.flatMap(([client, { fields }]) => (fields ? client : []))]
  const taken = clients.filter((client) => isStored(client) && !client.known?.deleted)
  const takenRows = new Set(rowsOf(taken).map(({ line }) => line))
  const changesOf = (client: ImportedClient) => completed.get(client) ?? expected.get(client)
  const policiesOf = new Map(
    taken.map((one) => [one, changesOf(one)?.policies ?? joinPolicies({}, one.rows, one.elsewhere)]),
  )
  const rowsWith = (what: 'leftOut' | 'ended' | 'repeatedPremiums', some: readonly ImportedClient[] = taken) => {
    const lines = new Set(some.flatMap((client) => policiesOf.get(client)![what]))
    return rows.filter(({ line }) => lines.has(line)).map(rowName)
  }
  const otherPremiums = new Map(taken.flatMap((client) => [...policiesOf.get(client)!.otherPremiums]))
  const otherDetails = taken.flatMap((client) => {
    const card = client.known ? { ...client.known, ...changesOf(client)?.contact } : joinedRow(client.rows)
    const { otherEnds } = policiesOf.get(client)!
    return client.rows.flatMap((row) => {
      const told = [...otherContact(card, row), ...(otherEnds.includes(row.line) ? [row.row.endDate] : [])]
      return told.length > 0 ? withTexts(row, told) : []
    })
  })
  const notedOf = (what: 'request' | 'note') =>
    changes.flatMap(([client, { [what]: text }]) => (text ? withTexts(client.rows[0], text.split('\n')) : []))
  const foundBy = (way: ImportedRow['foundBy']) =>
    rowsOf(written)
      .filter((row) => row.foundBy === way)
      .map(rowName)
  return {
    stored: stored.map(nameOf),
    joinedRows: stored.flatMap(({ rows }) => rows.slice(1).map(rowName)),
    unchanged: [
      ...known.filter((client) => isStored(client) && !completed.get(client)?.fields).map(nameOf),
      ...lent.map(({ row }) => row.name),
    ],
    completed: changes.filter(([, { contact }]) => Object.keys(contact).length > 0).map(([client]) => nameOf(client)),
    addedPolicies: changes.flatMap(([client, { policies }]) => policies.added.map(() => nameOf(client))),
    completedPolicies: changes.filter(([, { policies }]) => policies.completed > 0).map(([client]) => nameOf(client)),
    renamed: foundBy('otherName'),
    byNameAlone: foundBy('nameAlone'),
    requests: notedOf('request'),
    notes: notedOf('note'),
    archived: rowsOf(archived).map(rowName),
    handedOver: handedOver.map(rowName),
    newPolicies: newPolicies.map(policyRow),
    namesakes: stored.filter(({ hasNamesake }) => hasNamesake).map(({ rows }) => rowName(rows[0])),
    leftOut: rowsWith('leftOut', written),
    otherPremiums: rows.flatMap((row) => {
      const [stored, listed] = otherPremiums.get(row.line) ?? []
      return stored === undefined
        ? []
        : text('obieSkladki', { wiersz: rowName(row), polisa: shortMoney(stored), plik: shortMoney(listed) })
    }),
    repeatedPremiums: rowsWith('repeatedPremiums'),
    twice: taken.flatMap((client) =>
      policiesOf.get(client)!.twice.map((pair) => withTexts(client.rows[0], pair.map(policyLine))),
    ),
    otherDetails,
    ended: rowsWith('ended'),
    refused: rowsOf(refused).map(rowName),
    nameless: read.filter(({ row }) => !row.name).map(({ line }) => String(line)),
    cutNumbers: named.filter(({ hasCutNumber }) => hasCutNumber).map(rowName),
    unread: whole
      .filter(({ line, unread }) => takenRows.has(line) && unread.length > 0)
      .map((one) => withTexts(one, one.unread)),
    dividers: dividers.map(({ line, texts }) => `${line}: ${texts.join(' ').trim()}`),
    unknownColumns: unknown,
    furtherPolicies,
    yearlyPremiums: rows.some(({ row }) => row.premium && Number(row.frequency) > 1) ? [frequencyHeading] : [],
  }
}

const nameOf = ({ rows }: ImportedClient) => rows[0].row.name
const rowName = ({ line, row }: Pick<ImportedRow, 'line' | 'row'>) => `${line}: ${row.name}`
const policyLine = (policy: Policy) =>
  [policyTitle(policy), policy.startDate, shortMoney(readMoney(policy.premium))].filter(Boolean).join(' · ')
const withTexts = (row: Pick<ImportedRow, 'line' | 'row'>, texts: readonly string[]) =>
  `${rowName(row)} („${texts.join('”, „')}”)`

const policyRow = (row: ImportedRow) => (row.policy ? withTexts(row, [policyLine(row.policy)]) : rowName(row))

type FindHandedOver = (agentUid: string, rows: readonly ImportedRow[]) => Promise<HandedOver>

interface ImportDeps {
  user: Importer
  /** An assistant imports for the adviser in whose name she works. */
  actingAs: ActingAs | null
  /** All of them, as the server knows them now: what is missing here would be imported a second time. */
  loadLeads: () => Promise<readonly LoadedLead[]>
  findHandedOver: FindHandedOver
  widziCaleBiuro?: boolean
  setAiToast: SetToast
  setImportReport: (report: ImportMatter[]) => void
}

/** A manager who reads her office's list would get all clients of her agents a second time. */
function askingFirst(
  leads: readonly LoadedLead[],
  { orgId }: Importer,
  owner: Owner,
  findHandedOver: FindHandedOver,
): FindHandedOver {
  const ofOthers = leads.filter(
    (lead) => isCountedClient(lead) && officeIdOf(lead) === officeIdOf({ orgId }) && !isOwnLead(lead, owner),
  )
  return async (agentUid, rows) => {
    const { found, count } = findInOffice(rows, ofOthers)
    const areLeftOut =
      count > 0 &&
      (await askConfirm({
        message: text('klienciBiura', { n: count }),
        confirmLabel: text('pominWiersze'),
        cancelLabel: text('wczytajDrugiRaz'),
      }))
    if (!areLeftOut) return findHandedOver(agentUid, rows)
    const others = rows.filter((row) => !found.gone.has(row))
    return together(found, await findHandedOver(agentUid, others))
  }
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
    const findHandedOver = deps.widziCaleBiuro
      ? askingFirst(leads, user, owner, deps.findHandedOver)
      : deps.findHandedOver
    const { rows, otherSheets } = await readSheets(file)
    const read = await importLeads(db, rows, user, owner, leads, findHandedOver)
    if (!read) return setAiToast({ type: 'error', message: text('bezNaglowkow'), stays: true })
    const outcome = { ...read, otherSheets }
    // Before the toast that stays.
    if (outcome.stored.length > 0) await removeDemoLeadsIfAny({ user, setAiToast })
    if (!isCleanImport(outcome)) return deps.setImportReport(importMatters(outcome, lacksScope(actingAs, 'finance')))
    setAiToast({ type: 'success', message: text('zaimportowano', { n: outcome.stored.length }), stays: true })
  } catch (error) {
    console.error('Błąd importu:', error)
    setAiToast({ type: 'error', message: translate('app.alertImportError') })
  }
}
