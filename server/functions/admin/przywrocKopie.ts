import { z } from 'zod'
import { addAuditEntry } from '../../addAuditEntry'
import { serverFunction } from '../frame/serverFunction'
import { deletedSince, undelete } from './backup/deletedClients'
import { returningRecords, storedPaths } from './backup/returning'
import { backupSections } from './backup/sections'

/**
 * Brings back what is missing of a part of a backup, also clients whom somebody has deleted for good, but nothing that was
 * erased on request. Whatever else is stored stays as it is.
 */
export default serverFunction({
  caller: 'super-admin',
  refusesVisits: true,
  maxMegabytes: 20,
  body: z.object({
    exportVersion: z.number().int().min(1).max(3),
    sekcja: z.enum([...backupSections.keys()]),
    rekordy: z.array(z.looseObject({ id: z.string().min(1).max(5000) })).max(400),
    /**
     * Only counts those that are stored and those that would return. Their ids, those of their office and client and
     * whether they are hidden are enough.
     */
    tylkoPolicz: z.boolean().default(false),
    /** The last part of the whole backup, which the log then notes. */
    ostatnia: z.boolean().default(false),
  }),
  async handle({ body: { sekcja, rekordy, tylkoPolicz, ostatnia }, caller, documents, store }) {
    const rules = backupSections.get(sekcja)!
    const returning = await returningRecords(documents, rules, rekordy)
    const deleted = await deletedSince(documents, rules, returning)
    if (tylkoPolicz) {
      const jest = (await storedPaths(documents, returning)).size - deleted.length
      return { jest, wraca: returning.length - jest }
    }
    await store.restore(returning)
    for (const id of deleted) await undelete(documents, id, caller.email)
    if (ostatnia) {
      const details = 'Przywrócono brakujące dane z pliku kopii zapasowej.'
      await addAuditEntry(documents, caller, { type: 'critical', action: 'BACKUP_RESTORED', details })
    }
  },
})
