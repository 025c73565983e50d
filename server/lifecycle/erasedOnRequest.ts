// What was erased on request, by its path alone: no backup brings it back.
import { documentIdIn, type Path, where, type Writer } from '@/core/database/documents'
import { exchangeLeadId, hasExchangeId } from '@/core/leads/marketLeads'
import { auditLogsCollection, leadPath } from '@/core/database/paths'
import type { AuditLogEntry } from '@/core/records/auditLogEntry'
import type { Documents } from '../database/contract'
import { listingPath } from '../exchange/marketRecords'

export const erasedCollection = 'erased_records'
export const forgottenClientAction = 'RODO_ZAPOMNIENIE'

const keyOf = (path: Path) => path.join(' ')
const journalPath = [erasedCollection, 'from_journal']

export function noteErased(write: Pick<Writer, 'set'>, path: Path): void {
  write.set([erasedCollection, keyOf(path)], {})
}

export function noteForgottenClient(write: Pick<Writer, 'set'>, leadId: string): void {
  noteErased(write, leadPath(leadId))
  if (hasExchangeId(leadId)) noteErased(write, listingPath(exchangeLeadId(leadId)))
}

/** Tells of each of these paths whether it was erased. */
export async function findErased(documents: Documents, paths: readonly Path[]): Promise<(path: Path) => boolean> {
  await takeOverJournal(documents)
  const keys = [...new Set(paths.map(keyOf))]
  const found = new Set(await documents.ids([erasedCollection], [documentIdIn(keys)]))
  return (path) => found.has(keyOf(path))
}

/** Clients who were forgotten before these notes began stand in the journal. */
async function takeOverJournal(documents: Documents): Promise<void> {
  if (await documents.find(journalPath)) return
  const isForgetting = where('action', '==', forgottenClientAction)
  const entries = await documents.list<AuditLogEntry>([auditLogsCollection], [isForgetting])
  await documents.batch((batch) => {
    for (const { details } of entries) {
      const [, leadId] = /\(ID: ([^\s)/]+)\)/.exec(details ?? '') ?? []
      if (leadId) noteForgottenClient(batch, leadId)
    }
    batch.set(journalPath, {})
  })
}
