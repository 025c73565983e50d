import { z } from 'zod'
import type { Path } from '@/core/database/documents'
import {
  auditLogsCollection,
  dataPath,
  globalCalendarCollection,
  leadsCollection,
  messagesCollection,
  organizationsCollection,
  personalNotesCollection,
  usersCollection,
} from '@/core/paths'
import { addAuditEntry } from '../../addAuditEntry'
import { reviveTimes } from '@/core/database/query'
import { serverFunction } from '../frame/serverFunction'

const sections: Record<string, Path> = {
  organizations: [organizationsCollection],
  users: dataPath(usersCollection),
  leads: [leadsCollection],
  messages: dataPath(messagesCollection),
  globalEvents: dataPath(globalCalendarCollection),
  personalNotes: dataPath(personalNotesCollection),
  auditLogs: [auditLogsCollection],
}

/** Lays a part of a backup over what is stored, record by record. Logins and files are not in a backup. */
export default serverFunction({
  caller: 'super-admin',
  refusesVisits: true,
  maxMegabytes: 20,
  body: z.object({
    exportVersion: z.number().int().min(1).max(3),
    sekcja: z.enum(Object.keys(sections) as [string, ...string[]]),
    rekordy: z.array(z.looseObject({ id: z.string().min(1).max(1500) })).max(400),
    /** The last part of the whole backup, which the log then notes. */
    ostatnia: z.boolean().default(false),
  }),
  async handle({ body: { sekcja, rekordy, ostatnia }, caller, documents }) {
    await documents.batch((batch) => {
      for (const { id, ...record } of rekordy) {
        batch.set([...sections[sekcja], id], reviveTimes(record) as object, { merge: true })
      }
    })
    if (ostatnia) {
      const details = 'Przywrócono dane z pliku kopii zapasowej.'
      await addAuditEntry(documents, caller, { type: 'critical', action: 'BACKUP_RESTORED', details })
    }
    return { zapisano: rekordy.length }
  },
})
