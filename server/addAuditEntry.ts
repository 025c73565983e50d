import { auditLogsCollection } from '@/core/paths'
import type { AuditLogEntry } from '@/core/records/auditLogEntry'
import { nowIso } from '@/core/time/today'
import type { Documents } from './database/contract'

/** Notes in the office's journal what a server function did for its caller. */
export async function addAuditEntry(
  documents: Documents,
  { email, orgId }: { email: string; orgId: string },
  entry: Omit<AuditLogEntry, 'user' | 'timestamp'>,
): Promise<void> {
  await documents.add([auditLogsCollection], { orgId, ...entry, user: email, timestamp: nowIso() })
}
