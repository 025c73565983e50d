import type { Writer } from '@/core/database/documents'
import { newId } from '@/core/database/ids'
import { auditLogsCollection } from '@/core/database/paths'
import type { AuditLogEntry } from '@/core/records/auditLogEntry'
import { nowIso } from '@/core/time/today'
import type { Documents } from './database/contract'

type Entry = Omit<AuditLogEntry, 'user' | 'timestamp'>

interface Actor {
  email: string
  orgId: string
}

/** Notes in the office's journal what a server function did for its caller. */
export async function addAuditEntry(documents: Documents, actor: Actor, entry: Entry): Promise<void> {
  await documents.add([auditLogsCollection], auditEntry(actor, entry))
}

/** The same within a write, so that nothing changes without its entry. */
export function writeAuditEntry(write: Pick<Writer, 'create'>, actor: Actor, entry: Entry): void {
  write.create([auditLogsCollection, newId()], auditEntry(actor, entry))
}

function auditEntry({ email, orgId }: Actor, entry: Entry): AuditLogEntry {
  return { orgId, ...entry, user: email, timestamp: nowIso() }
}
