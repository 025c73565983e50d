import { z } from 'zod'
import { addAuditEntry } from '../../addAuditEntry'
import { serverFunction } from '../frame/serverFunction'
import { returningRecords, storedPaths } from './backup/returning'
import { backupSections } from './backup/sections'

/** Brings back what is missing of a part of a backup, but for what was erased on request. Whatever is stored stays as it is. */
export default serverFunction({
  caller: 'super-admin',
  refusesVisits: true,
  maxMegabytes: 20,
  body: z.object({
    exportVersion: z.number().int().min(1).max(3),
    sekcja: z.enum([...backupSections.keys()]),
    rekordy: z.array(z.looseObject({ id: z.string().min(1).max(5000) })).max(400),
    /** Only counts those that are stored and those that would return. Their ids, and that of their client, are enough. */
    tylkoPolicz: z.boolean().default(false),
    /** The last part of the whole backup, which the log then notes. */
    ostatnia: z.boolean().default(false),
  }),
  async handle({ body: { sekcja, rekordy, tylkoPolicz, ostatnia }, caller, documents, store }) {
    const returning = await returningRecords(documents, backupSections.get(sekcja)!, rekordy)
    if (tylkoPolicz) {
      const stored = await storedPaths(documents, returning)
      return { jest: stored.size, wraca: returning.length - stored.size }
    }
    await store.restore(returning)
    if (ostatnia) {
      const details = 'Przywrócono brakujące dane z pliku kopii zapasowej.'
      await addAuditEntry(documents, caller, { type: 'critical', action: 'BACKUP_RESTORED', details })
    }
  },
})
