import type { Stored } from '@/core/database/documents'
import { type LeadIndexRecord, type LoadedLead, toListLead } from '@/core/records/lead'
import type { RecordChange } from '@/platform/database'

export interface ListEntry {
  lead: LoadedLead
  createdMs: number
}

function toEntry(record: Stored<LeadIndexRecord>): ListEntry {
  const lead = toListLead(record)
  return { lead, createdMs: Date.parse(lead.createdAt) || 0 }
}

function newestFirst(a: ListEntry, b: ListEntry): number {
  return b.createdMs - a.createdMs || (a.lead.id < b.lead.id ? -1 : 1)
}

/** Only the changed leads are built anew. The rest is in order already, which the sort notices. */
export function applyLeadChanges(
  entries: readonly ListEntry[],
  changes: readonly RecordChange<LeadIndexRecord>[],
): ListEntry[] {
  const changedIds = new Set(changes.map(({ record }) => record.id))
  const fresh = changes.filter(({ kind, record }) => kind !== 'removed' && !record.isSystemHidden)
  return entries
    .filter(({ lead }) => !changedIds.has(lead.id))
    .concat(fresh.map(({ record }) => toEntry(record)))
    .sort(newestFirst)
}
