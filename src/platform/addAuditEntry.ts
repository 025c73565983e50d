import { auditLogsCollection } from '@/core/database/paths'
import type { AuditLogEntry } from '@/core/records/auditLogEntry'
import { nowIso } from '@/core/time/today'
import { auth } from './accounts'
import { addDocument, type Database, db } from './database'

/** Without `orgId` the server adds the caller's office. Subsystems may add fields of their own. */
export type NewAuditEntry = Pick<AuditLogEntry, 'type' | 'action' | 'details'> & {
  orgId?: string
  [ownField: string]: unknown
}

/** Never fails: a log that cannot be written must not stop the action it records. */
export async function addAuditEntry(database: Database, entry: NewAuditEntry): Promise<void> {
  try {
    const user = auth.currentUser?.email || 'Super Admin'
    await addDocument(database, [auditLogsCollection], { ...entry, user, timestamp: nowIso() })
  } catch (error) {
    console.error('logSystemEvent error:', error)
  }
}

export function logSystemEvent(type: AuditLogEntry['type'], action: string, details: string): Promise<void> {
  return addAuditEntry(db, { type, action, details })
}
